#include "hospital/experience.h"

#include <gtest/gtest.h>

#include "small_hospital.h"

using namespace hospital;

namespace {

TEST(Experience, OfEachKindTheRoomCountsWhereStarsAndLevelBringMost) {
    SmallHospital small;
    small.hospital.conditions.level = 30;
    const Id good = small.build(200, {24, 44}), other = small.build(200, {40, 44});
    const Id star = small.hire(Kind::nurse, good), beginner = small.hire(Kind::nurse, other);
    small.hospital.staff(star).star = 5;
    small.hospital.staff(beginner).star = 1;
    small.pass(1);
    const auto shareOfRoom = [&](Id id, int level) {
        const Room& room = *small.hospital.rooms.find(id);
        return shareOf(small.hospital, room, level, starsIn(small.hospital, room));
    };
    EXPECT_TRUE(shareOfRoom(good, 3).counts());
    EXPECT_EQ(shareOfRoom(other, 3).of_its_kind(), shareOfRoom(other, 4).of_its_kind())
        << "a beginner's room gains nothing by one more level";
    // The one with the stars goes for a rest: now both are as good as most.
    removeFromRoom(small.hospital, *small.hospital.people.find(star));
    EXPECT_EQ(starsIn(small.hospital, *small.hospital.rooms.find(good)), 3);
}

TEST(Experience, CountsWhoComesByAndIsCured) {
    const auto all = curedOfHundred(30, [](int) { return 1.; }),
               half = curedOfHundred(30, [](int) { return .5; });
    EXPECT_NEAR(all.at(desk_room), 100, 0.01);
    for (const auto& [type, patients] : all) {
        EXPECT_LE(type ? patients : 0, 100.01) << type;
        EXPECT_NEAR(half.at(type), patients / 2, 0.01) << type;
    }
}

}  // namespace
