#include <algorithm>
#include <cmath>
#include <vector>

#include "app/people/head_sign.h"
#include "app/people/map_view.h"
#include "app/people/role_pictures.h"
#include "app/rooms/room_view.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/rooms.h"
#include "data/table.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "game.h"

using hospital::Doing;
using hospital::Facing;
using hospital::Kind;
using hospital::Person;

namespace {

class People : public GameTest {
 protected:
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }

    People() : map_(engine::stage().scene().add<engine::Node>()), hospital_(ground_, walkways_, 1) {
        map_.setAnchor({0, 0});
        map_.setSize({96 * 32, 96 * 16});
    }

    Person& add(Tile tile, hospital::Id floor = {}) {
        Person& person = hospital_.people.add({.kind = Kind::patient, .model = 300600});
        person.walker = {.floor = floor, .from = tile, .tile = tile};
        return person;
    }

    engine::Node& map_;
    tiles ground_;
    Walkways walkways_;
    hospital::Hospital hospital_;
    RoomViewPtr room_;
    RolePictures pictures_{map_, [this](hospital::Id) { return room_.get(); }};
};

TEST_F(People, WhoIsInViewHasAPictureAndNobodyElse) {
    // The lower left of the map is on the screen.
    const hospital::Id near = add({2, 40}).id, far = add({90, 40}).id;
    pictures_.follow(hospital_);
    EXPECT_TRUE(pictures_.find(near));
    EXPECT_FALSE(pictures_.find(far));

    map_.setPosition(engine::Point{480, 320} - middleOf({90, 40}, map_.size().width));
    pictures_.follow(hospital_);
    EXPECT_FALSE(pictures_.find(near));
    EXPECT_TRUE(pictures_.find(far));

    hospital_.people.remove(far);
    const hospital::Id next = add({90, 40}).id;
    pictures_.follow(hospital_);
    EXPECT_FALSE(pictures_.find(far));
    EXPECT_TRUE(pictures_.find(next));
    EXPECT_EQ(pictures_.count(), 1u);
}

TEST_F(People, StandBeforeAndBehindARoom) {
    constexpr Tile start{10, 40}, size{10, 10};
    const int room = tiles::getZorder(start + Tile{0, size.y - 1});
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

TEST_F(People, GoThroughADoorWithoutAJump) {
    room_ = makeRoomView({.type = 100, .door = Side::front});
    RoomView& view = static_cast<RoomView&>(map_.adopt(std::move(room_)));
    const auto find = [&view](hospital::Id) { return &view; };
    RolePictures pictures(map_, find);
    hospital::Room& room = hospital_.rooms.add({});
    room.footprint = {{10, 40}, {10, 10}};
    room.tile.assign(10, std::vector<RoomTemplate::Cell>(10));
    view.setPosition(middleOf(room.footprint.start, map_.size().width) - engine::Point{0, 8});

    // From the last tile outside to the first one inside.
    Person& person = add({-1, 4}, room.id);
    person.walker.tile = {0, 4};
    person.walker.arrives = 24;
    person.walker.moving = true;
    engine::Point before;
    for (; hospital_.now <= 24; ++hospital_.now) {
        pictures.follow(hospital_);
        const Role& role = *pictures.find(person.id);
        const bool inside = role.parent() == &view.floor();
        EXPECT_EQ(inside, hospital_.now >= 12);
        const engine::Point now = role.toScreen({});
        EXPECT_TRUE(hospital_.now == 0 || distance(before, now) < 2) << hospital_.now;
        before = now;
    }

    // A treatment puts people on their places: they walk there.
    person.walker = {.floor = room.id, .from = {2, 4}, .tile = {2, 4}};
    for (int step = 0; step < 60; ++step, ++hospital_.now) {
        pictures.follow(hospital_);
        const engine::Point now = pictures.find(person.id)->toScreen({});
        EXPECT_LE(distance(before, now), 3);
        before = now;
    }
    EXPECT_EQ(pictures.find(person.id)->position(), view.TileToPos({2, 4}));
}

TEST_F(People, ShowWhatTheyNeedMost) {
    using Patient = hospital::Patient;
    const struct {
        Patient record;
        std::vector<int> signs;
    } cases[] = {
        {{.needs = {50, 50, 50}}, {}},
        {{.needs = {5, 12, 13}}, {sign::cold, sign::angry}},
        {{.needs = {0, 50, 50}}, {sign::furious}},
        {{.needs = {50, 5, 50}, .dies_at = 60}, {sign::near_death}},
        {{.event = hospital::Event::emergency, .needs = {50, 50, 50}}, {sign::emergency}},
        {{.event = hospital::Event::emergency}, {sign::furious}},
        {{.needs = {50, 50, 50}, .needs_toilet = true}, {sign::toilet}},
    };
    for (const auto& [record, signs] : cases) {
        const Person& person = add({2, 40});
        hospital_.patient(person.id) = record;
        const HeadSigns shown = signsOf(hospital_, person);
        EXPECT_EQ(std::vector<int>(shown.begin(), shown.end()), signs);
    }
}

}  // namespace
