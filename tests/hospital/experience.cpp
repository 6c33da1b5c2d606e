/*
 * What is learned from cures, how likely a cure is and how much a newcomer helps are worked out
 * for a small hospital with known rooms and stars. Most tests ask for the same figure twice, as
 * things are and with a change that is only supposed, and compare the two. Some then make the
 * change for real and expect exactly what was promised. Regulars keeps who belongs to which room,
 * which can differ from where somebody is at the moment.
 */
#include "hospital/experience.h"

#include <gtest/gtest.h>

#include "data/prices.h"
#include "hospital/cure_chance.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

class ExperienceTest : public testing::Test {
 protected:
    // The members further down are set up before this body runs, so the rooms and the staff exist
    // by now.
    ExperienceTest() {
        small.hospital.conditions.level = 30;
        for (Room& room : small.hospital.rooms) room.level = 3;
        small.hospital.staff(star).star = 6;
        small.hospital.staff(beginner).star = 1;
    }

    // Everyone who is cured comes through a room of type 200 and every second one through 201.
    // Without arguments the figure is that of the hospital as it is.
    double learned(const Change& change = {}, const std::set<Id>& being_upgraded = {}) const {
        return learnedFromCure(small.hospital, {{200, 1}, {201, 0.5}}, regulars, change, being_upgraded);
    }

    SmallHospital small;
    Regulars regulars;
    // The order of these members matters: rooms are built in small, and the staff are hired into
    // rooms that have to be there first.
    const Id good = small.build(200, {24, 44}), other = small.build(200, {40, 44}),
             rare = small.build(201, {24, 30});
    const Id star = small.hire(Kind::nurse, good), beginner = small.hire(Kind::nurse, other),
             third = small.hire(Kind::nurse, rare);
};

TEST_F(ExperienceTest, OfEachKindTheRoomCountsWhereStarsAndLevelBringMost) {
    EXPECT_GT(learned(Upgraded{good}), learned());
    // Both rooms of type 200 are at level 3, but one has six stars and the other one. Only the
    // better room counts, so the figure stays exactly the same when the weaker one changes or
    // closes.
    EXPECT_EQ(learned(Upgraded{other}), learned()) << "a beginner's room gains nothing by one more level";
    EXPECT_GT(learned(WithStars{star, 7}), learned());
    EXPECT_EQ(learned(WithStars{beginner, 2}), learned());
    EXPECT_LT(learned(Closed{good}), learned());
    EXPECT_EQ(learned(Closed{other}), learned());
}

TEST_F(ExperienceTest, WhatANewcomerWouldBringIsWhatTheirStarsBringThere) {
    EXPECT_EQ(learned(SomebodyNew{good, 7}), learned(WithStars{star, 7}));
    // Four stars at the same level are still fewer than the six next door, so the best room
    // doesn't change.
    EXPECT_EQ(learned(SomebodyNew{other, 4}), learned()) << "the other room has somebody better";
}

TEST_F(ExperienceTest, WhatALevelHasBroughtIsWhatWasPromised) {
    const double before = learned(), promised = learned(Upgraded{good});
    Room& room = *small.hospital.rooms.find(good);
    // The new level is taken from the upgrade itself and not as 3 + 1, so the room ends up just
    // where the supposed upgrade put it. AtLevel then asks the other way round, for the figure
    // before it.
    room.level = roomUpgrade(room.type, room.level, small.hospital.conditions.level)->level();
    EXPECT_EQ(learned(), promised);
    EXPECT_EQ(learned(AtLevel{good, 3}), before);
}

TEST_F(ExperienceTest, ARoomThatWasOnlyMovedIsNotCalledBetter) {
    const auto told = [&](int level) {
        RoomPlan plan = small.planOf(good);
        plan.level = level;
        // What earlier steps told is dropped, so that only this reopening is counted.
        small.hospital.happenings.clear();
        reopenRoom(small.hospital, good, plan);
        return std::ranges::count_if(small.hospital.happenings, [](const Happening& one) {
            return std::holds_alternative<RoomImproved>(one);
        });
    };
    // The room stands at level 3, so this call changes nothing. It has to come first, since the
    // next one raises the room to 4.
    EXPECT_EQ(told(3), 0);
    EXPECT_EQ(told(4), 1);
}

TEST_F(ExperienceTest, AnUpgradeUnderWayIsNotPromisedAgain) {
    // With five stars the second room would overtake the first by one more level. Once the first
    // is being upgraded too, its six stars keep it ahead, and the second upgrade brings nothing.
    small.hospital.staff(beginner).star = 5;
    EXPECT_GT(learned(Upgraded{other}), learned());
    EXPECT_EQ(learned(Upgraded{other}, {good}), learned({}, {good}))
        << "the best room has that level by then";
    // An upgrade that is under way counts as if it were done.
    EXPECT_EQ(learned({}, {good}), learned(Upgraded{good}));
}

TEST_F(ExperienceTest, WhoIsPutElsewhereBringsWhatWasSaidBefore) {
    EXPECT_EQ(learned(WorksIn{star, good}), learned());
    EXPECT_EQ(learned(WorksIn{star, other}), learned()) << "they change places, and both rooms are alike";
    const double expected = learned(WorksIn{star, rare});
    EXPECT_LT(expected, learned()) << "only every second one comes by";
    // Putting the star elsewhere means a change of places, so it takes both moves to get what was
    // supposed: the star to the rare room, and whoever was there to the good one.
    regulars.moved(star, rare);
    regulars.moved(third, good);
    EXPECT_EQ(learned(), expected);
}

TEST_F(ExperienceTest, AStandInChangesNothingUntilItStays) {
    const double before = learned();
    // Ten steps make the star the one who belongs here. Five by somebody else don't change that
    // yet, but fifteen do.
    for (int step = 0; step < 10; ++step) regulars.worked(star, good);
    removeFromRoom(small.hospital, *small.hospital.people.find(star));
    for (int step = 0; step < 5; ++step) regulars.worked(beginner, good);
    EXPECT_EQ(learned(), before);
    for (int step = 0; step < 10; ++step) regulars.worked(beginner, good);
    EXPECT_LT(learned(), before);
    small.hospital.rooms.find(good)->linked = star;
    EXPECT_EQ(learned(), before) << "the room is its own, however long the rest takes";
}

TEST_F(ExperienceTest, ACureIsAsLikelyAsTheRoomsOnItsWayMakeIt) {
    constexpr int fairly_hard = 201002;
    const auto chance = [&](int more_levels = 0) {
        return cureChance(small.hospital, regulars, fairly_hard, rare, more_levels);
    };
    small.hire(Kind::doctor, small.build(100, {40, 30}));
    // There is no value at all while a room is missing, which is not the same as a chance of 0. It
    // has to be asked before the second room is built.
    EXPECT_FALSE(chance()) << "a room on the way is missing";
    small.hire(Kind::doctor, small.build(102, {24, 58}));
    ASSERT_TRUE(chance());
    EXPECT_GT(*chance(10), *chance());
    EXPECT_LE(*chance(10), 1);
    const auto usual = cureChanceIn(small.hospital, regulars, rare);
    ASSERT_TRUE(usual);
    constexpr int far_better = 300;
    // Two optional values are compared here. One without a value would be less than any other, so
    // this also fails if the better skill gave no answer.
    EXPECT_GT(cureChanceIn(small.hospital, regulars, rare, 0, far_better), usual) << "by a skill";
}

// However long they had worked there.
TEST_F(ExperienceTest, SomebodyWillStandInForWhoeverWasDismissed) {
    constexpr int fairly_hard = 201002;
    small.hire(Kind::doctor, small.build(100, {40, 30}));
    small.hire(Kind::doctor, small.build(102, {24, 58}));
    for (int step = 0; step < 10; ++step) regulars.worked(third, rare);
    // The person is taken out of the room first, as that needs them to be still among the people.
    removeFromRoom(small.hospital, *small.hospital.people.find(third));
    small.hospital.people.remove(third);
    EXPECT_FALSE(cureChance(small.hospital, regulars, fairly_hard));
    // Until this is called the room still counts on somebody who is gone, and there is no chance
    // to be told.
    regulars.standIn(small.hospital);
    EXPECT_TRUE(cureChance(small.hospital, regulars, fairly_hard));
}

TEST_F(ExperienceTest, AResearchHelpsThoseWhoComeAndHaveAllTheirRooms) {
    constexpr int known = 7101, next = 7102;
    auto& research = small.hospital.conditions.research;
    research = {{200, 7004}, {201, known}};
    // It is worked out anew at each call, so every room that is built and every change to research
    // shows up in the next answer.
    const auto more = [&] { return treatedMore(small.hospital, *ResearchRow::get(next)); };
    EXPECT_EQ(more().percent, 0) << "there is nobody to compare with";
    small.build(100, {40, 30});
    EXPECT_NE(more().lacks, 0) << "nobody makes the diagnosis";
    small.build(102, {24, 58});
    EXPECT_EQ(more().lacks, 0);
    EXPECT_GT(more().percent, 0);
    EXPECT_EQ(more().from_level, small.hospital.conditions.level);
    // The research that was asked about is now the one in use, so it can't bring anybody new.
    research[201] = next;
    EXPECT_EQ(more().percent, 0) << "they are treated already";
}

// At the desk nobody is cured; in an empty pharmacy whoever heals too little helps fewer.
TEST(Newcomers, HelpByTheirSpeedAndByWhoGetsWell) {
    SmallHospital small;
    small.hospital.conditions.level = 1;
    Regulars regulars;
    const Id desk = small.build(99, {31, 50}), clinic = small.build(100, {18, 44}),
             pharmacy = small.build(200, {36, 30});
    regulars.moved(small.hire(*EmployeeRow::get(11000), clinic), clinic);
    const auto helped = [&](int kind, Id room) {
        return helpedInAnHour(small.hospital, regulars, room, {.kind = *EmployeeRow::get(kind)});
    };
    constexpr int weak = 21003, quick = 21001, healer = 21002;
    EXPECT_GT(helped(quick, desk), helped(healer, desk));
    // The healer has to be ahead by more than a tenth: where the weak one helps 10, the healer
    // must help more than 11.
    EXPECT_GT(helped(healer, pharmacy), helped(weak, pharmacy) * 11 / 10);
    // Without a room nobody is helped, however quick they are.
    EXPECT_EQ(helped(quick, {}), 0);
}

TEST(WaysToCure, CountWhoComesByAndIsCured) {
    std::map<int, double> diseases = diseasesThatCome(30);
    const WaysToCure all = waysToCure(diseases);
    // Half as many patients come with each disease, but the mix stays the same. A part of 0.2 out
    // of 1 and one of 0.1 out of 0.5 are the same share.
    for (auto& [disease, part] : diseases) part /= 2;
    const WaysToCure half = waysToCure(diseases);
    EXPECT_NEAR(all.at(desk_room), 1, 1e-6);
    for (const auto& [type, part] : all) {
        // At most everybody comes by a room of one type, so no part may exceed 1. What is listed
        // under type 0 is not held to that.
        EXPECT_LE(type ? part : 0, 1 + 1e-6) << type;
        EXPECT_NEAR(half.at(type), part, 1e-6) << "an average of those who are cured";
    }
}

}  // namespace
