#include <gtest/gtest.h>

#include "hospital/planner.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

TEST(Rest, WhoIsSentToRestLeavesTheRoomFirst) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), lounge = small.build(300, {20, 30});
    const Id nurse = small.hire(Kind::nurse, desk);
    small.pass(2);
    small.hospital.staff(nurse).hp = 60;
    ASSERT_TRUE(sendToRest(small.hospital, nurse));
    small.pass(40);
    const Person& resting = *small.hospital.people.find(nurse);
    EXPECT_EQ(resting.room, lounge);
    EXPECT_EQ(resting.doing, Doing::resting);
    EXPECT_FALSE(sendToRest(small.hospital, nurse)) << "it rests already";
}

TEST(Rest, WhoIsUnhappyWaitsForARaiseAndWorksAgain) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50});
    const Id nurse = small.hire(Kind::nurse, desk);
    const Person& person = *small.hospital.people.find(nurse);
    small.pass(2);
    small.hospital.staff(nurse).morale = 15;
    small.pass(30);
    EXPECT_FALSE(person.room);
    small.hospital.staff(nurse).morale = 60;
    small.pass(30);
    EXPECT_EQ(person.room, desk);
}

}  // namespace
