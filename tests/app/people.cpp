/*
 * Checks how the people of the hospital appear on the map and answer touches. The tests fill a
 * small hospital by hand, setting tiles, doings, needs and lines directly, and call follow() to
 * bring the pictures, signs and counters into line with it. Two clocks run apart: hospital_.now
 * counts steps and is moved on by the tests, while play() takes seconds and moves the stage. A
 * person's change reaches its picture only with the next follow(), which therefore stands between
 * a change and what is expected of it.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/people/head_sign.h"
#include "app/people/over_head.h"
#include "app/people/person_camera.h"
#include "app/people/poses.h"
#include "app/people/role_pictures.h"
#include "app/rooms/room_view.h"
#include "app/views/rising.h"
#include "app/views/ui_layers.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/table.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "game.h"

using hospital::Kind;
using hospital::Person;

namespace {

class People : public GameTest {
 protected:
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }

    People()
        : map_(engine::stage().scene().adopt(MapMgr::getInstance().begin())),
          hospital_(ground_, walkways_, 1) {
        // With the anchor in the corner and no scaling, a point of the map appears at the map's
        // position plus that point. lookAt() counts on this when it brings the middle of a tile to
        // {480, 320}.
        map_.setAnchor({0, 0});
        map_.setScale(1);
        lookAt({15, 45});
    }

    void lookAt(Tile tile) { map_.setPosition(engine::Point{480, 320} - middleOf(tile, map_.size().width)); }

    // The floor says how the tile is counted. Without one it is a tile of the map; with a room's
    // id it is counted from the room's start, so {4, 4} in a room at {10, 40} is the map's {14,
    // 44}. Both ends of the step are the same tile, so the person stands still.
    Person& add(Tile tile, hospital::Id floor = {}) {
        Person& person = hospital_.people.add({.kind = Kind::patient, .model = 300600});
        person.walker = {.floor = floor, .from = tile, .tile = tile};
        return person;
    }

    // Makes the hospital's record and the view on the map, which know nothing of each other here.
    // The view hangs on the lowest corner of its first tile, 8 below the middle. After several
    // calls room_ is the view built last.
    hospital::Room& build(Tile start) {
        hospital::Room& room = hospital_.rooms.add({});
        room.type = 100;
        room.footprint = {start, {10, 10}};
        room.tile.assign(10, std::vector<RoomTemplate::Cell>(10));
        room_ = static_cast<RoomView&>(map_.adopt(makeRoomView({.type = 100, .door = Side::front})));
        room_->setPosition(middleOf(start, map_.size().width) - engine::Point{0, 8});
        return room;
    }

    // Five who have all come to the same corner.
    void lineUp(hospital::Room& room) {
        for (int number = 0; number < 5; ++number) {
            Person& person = add({30 + number % 2, 43});
            person.doing = hospital::Doing::in_line;
            person.room = room.id;
            room.patients_in_line.push_back(person.id);
        }
    }

    engine::Node& map_;
    Tiles ground_;
    Walkways walkways_;
    hospital::Hospital hospital_;
    engine::Handle<RoomView> room_;
    // Whatever room is asked for, the view built last is handed out, so people can only be shown
    // inside that one.
    RolePictures pictures_{map_, [this](hospital::Id) { return room_.get(); }};
};

TEST_F(People, WhoIsInViewHasAPictureAndNobodyElse) {
    const hospital::Id near = add({15, 45}).id, far = add({90, 40}).id;
    pictures_.follow(hospital_);
    EXPECT_TRUE(pictures_.find(near));
    EXPECT_FALSE(pictures_.find(far));

    lookAt({90, 40});
    pictures_.follow(hospital_);
    EXPECT_FALSE(pictures_.find(near));
    EXPECT_TRUE(pictures_.find(far));

    hospital_.people.remove(far);
    // Comes to the same tile before the next follow(): the picture belongs to the id, not to the
    // place, and must not pass to the newcomer.
    const hospital::Id next = add({90, 40}).id;
    pictures_.follow(hospital_);
    EXPECT_FALSE(pictures_.find(far));
    EXPECT_TRUE(pictures_.find(next));
    EXPECT_EQ(pictures_.count(), 1u);
}

TEST_F(People, StandBeforeAndBehindARoom) {
    constexpr Tile start{10, 40}, size{10, 10};
    // The tile {10, 49} gives the z to compare with. The places lie around the room: column 9 and
    // row 39 are before it, column 20 and row 50 behind it.
    const int room = Tiles::getZorder(start + Tile{0, size.y - 1});
    const struct {
        Tile tile;
        bool before;
    } places[] = {{{9, 40}, true},   {{9, 49}, true},   {{10, 39}, true},  {{19, 39}, true},
                  {{20, 40}, false}, {{20, 49}, false}, {{10, 50}, false}, {{19, 50}, false}};
    for (const auto& [tile, before] : places) {
        const hospital::Id person = add(tile).id;
        pictures_.follow(hospital_);
        ASSERT_TRUE(pictures_.find(person));
        EXPECT_EQ(pictures_.find(person)->z() > room, before) << tile.x << ", " << tile.y;
    }
}

TEST_F(People, ShowTheirFacesInACrowdAndStayWhereTheyAreWhenOthersGo) {
    ground_.layTiles({96, 96});
    // The land reaches from {5, 35} to {34, 64}, so there is floor on all sides of the crowd to
    // spread over.
    ground_.initLandInfo(Land{90}, {{5, 35}, {30, 30}});
    std::vector<hospital::Id> crowd;
    // Eight people on four tiles: number 5 gives 15 + 1 and 45 + 0, the tile of number 1.
    for (int number = 0; number < 8; ++number)
        crowd.push_back(add({15 + number % 2, 45 + number / 2 % 2}).id);
    pictures_.follow(hospital_);
    const auto place = [&](hospital::Id who) { return pictures_.find(who)->position(); };
    std::vector<engine::Point> places;
    for (const hospital::Id one : crowd) {
        // Neighbouring tiles are only about 18 apart, 16 across and 8 up, so standing in the
        // middle of their tiles would not be enough even for people on different ones.
        for (const engine::Point other : places) EXPECT_GT(distance(place(one), other), 30);
        places.push_back(place(one));
    }
    hospital_.people.remove(crowd.front());
    // Nobody may drift into the gap: after 59 more steps the others stand exactly where they
    // stood.
    for (hospital_.now = 1; hospital_.now < 60; ++hospital_.now) pictures_.follow(hospital_);
    for (std::size_t number = 1; number < crowd.size(); ++number)
        EXPECT_EQ(place(crowd[number]), places[number]);
}

TEST_F(People, ShowTheirFacesOnARowOfSeats) {
    ground_.layTiles({96, 96});
    ground_.initLandInfo(Land{90}, {{5, 35}, {30, 30}});
    std::vector<hospital::Id> row;
    for (int number = 0; number < 4; ++number) {
        const Tile seat{15, 45 + number};
        ground_.setObjectType(seat, TileType::device);
        // Stands on the tile beside the seat, while its target names the device. The seats follow
        // each other tile by tile, so the sitters too have to be drawn further apart than the 18
        // between two tiles.
        Person& person = add(seat + Tile{1, 0});
        person.doing = hospital::Doing::at_device;
        person.target = hospital_.devices.add({.kind = DeviceKind::seat, .footprint = {seat, {1, 1}}}).id;
        row.push_back(person.id);
    }
    pictures_.follow(hospital_);
    for (std::size_t number = 0; number < row.size(); ++number) {
        for (std::size_t other = 0; other < number; ++other)
            EXPECT_GT(
                distance(pictures_.find(row[number])->position(), pictures_.find(row[other])->position()),
                30);
    }
}

TEST_F(People, WaitOneBehindTheOtherAndMoveUp) {
    ground_.layTiles({96, 96});
    ground_.initLandInfo(Land{90}, {{25, 30}, {30, 30}});
    lookAt({30, 45});
    hospital::Room& room = build({25, 46});
    // The tile before the room's first row, 46: the line starts there.
    room.enter = {30, 45};
    lineUp(room);
    pictures_.follow(hospital_);
    std::vector<engine::Point> places;
    for (const hospital::Id one : room.patients_in_line) places.push_back(pictures_.find(one)->position());
    for (std::size_t number = 1; number < places.size(); ++number) {
        // Two and a half tiles along one axis: 40 across and 20 up make 44.7.
        EXPECT_NEAR(distance(places[number], places[number - 1]), 44.7, 1);
        // Leaves out the direct neighbour, measured above. The line may bend, but must not come
        // back upon itself.
        for (std::size_t other = 0; other + 1 < number; ++other)
            EXPECT_GE(distance(places[number], places[other]), 29);
    }
    hospital_.people.remove(room.patients_in_line.front());
    room.patients_in_line.erase(room.patients_in_line.begin());
    for (hospital_.now = 1; hospital_.now < hospital::seconds(5); ++hospital_.now)
        pictures_.follow(hospital_);
    // The first has been erased from the line, so whoever was number 1 is now number 0 and has to
    // have reached the place of the one before.
    for (std::size_t number = 0; number < room.patients_in_line.size(); ++number)
        EXPECT_EQ(pictures_.find(room.patients_in_line[number])->position(), places[number]);

    // The room goes, and so does who waited for it.
    hospital_.people.remove(room.patients_in_line.front());
    hospital_.rooms.remove(room.id);
    // The other three still name the removed room as theirs, so follow() has to cope with a room
    // that cannot be found. Of five people two are gone, and three keep their pictures.
    pictures_.follow(hospital_);
    EXPECT_EQ(pictures_.count(), 3u);
}

TEST_F(People, LeaveTheDeskInSightWhileTheyWaitForIt) {
    ground_.layTiles({96, 96});
    ground_.initLandInfo(Land{90}, {{28, 30}, {27, 30}});
    lookAt({30, 45});
    hospital::Room& desk = hospital_.rooms.add({});
    desk.type = desk_room;
    desk.footprint = {{31, 45}, {4, 4}};
    desk.enter = {30, 46};
    // The tiles are marked as a room, so that nobody is placed upon the desk.
    for (const Tile tile : desk.footprint) ground_.setObjectType(tile, TileType::room);
    // Everybody has to pass there.
    for (const Tile tile : TileRect{{28, 30}, {3, 30}}) ground_.changeOfficeGates(tile, 1);
    lineUp(desk);
    pictures_.follow(hospital_);
    const engine::Point middle = centreOf(desk.footprint, map_.size().width);
    engine::Point before = middleOf(desk.enter, map_.size().width);
    for (const hospital::Id one : desk.patients_in_line) {
        const engine::Point place = pictures_.find(one)->position();
        // Three and a half tiles: 56 across and 28 up make 62.6. The first is measured from the
        // tile of the door, so it already leaves that much space before the desk.
        EXPECT_NEAR(distance(place, before), 62.6, 1) << "one behind the other";
        constexpr float wide = 20, high = 62;
        // A place is where the feet are. With 20 to each side and 62 upwards it is the space that
        // a person covers, and the middle of the desk must not lie in it.
        EXPECT_FALSE(std::abs(place.x - middle.x) < wide && place.y < middle.y && place.y + high > middle.y);
        before = place;
    }
}

TEST_F(People, LeaveFloorBetweenTheLinesOfTwoDoors) {
    ground_.layTiles({96, 96});
    ground_.initLandInfo(Land{90}, {{25, 30}, {30, 30}});
    lookAt({35, 45});
    std::vector<hospital::Id> lines[2];
    for (const int number : {0, 1}) {
        hospital::Room& room = hospital_.rooms.add({});
        // The doors are at {35, 45} and {35, 41}, and all ten people start between them on row 43,
        // where the two lines could easily mix.
        room.enter = {35, 45 - 4 * number};
        for (int place = 0; place < 5; ++place) {
            Person& person = add({35 + place % 2, 43});
            person.doing = hospital::Doing::in_line;
            person.room = room.id;
            room.patients_in_line.push_back(person.id);
        }
        lines[number] = room.patients_in_line;
    }
    pictures_.follow(hospital_);
    for (const hospital::Id one : lines[0]) {
        for (const hospital::Id other : lines[1]) {
            const engine::Point way = pictures_.find(one)->position() - pictures_.find(other)->position();
            // Turns a way on the screen back into tiles. One tile in x is {16, 8}, which gives 0.5
            // + 0.5 = 1 for the first term and 0.5 - 0.5 = 0 for the second.
            EXPECT_GT(std::hypot(way.x / 32 + way.y / 16, way.y / 16 - way.x / 32), 2.7) << "in tiles";
        }
    }
}

TEST_F(People, AreFollowedWhereOneSeesThem) {
    hospital::Id last;
    // Eight people share one tile, so the picture of the last can stand away from the tile's
    // middle. The camera has to bring the picture to the middle of the screen, not the tile.
    for (int number = 0; number < 8; ++number) last = add({15, 45}).id;
    pictures_.follow(hospital_);
    // As in the game.
    map_.setAnchor({0.5f, 0.5f});
    std::optional<int> asked;
    ASSERT_TRUE(followWithCamera(hospital_, last, asked));
    play(1);
    const engine::Size screen = engine::stage().size();
    const engine::Point feet = map_.toScreen(pictures_.find(last)->position());
    EXPECT_LT(distance(feet, {screen.width / 2, screen.height / 2}), 1);
}

TEST_F(People, LookAtThePlayerWhileTheyWaitBeforeAnyDoor) {
    hospital::Room& room = build({10, 40});
    for (int number = 0; number < 4; ++number) {
        Person& person = add({15 + 2 * number, 45});
        person.doing = hospital::Doing::in_line;
        // Set on purpose against the pose that is expected: whatever the walk has left behind,
        // somebody in line is turned to the player, on whichever side the door is.
        person.facing = hospital::Facing::up_x;
        person.room = room.id;
        room.patients_in_line.push_back(person.id);
    }
    for (const Side door : {Side::front, Side::right, Side::left, Side::back}) {
        room.door = door;
        for (hospital_.now = 0; hospital_.now < hospital::seconds(20); hospital_.now += 30) {
            for (const Person& person : hospital_.people)
                EXPECT_FALSE(looksAway(poseOf(hospital_, person).facing));
        }
    }
}

// Neighbours never do the same, and whoever has no patience left does what no calm patient does.
TEST_F(People, WaitInMannersOfTheirOwn) {
    hospital::Room& room = build({10, 40});
    room.door = Side::front;
    for (int number = 0; number < 6; ++number) {
        Person& person = add({15 + 2 * number, 45});
        person.doing = hospital::Doing::in_line;
        person.room = room.id;
        room.patients_in_line.push_back(person.id);
    }
    std::array<std::set<Move>, 2> seen;
    for (const int mood : {90, 10}) {
        for (const hospital::Id id : room.patients_in_line) hospital_.patient(id).needs.mood = mood;
        for (hospital_.now = 0; hospital_.now < hospital::seconds(60); hospital_.now += 30) {
            // No real move has this value, so the first in line has nobody to differ from.
            Move before = Move::count;
            for (const hospital::Id id : room.patients_in_line) {
                const Move move = poseOf(hospital_, *hospital_.people.find(id)).move;
                EXPECT_NE(move, before);
                before = move;
                // The comparison is the index: mood 90 gives false and fills the first set, mood
                // 10 gives true and fills the second. The sets must have no move in common.
                seen[mood < 50].insert(move);
            }
        }
    }
    EXPECT_FALSE(std::ranges::any_of(seen[0], [&](Move move) { return seen[1].contains(move); }));
}

TEST_F(People, AreCountedAtTheDoorWhereSeveralWait) {
    hospital::Room& room = build({10, 40});
    room.door = Side::front;
    // A number appears from three on. The last case comes down from twelve to one, so the plate
    // also has to go again.
    for (const auto& [waiting, shown] : {std::pair{2, ""}, {3, "3"}, {12, "12"}, {1, ""}}) {
        // The ids belong to nobody: the plate counts the places in the line, not the people found
        // for them.
        room.patients_in_line.assign(static_cast<std::size_t>(waiting), {});
        pictures_.follow(hospital_);
        const engine::Node* const plate = map_.find("line_plate");
        EXPECT_EQ(plate ? static_cast<engine::Label&>(*plate->find("number")).text() : "", shown);
    }
}

TEST_F(People, AreCountedBesideEachOtherWhereDoorsAreClose) {
    // The doors are a tile or two apart, so plates put simply above their doors would cover one
    // another.
    for (const Tile start : {Tile{10, 40}, Tile{11, 40}, Tile{10, 41}}) {
        hospital::Room& room = build(start);
        room.door = Side::front;
        room.patients_in_line.assign(3, {});
    }
    pictures_.follow(hospital_);
    std::vector<const engine::Node*> plates;
    for (const engine::Node* const child : map_.children()) {
        if (child->name() == "line_plate") plates.push_back(child);
    }
    ASSERT_EQ(plates.size(), 3U);
    for (std::size_t i = 0; i < plates.size(); ++i) {
        for (std::size_t other = 0; other < i; ++other) {
            const engine::Point apart = plates[i]->position() - plates[other]->position();
            const float scale = plates[i]->scaleX();
            // Two plates of one size are clear of each other if their distance reaches their full
            // width or their full height. The size is that before scaling, hence the factor.
            EXPECT_TRUE(std::abs(apart.x) >= scale * plates[i]->size().width ||
                        std::abs(apart.y) >= scale * plates[i]->size().height);
        }
    }
}

TEST_F(People, ShowTheirFacesBesideAllThatFloats) {
    const engine::Point head = middleOf({15, 45}, map_.size().width) + engine::Point{0, 70};
    // Somebody stands right behind whoever gains something.
    add({16, 46});
    for (; hospital_.now < 3; ++hospital_.now) pictures_.follow(hospital_);
    // The face is taken as 44 above the feet, the point that no gain may cover.
    const engine::Point face =
        pictures_.find((*hospital_.people.begin()).id)->position() + engine::Point{0, 44};
    constexpr engine::Rect box{-20, -10, 40, 20};
    std::vector<engine::Handle<>> gains;
    for (int number = 0; number < 3; ++number) {
        auto& gain = map_.add<engine::Node>();
        // All three start at the very same point, so they have to find different places by
        // themselves while rising.
        gain.setPosition(head);
        riseFromMap(gain, box);
        gains.emplace_back(gain);
    }
    play(0.6);
    for (std::size_t one = 0; one < gains.size(); ++one) {
        const engine::Point place = gains[one]->position();
        EXPECT_FALSE((engine::Rect{place.x - 20, place.y - 10, 40, 20}.contains(face))) << one;
        for (std::size_t other = 0; other < one; ++other) {
            const engine::Point apart = place - gains[other]->position();
            EXPECT_TRUE(std::abs(apart.x) >= box.width || std::abs(apart.y) >= box.height);
        }
    }
}

TEST_F(People, GoThroughADoorWithoutAJump) {
    const hospital::Room& room = build({10, 40});
    RoomView& view = *room_;

    // From the last tile outside to the first one inside.
    Person& person = add({-1, 4}, room.id);
    person.walker.tile = {0, 4};
    person.walker.arrives = 24;
    person.walker.moving = true;
    engine::Point before;
    for (; hospital_.now <= 24; ++hospital_.now) {
        pictures_.follow(hospital_);
        const Role& role = *pictures_.find(person.id);
        const bool inside = role.parent() == &view.floor();
        // The step takes 24, and halfway, at 12, the picture moves from the map to the floor of
        // the room.
        EXPECT_EQ(inside, hospital_.now >= 12);
        // Compared on the screen, since the position changes its meaning with the parent. A tile
        // is about 18 long, so 24 steps make less than 1 each, and the limit of 2 would show any
        // jump.
        const engine::Point now = role.toScreen({});
        EXPECT_TRUE(hospital_.now == 0 || distance(before, now) < 2) << hospital_.now;
        before = now;
    }

    // A treatment puts people on their places: they walk there.
    person.walker = {.floor = room.id, .from = {2, 4}, .tile = {2, 4}};
    for (int step = 0; step < 60; ++step, ++hospital_.now) {
        pictures_.follow(hospital_);
        const engine::Point now = pictures_.find(person.id)->toScreen({});
        // The person is set two tiles further at once, about 36, but the picture may cover only 3
        // in a step. It needs at least 12 steps, and 60 leave it time to arrive.
        EXPECT_LE(distance(before, now), 3);
        before = now;
    }
    EXPECT_EQ(pictures_.find(person.id)->position(), view.tileToPosition({2, 4}));
}

TEST_F(People, LeapForJoyWhereTheyWereCuredAndThenHurryAfterTheirFeet) {
    const hospital::Room& room = build({10, 40});
    Person& person = add({3, 4}, room.id);
    pictures_.follow(hospital_);
    const engine::Point cured = pictures_.find(person.id)->toScreen({});
    pictures_.find(person.id)->rejoice();
    // Out of the door.
    person.walker = {.from = {9, 44}, .tile = {9, 44}};
    // Moves both clocks together: one step of the hospital for each sixtieth of a second on the
    // stage.
    const auto pass = [this](int steps) {
        for (; steps > 0; --steps, ++hospital_.now) {
            play(1.0 / 60);
            pictures_.follow(hospital_);
        }
    };
    // For the first second the picture stays where the joy began, although the person is already
    // outside. Two seconds later it has caught up: from {13, 44} to {9, 44} it is four tiles,
    // about 72.
    pass(60);
    EXPECT_EQ(pictures_.find(person.id)->parent(), &room_->floor()) << "the room would hide it";
    EXPECT_LT(distance(pictures_.find(person.id)->toScreen({}), cured), 1);
    pass(120);
    EXPECT_EQ(pictures_.find(person.id)->parent(), &map_);
    EXPECT_GT(distance(pictures_.find(person.id)->toScreen({}), cured), 40);
}

TEST_F(People, GoBeforeTheRoomInWhichTheyAreTapped) {
    const hospital::Room& room = build({10, 40});
    const Person& person = add({4, 4}, room.id);
    hospital::Id tapped;
    bool room_was_tapped = false;
    pictures_.touches.tapped = [&](hospital::Id who) { tapped = who; };
    // The assignment is also the answer: the room notes the touch and accepts it, so it would take
    // the taps meant for people if it were asked first.
    room_->onTouch([&](const engine::Touch&) { return room_was_tapped = true; });
    pictures_.follow(hospital_);
    tap(pictures_.find(person.id)->toScreen({20, 30}));
    EXPECT_EQ(tapped, person.id);
    EXPECT_FALSE(room_was_tapped);
    tap(room_->toScreen({60, 60}));
    EXPECT_TRUE(room_was_tapped);

    // Behind the glass of its far wall.
    room_was_tapped = false;
    // The room ends at column 19, so this person is drawn behind it, and the tap goes through the
    // room's picture. It still means the person.
    const hospital::Id behind = add({20, 47}).id;
    pictures_.follow(hospital_);
    tap(pictures_.find(behind)->toScreen({20, 30}));
    EXPECT_EQ(tapped, behind);
    EXPECT_FALSE(room_was_tapped);
}

TEST_F(People, AreTappedWhereTheyLie) {
    hospital::Room& room = build({10, 40});
    room.type = care_room;
    Person& person = add({4, 4}, room.id);
    person.room = room.id;
    person.doing = hospital::Doing::in_care;
    pictures_.follow(hospital_);
    const Role& role = *pictures_.find(person.id);
    // Makes sure that the person does lie, since the points below would say nothing about an
    // upright figure.
    ASSERT_NE(role.figure().rotation(), 0);
    const engine::Size picture = role.figure().size();
    // The figure is turned within its role, so the point goes through the screen to arrive in the
    // role's own coordinates, which hit() takes.
    const engine::Point head = role.toLocal(role.figure().toScreen({picture.width / 2, picture.height / 2}));
    EXPECT_TRUE(role.hit(head));
    EXPECT_FALSE(role.hit({5, 60})) << "somebody else stands there";
    EXPECT_GT(role.top().x, head.x) << "its signs are over its head, not over its feet";
}

TEST_F(People, AreRidOfAFireByATapOnItsButton) {
    const Tile tile{15, 45};
    const hospital::Id fire = hospital_.hazards.add({.tile = tile}).id;
    std::vector<hospital::Id> cleared;
    pictures_.touches.cleared = [&](hospital::Id hazard) { cleared.push_back(hazard); };
    pictures_.follow(hospital_);
    const engine::Point button = middleOf(tile, map_.size().width) + engine::Point{3, 96};
    // The map can be dragged from it, so it lets touches through.
    auto& before = map_.add<engine::Node>();
    before.setSize({60, 60});
    before.setPosition(button);
    before.setZ(over_map::in_hand);
    before.setTouchEnabled(true);
    // Both the node and the button get the touch. That the button heard it must not be enough: the
    // upper node was the one meant.
    before.setSwallowsTouches(false);
    tap(map_.toScreen(button));
    // Waits before looking, so that a clearing which comes late would be noticed too.
    play(2);
    EXPECT_TRUE(cleared.empty()) << "something else was meant";
    before.remove();
    for (int times = 0; times < 2; ++times) tap(map_.toScreen(button));
    play(2);
    // Two taps on the button clear the fire once, not twice.
    EXPECT_EQ(cleared, std::vector{fire});
}

TEST_F(People, ShowWhereTheyAreGoingWhenTapped) {
    Person& person = add({15, 45});
    // Two tiles along x and then one along y: from {15, 45} the way is straight to {17, 45} and
    // turns there, which makes two pieces.
    person.walker.way = {{16, 45}, {17, 45}, {17, 46}};
    const auto lines = [&] {
        std::size_t number = 0;
        // The lines are not children of the map but of a node on it, so the search goes one level
        // deeper.
        for (const engine::Node* const node : map_.children())
            number += std::ranges::count_if(node->children(), [](const engine::Node* child) {
                return dynamic_cast<const engine::Line*>(child);
            });
        return number;
    };
    pictures_.showWay(person);
    EXPECT_EQ(lines(), 0u) << "a stroll has no aim";
    person.doing = hospital::Doing::to_room;
    pictures_.showWay(person);
    pictures_.showWay(person);
    // Each piece is one line and one rim, so 2 x 2 = 4. The second call has to replace the first
    // drawing, or there would be 8.
    EXPECT_EQ(lines(), 4u) << "two straight pieces with a rim, once";
    play(2.2);
    EXPECT_EQ(lines(), 0u);
}

TEST_F(People, SayHowTheyFeelOneAtATime) {
    auto& layers = UILayers::getInstance();
    layers.initLayer(engine::stage().scene());
    constexpr int cured = 809;
    const auto cards = [&] {
        return std::ranges::count(layers.getLayer(window_layer)->children(), "tip_card", &engine::Node::name);
    };
    for (int times = 0; times < 2; ++times) explainSign(cured, 300600);
    EXPECT_EQ(cards(), 1);
    play(3);
    EXPECT_EQ(cards(), 0);
}

TEST_F(People, ShowWhatTheyNeedMost) {
    using Patient = hospital::Patient;
    // The signs are compared in order, so cold has to come before angry. A near death takes the
    // place of the sign for a need at 5, yet an emergency keeps its own sign even with the same
    // time of death. With the needs left at their default, furious goes before emergency.
    const struct {
        Patient record;
        std::vector<int> signs;
    } cases[] = {
        {{.needs = {50, 50, 50}}, {}},
        {{.needs = {5, 12, 13}}, {sign::cold, sign::angry}},
        {{.needs = {0, 50, 50}}, {sign::furious}},
        {{.needs = {50, 5, 50}, .dies_at = 60}, {sign::near_death}},
        {{.event = hospital::Event::emergency, .needs = {50, 50, 50}}, {sign::emergency}},
        {{.event = hospital::Event::emergency, .needs = {50, 50, 50}, .dies_at = 60}, {sign::emergency}},
        {{.event = hospital::Event::emergency}, {sign::furious}},
        {{.needs = {50, 50, 50}, .needs_toilet = true}, {sign::toilet}},
    };
    for (const auto& [record, signs] : cases) {
        // The people of earlier cases stay on the same tile: the signs come from the person's own
        // record, not from its neighbours.
        const Person& person = add({2, 40});
        hospital_.patient(person.id) = record;
        const HeadSigns shown = signsOf(hospital_, person);
        EXPECT_EQ(std::vector<int>(shown.begin(), shown.end()), signs);
    }
}

TEST_F(People, SayWhyTheyLeave) {
    using enum hospital::Event;
    constexpr LeaveReason failed = LeaveReason::failed_cure;
    // The last two cases differ only in the failed cure, which goes before the transfer. Only the
    // first sign is looked at.
    const std::pair<hospital::Patient, int> cases[] = {
        {{.needs = {50, 50, 50}, .cured = true}, sign::cured},
        {{.needs = {50, 50, 50}, .log_data = failed}, sign::untreated},
        {{.needs = {0, 50, 50}, .log_data = LeaveReason::waiting}, sign::furious},
        {{.event = transferred, .needs = {50, 50, 50}}, sign::transferred},
        {{.event = transferred, .needs = {50, 50, 50}, .log_data = failed}, sign::untreated},
    };
    for (const auto& [record, sign] : cases) {
        Person& person = add({2, 40});
        person.doing = hospital::Doing::leaving;
        hospital_.patient(person.id) = record;
        EXPECT_EQ(*signsOf(hospital_, person).begin(), sign);
    }
}

TEST_F(People, ShowWhatIsNewAtOnceAndThenTheRestInTurns) {
    const auto signsWith = [](std::initializer_list<int> list) {
        HeadSigns signs;
        for (const int sign : list) signs.add(sign);
        return signs;
    };
    SignCycle cycle;
    const HeadSigns cold = signsWith({sign::cold}), both = signsWith({sign::cold, sign::thirsty});
    constexpr hospital::Step later = hospital::seconds(5);
    EXPECT_EQ(cycle.next({}, 0), 0);
    EXPECT_EQ(cycle.next(cold, 1), sign::cold);
    // A new sign does not wait for its turn, and its five seconds start now, at 2. Hence it still
    // stands at 1 + later and gives way at 2 + later.
    EXPECT_EQ(cycle.next(both, 2), sign::thirsty);
    EXPECT_EQ(cycle.next(both, 1 + later), sign::thirsty);
    EXPECT_EQ(cycle.next(both, 2 + later), sign::cold);
    EXPECT_EQ(cycle.next(both, 2 + 2 * later), sign::thirsty);
    // Thirst has just had its turn for a single step, but it is over, so the sign changes at once.
    EXPECT_EQ(cycle.next(cold, 3 + 2 * later), sign::cold);
}

// Two signs take turns over a head: a finger means the one that it has aimed at.
TEST_F(People, AreTappedOnTheSignThatOneSees) {
    using enum engine::Touch::Phase;
    const hospital::Id caller = add({15, 45}).id;
    // The third need at 0 gives the sign of thirst, which takes turns with the call that can be
    // answered.
    hospital_.patient(caller).needs = {100, 100, 0};
    int answered = 0;
    pictures_.touches.calls = [](hospital::Id) { return true; };
    pictures_.touches.answered = [&](hospital::Id) { ++answered; };
    pictures_.follow(hospital_);
    Role& role = *pictures_.find(caller);
    const engine::Point sign = role.toScreen(role.top() + engine::Point{0, 20});
    const auto takeTurns = [&] {
        hospital_.now += hospital::seconds(5);
        pictures_.follow(hospital_);
    };
    play(1);
    // The finger goes down on the call and up after the sign has become thirst. What counts is the
    // sign at the moment of touching.
    engine::stage().touch(0, began, sign);
    takeTurns();
    engine::stage().touch(0, ended, sign);
    EXPECT_EQ(answered, 1) << "it has changed under the finger";
    // Back to the call, and after a second on to thirst again. A tap 0.1 seconds after the change
    // still means the call, since nobody reacts that fast; a second later it means thirst.
    takeTurns();
    play(1);
    takeTurns();
    play(0.1);
    tap(sign);
    EXPECT_EQ(answered, 2) << "it has changed just before";
    play(1);
    tap(sign);
    EXPECT_EQ(answered, 2) << "by now one sees that it is thirsty";
}

TEST_F(People, AreTakenUpByAFingerThatRestsOnThem) {
    using enum engine::Touch::Phase;
    const hospital::Id person = add({15, 45}).id;
    int put = 0;
    pictures_.touches.lifted = [](hospital::Id) { return true; };
    pictures_.touches.put = [&](hospital::Id, Tile) { ++put; };
    pictures_.follow(hospital_);
    play(1);
    // A rest of 0.1 seconds is no lifting, one of 0.5 is. The count runs on through both rounds,
    // so it must still be 0 after the first and 1 after the second.
    for (const double rests : {0.1, 0.5}) {
        const Role& role = *pictures_.find(person);
        const engine::Point there = role.toScreen({role.size().width / 2, 20}),
                            away = there + engine::Point{60, 30};
        engine::stage().touch(0, began, there);
        play(rests);
        engine::stage().touch(0, moved, away);
        engine::stage().touch(0, ended, away);
        EXPECT_EQ(put, rests > 0.3) << rests;
    }
}

TEST_F(People, WakeUpByATapOnTheirClockAlsoWhenAnothersThirstLiesOverIt) {
    // One tile less in both directions puts the thirsty one 16 lower on the screen, and so in
    // front of the sleeper.
    const hospital::Id sleeper = add({15, 45}).id, thirsty = add({14, 44}).id;
    hospital_.people.find(sleeper)->held = {hospital::Hold::asleep, hospital::never};
    hospital_.patient(sleeper).needs = {100, 100, 100};
    hospital_.patient(thirsty).needs = {100, 100, 0};
    hospital_.people.find(thirsty)->walker.moving = true;  // it goes past
    hospital::Id woken;
    pictures_.touches.woken = [&](hospital::Id who) { woken = who; };
    pictures_.follow(hospital_);
    play(1);
    const Role& clock = *pictures_.find(sleeper);
    const Role& thirst = *pictures_.find(thirsty);
    const engine::Point both = clock.toScreen(clock.top() + engine::Point{0, 10});
    // The tap proves something only if the one in front would be hit at this point as well.
    ASSERT_TRUE(thirst.hit(thirst.toLocal(both)));
    ASSERT_LT(thirst.toScreen({}).y, clock.toScreen({}).y) << "it stands in front";
    tap(both);
    EXPECT_EQ(woken, sleeper);
}

TEST_F(People, TakeTheSecondOfTwoQuickTapsAsTheFirst) {
    const hospital::Id sleeper = add({15, 45}).id;
    hospital_.people.find(sleeper)->held = {hospital::Hold::asleep, hospital::never};
    hospital_.hazards.add({.tile = {20, 45}});
    int woken = 0, behind = 0;
    // Does what the game would do: it ends the sleep and shows the waking, so at the second tap
    // the clock is no longer there.
    pictures_.touches.woken = [&](hospital::Id who) {
        hospital_.people.find(who)->held = {};
        pictures_.show({hospital::Effect{who, hospital::Shown::wakes_up}});
        ++woken;
    };
    pictures_.touches.cleared = [](hospital::Id) {};
    // Lies under everything on the map and counts the touches that get through to it.
    auto& room = map_.add<engine::Node>();
    room.setSize(map_.size());
    room.setAnchor({0, 0});
    room.setZ(-1);
    room.onTouch([&](const engine::Touch& touch) {
        behind += touch.ended();
        return true;
    });
    pictures_.follow(hospital_);
    play(1);
    const Role& role = *pictures_.find(sleeper);
    const engine::Point clock = role.toScreen(role.top() + engine::Point{0, 25}),
                        fire = map_.toScreen(middleOf({20, 45}, map_.size().width) + engine::Point{3, 96});
    for (const engine::Point sign : {clock, fire}) {
        // The second tap comes 0.2 seconds after the first, where the sign may already be gone. It
        // must neither wake anybody again nor fall through to what lies behind.
        for (int times = 0; times < 2; ++times) {
            tap(sign);
            pictures_.follow(hospital_);
            play(0.2);
        }
    }
    EXPECT_EQ(woken, 1);
    EXPECT_EQ(behind, 0);
}

TEST_F(People, WhoSleepInAFireNeedTwoQuickTaps) {
    const hospital::Id sleeper = add({15, 45}).id;
    hospital_.people.find(sleeper)->held = {hospital::Hold::asleep, hospital::never};
    // On the sleeper's own tile, so that its button lies under the clock.
    hospital_.hazards.add({.tile = {15, 45}});
    int cleared = 0;
    pictures_.touches.woken = [&](hospital::Id who) {
        hospital_.people.find(who)->held = {};
        pictures_.show({hospital::Effect{who, hospital::Shown::wakes_up}});
    };
    pictures_.touches.cleared = [&](hospital::Id) { ++cleared; };
    pictures_.follow(hospital_);
    play(1);
    const Role& role = *pictures_.find(sleeper);
    const engine::Point both = role.toScreen(role.top() + engine::Point{0, 25});
    // Here the second tap must not be lost: the first wakes the sleeper, and the second is for the
    // fire that shows from under the clock.
    for (int times = 0; times < 2; ++times) {
        tap(both);
        pictures_.follow(hospital_);
        play(0.2);
    }
    play(1);
    EXPECT_EQ(hospital_.people.find(sleeper)->held.why, hospital::Hold::none);
    EXPECT_EQ(cleared, 1);
}

// Its clock is smaller than the sign against the cloud, and would lie behind it unseen.
TEST_F(People, WhoSleepInACloudShowTheirClock) {
    std::vector<hospital::Id> sleepers, woken;
    pictures_.touches.woken = [&](hospital::Id who) { woken.push_back(who); };
    for (int number = 0; number < 6; ++number) {
        // Four tiles apart, from column 5 to column 25, which is about 72 on the screen, so that a
        // tap on one clock does not mean the neighbour.
        const Tile tile{5 + 4 * number, 45};
        sleepers.push_back(add(tile).id);
        hospital_.people.find(sleepers.back())->held = {hospital::Hold::asleep, hospital::never};
        hospital_.hazards.add({.kind = hospital::Hazard::Kind::cloud, .tile = tile});
    }
    pictures_.follow(hospital_);
    play(1);
    for (const hospital::Id sleeper : sleepers) {
        const Role& role = *pictures_.find(sleeper);
        tap(role.toScreen(role.top() + engine::Point{0, 22}));
    }
    // The lists agree only if each tap reached its own sleeper, once and in this order, and no
    // cloud took it instead.
    EXPECT_EQ(woken, sleepers);
}

}  // namespace
