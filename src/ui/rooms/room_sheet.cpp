/*
 * Fills a screen with rooms of many kinds, levels and states, to be seen side by side. Most
 * functions make a Rows for the grid and add one room after another, then switch on what that room
 * is to show. atWork() also puts people in, at the tiles that the room's template names.
 * GameConfig is begun before the rooms are made: Rows does that, and withButtons(), which places
 * its rooms by hand, does it itself.
 */
#include "ui/rooms/room_sheet.h"

#include <algorithm>
#include <array>
#include <functional>
#include <string>

#include "app/config/game_config.h"
#include "app/rooms/countdown_panel.h"
#include "app/rooms/room_view.h"
#include "data/rooms.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "ui/rooms/change_wallpaper.h"

using namespace engine;

namespace {

// Sets rooms side by side, as large as the screen has room for so many.
class Rows {
 public:
    Rows(Node& screen, int columns, int rows) : rows_(screen.add<Node>()), columns_(columns) {
        const Size whole{wide * static_cast<float>(columns), high * static_cast<float>(rows)};
        const Size room = stage().size();
        rows_.setAnchor({0, 1});
        // The smaller scale lets the whole grid fit both ways. Six by six cells are 2064 by 1608;
        // on a stage of 1032 by 402 the width allows 0.5 and the height 0.25, so it is 0.25.
        rows_.setScale(std::min(room.width / whole.width, room.height / whole.height));
        // The origin lies at the top left corner, and the rows go down from there into negative y.
        rows_.setPosition({0, room.height});
        GameConfig::getInstance().begin();
    }

    // The room belongs to the node on the screen, so the reference outlives the Rows that gave it.
    RoomView& add(const RoomLook& look) {
        auto& room = static_cast<RoomView&>(rows_.adopt(makeRoomView(look)));
        // Cells fill from left to right, then downwards. With six columns, number 7 gets column 1
        // and row 1, which puts it at x 516 and y -520. The count is not held to the grid, so
        // whoever adds more rooms must ask for enough rows.
        const int column = number_ % columns_, row = number_ / columns_;
        ++number_;
        room.setPosition(
            {wide * (static_cast<float>(column) + 0.5f), -high * static_cast<float>(row + 1) + 16});
        return room;
    }

 private:
    static constexpr float wide = 344, high = 268;

    // The screen owns this node: the rooms stay when the local Rows of a function ends.
    Node& rows_;
    const int columns_;
    int number_ = 0;
};

void put(RoomView& room, const std::string& sheet, const std::string& frame, Tile tile, bool looks_right) {
    // The template must exist, which addPeople() has tested. The tile must lie within it, too, as
    // it is an index below.
    const RoomTemplate& inside = *GameConfig::getInstance().getRoomTemplate(room.look().type);
    // The sheet has to be loaded before one of its frames can be found. A frame that it lacks
    // leaves the person out.
    spriteFrames().load("model/" + sheet);
    const auto picture = spriteFrames().find(frame + "_0001");
    if (!picture) return;
    auto& person = room.floor().add<Sprite>(picture);
    person.setAnchor({0.5f, 10 / 90.f});
    person.setFlipped(looks_right);
    // Tiles are diamonds of 32 by 16: x leads to the upper right and y to the upper left. Tile 3,
    // 1 lies 32 to the right of the middle and 40 up.
    person.setPosition({room.size().width / 2 + 16 * static_cast<float>(tile.x - tile.y),
                        8 * static_cast<float>(tile.x + tile.y + 1)});
    // The depth comes from the tile, so that furniture before the person covers them and what
    // stands behind does not.
    person.setZ(inside.tile[tile.x][tile.y].zorder);
}

// As far as one sees them during a treatment.
void addPeople(RoomView& room) {
    const int type = room.look().type;
    const RoomTemplate* const inside = GameConfig::getInstance().getRoomTemplate(type);
    if (!inside) return;
    // The staff stand where they treat, or at their idle tile if the place names none for that.
    for (const RoomTemplate::Place& place : inside->member_pos)
        put(room, "doctor/doctor_30100", "doctor_30100_op_b", place.cure.value_or(place.idle), true);
    constexpr std::array hidden{103, 108, 203, 204, 206};
    // Rooms of these types get their staff, but no patient.
    if (std::ranges::count(hidden, type)) return;
    const std::string seated = "patient_300000_" + std::to_string(type);
    spriteFrames().load("model/patient/patient_300000");
    for (const RoomTemplate::Place& place : inside->room_pos) {
        // A seated picture is named after the room type, as in patient_300000_102. Where the sheet
        // has none, the patient stands idle instead.
        const bool has_seat = spriteFrames().find(seated + "_0001") != nullptr;
        put(room, "patient/patient_300000", has_seat ? seated : "patient_300000_idle_b",
            place.cure.value_or(place.idle), false);
    }
}

}  // namespace

void room_sheet::atRest(Node& screen) {
    Rows rows(screen, 6, 6);
    for (const auto& type : RoomTypeRow::all()) rows.add({.type = type.id, .door = Side::right});
}

void room_sheet::atWork(Node& screen, int level) {
    Rows rows(screen, 6, 6);
    for (const auto& type : RoomTypeRow::all()) {
        RoomView& room = rows.add({.type = type.id, .level = level, .door = Side::front});
        // The places of a treatment count from 1, not from 0.
        for (int place = 1; place <= 4; ++place) room.playCure(true, place);
        addPeople(room);
    }
}

void room_sheet::byLevel(Node& screen) {
    Rows rows(screen, 8, 5);
    // Both types share one run of cells: the second goes on right after the top level of the
    // first, in the same row if there is space.
    for (const int type : {100, 99}) {
        for (int level = 1; level <= RoomLevelRow::top_level; ++level)
            rows.add({.type = type, .level = level, .door = Side::left});
    }
}

void room_sheet::inWallpapers(Node& screen) {
    Rows rows(screen, 4, 4);
    for (const Side door : {Side::left, Side::right}) {
        // Each wallpaper comes twice, at level 1 with the door on the left and at the top level
        // with it on the right. The sixteen cells thus hold eight wallpapers.
        for (const auto& paper : WallpaperRow::all())
            rows.add({.type = 300,
                      .level = door == Side::left ? 1 : RoomLevelRow::top_level,
                      .wallpaper = paper.id,
                      .door = door});
    }
}

void room_sheet::withButtons(Node& screen) {
    GameConfig::getInstance().begin();
    const struct {
        Point place;
        RoomLook look;
        RoomPanel panel;
    } rooms[] = {{{200, 40}, {.type = 102, .level = 3, .door = Side::right}, RoomPanel::operation},
                 {{560, 40}, {.type = 303}, RoomPanel::placing}};
    for (const auto& [place, look, panel] : rooms) {
        auto& room = static_cast<RoomView&>(screen.adopt(makeRoomView(look)));
        room.setPosition(place);
        // Only the room that is still being placed shows whether it fits.
        if (panel != RoomPanel::operation) room.showFit(RoomView::Fit::free);
        room.showPanel(panel);
    }
    auto& site = static_cast<RoomView&>(screen.adopt(makeRoomView({.type = 102})));
    site.setPosition({780, 290});
    site.showScaffold(RoomView::Scaffold::build);
    auto& countdown =
        screen.add<CountdownPanel>(CountdownKind::build, 100, 102, 0, [](CountdownPanel::Command) {});
    // The countdown hangs 24 above the site: if that is 150 high, it comes to y 464.
    countdown.setPosition(site.position() + Point{0, site.size().height + 24});
    countdown.setPanelVisible(true);
}

void room_sheet::inEveryState(Node& screen) {
    // The rooms below are exactly sixteen, so one more needs a larger grid.
    Rows rows(screen, 4, 4);
    using Fit = RoomView::Fit;
    rows.add({.type = 102}).showFit(Fit::free);
    rows.add({.type = 102}).showFit(Fit::taken, {{{0, 0}, {1, 0}, {0, 1}, {1, 1}}, Tile{2, 0}});
    rows.add({.type = 99}).showFit(Fit::free);
    rows.add({.type = 303}).showFit(Fit::taken);
    RoomView& choosing = rows.add({.type = 102});
    choosing.offerDoors({Side::left, Side::back, Side::right, Side::front});
    choosing.showDoorHint(Side::right);
    rows.add({.type = 102, .door = Side::back}).showWaiting(true);
    rows.add({.type = 102, .door = Side::back}).openDoor();
    rows.add({.type = 102, .door = Side::right}).openDoor();
    for (const int type : {102, 303}) {
        rows.add({.type = type}).showScaffold(RoomView::Scaffold::build);
        // The two scaffolds are on separate rooms, each in a cell of its own.
        rows.add({.type = type}).showScaffold(RoomView::Scaffold::upgrade);
    }
    rows.add({.type = 100, .level = 3, .door = Side::right}).showStaffAbsent(true);
    rows.add({.type = 103, .level = 12, .door = Side::right}).showLevel(true, true);
    RoomView& care = rows.add({.type = 305, .door = Side::right});
    for (const int bed : {1, 2, 3}) care.showIcuStop(bed, true);
    RoomView& done = rows.add({.type = 102, .door = Side::right});
    done.showScaffold(RoomView::Scaffold::build);
    // The scaffold is put up and taken down again, to show what the room looks like afterwards.
    done.showScaffold(RoomView::Scaffold::none);
}

void room_sheet::wallpaperPicker(Node&) {
    // The picker is reached through its one instance, and the node that was handed in stays
    // unused.
    ChangeWallpaper::getInstance().begin("1", 480);
}
