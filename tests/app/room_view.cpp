/*
 * Builds room views straight from the tables, without a map or a server, and puts them through
 * cures, wallpapers, scaffolds and levels. Much of the checking is indirect: a test collects the
 * errors logged meanwhile and expects none, so a picture that is reported missing fails it. Where
 * movement matters, the visible pieces of furniture are compared before and after.
 */
#include "app/rooms/room_view.h"

#include <string>
#include <vector>

#include "app/rooms/view/room_plan.h"
#include "data/rooms.h"
#include "data/table.h"
#include "game.h"
#include "log_lines.h"

namespace {

class RoomViews : public GameTest {
 protected:
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }
};

// What one sees of the furniture.
std::vector<bool> seen(RoomView& room) {
    std::vector<bool> pieces;
    for (const engine::Node* const piece : room.floor().children()) pieces.push_back(piece->visible());
    return pieces;
}

TEST_F(RoomViews, EveryRoomHasItsFurnitureAndMovesIt) {
    // Stands before the first view is made, so that errors from building the rooms are collected
    // too.
    const ErrorLines errors;
    for (const auto& type : RoomTypeRow::all()) {
        SCOPED_TRACE(type.id);
        const RoomViewPtr room = makeRoomView({.type = type.id, .door = Side::left});
        ASSERT_TRUE(room);
        EXPECT_EQ(room->size(), (engine::Size{type.building_x * 32.f, type.building_y * 16.f}));
        const auto rest = seen(*room);
        room->playCure(true, 1);
        // From type 100 on, a cure must change which pieces are visible; below 100 it must change
        // nothing.
        EXPECT_EQ(seen(*room) == rest, type.id < 100);
        room->playCure(false, 1);
        EXPECT_EQ(seen(*room), rest);
        // Its better equipment moves as well.
        room->setLevel(RoomLevelRow::top_level);
        // Here the logged errors alone decide, as nothing compares the visible pieces at the top
        // level.
        room->playCure(true, 1);
    }
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(RoomViews, EveryWallpaperIsOnEveryWall) {
    const ErrorLines errors;
    const RoomViewPtr room = makeRoomView({.type = 100});
    // Offering the two sides first brings their walls into play, so each wallpaper below has to
    // fit them as well.
    room->offerDoors({Side::front, Side::left});
    for (const auto& paper : WallpaperRow::all()) room->setWallpaper(paper.id);
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(RoomViews, EveryLevelShowsSomethingNew) {
    const ErrorLines errors;
    const auto& plans = RoomPlans::getInstance();
    const RoomViewPtr room = makeRoomView({.type = 100}), desk = makeRoomView({.type = 99});
    // What the builders have brought is marked as well.
    room->showScaffold(RoomView::Scaffold::upgrade);
    desk->showScaffold(RoomView::Scaffold::upgrade);
    for (int level = 1; level <= RoomLevelRow::top_level; ++level) {
        SCOPED_TRACE(level);
        const auto changes = [&](RoomFinery::Place place) {
            // Each level is compared with the one below it, so level 1 is held against level 0.
            return plans.finery(place, level) != plans.finery(place, level - 1);
        };
        EXPECT_TRUE(changes(RoomFinery::far) || changes(RoomFinery::over_doors) ||
                    changes(RoomFinery::inside) || changes(RoomFinery::near) || changes(RoomFinery::corners));
        EXPECT_TRUE(changes(RoomFinery::on_desk));
        room->setLevel(level);
        desk->setLevel(level);
    }
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(RoomViews, TilesInsideHaveTheirPlaces) {
    const RoomViewPtr room = makeRoomView({.type = 100});
    EXPECT_EQ(room->tileToPosition({0, 0}), (engine::Point{160, 8}));
    // Nine steps along x move the point by 9 * 16 = 144 to the right and 9 * 8 = 72 up: from 160,
    // 8 to 304, 80.
    EXPECT_EQ(room->tileToPosition({9, 0}), (engine::Point{304, 80}));
}

TEST_F(RoomViews, TheAlarmOfIntensiveCareRunsWhileAnyBedIsTaken) {
    const RoomViewPtr both = makeRoomView({.type = 305}), second = makeRoomView({.type = 305});
    both->playCure(true, 1);
    both->playCure(true, 2);
    // Bed 2 is still taken, so the view must look like one in which bed 1 was never used; stopping
    // everything with the first bed would show here.
    both->playCure(false, 1);
    second->playCure(true, 2);
    EXPECT_EQ(seen(*both), seen(*second));
}

}  // namespace
