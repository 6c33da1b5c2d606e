/*
 * Checks how staff is moved between desks, treatment rooms and rest rooms while the clock runs. A
 * test builds a small hospital, may lower somebody's hp or morale or line patients up by hand,
 * lets seconds pass, and then looks where a nurse is or which room has finished a step. Patients
 * from addPatient are for the desks, rooms of type 99, while patientAt(8, cold) brings one for the
 * pharmacies, type 200. The seconds given must suffice for walking and working, so a slower pace
 * can fail a test although the right choice was made.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <set>
#include <span>
#include <vector>

#include "hospital/beds.h"
#include "hospital/hand.h"
#include "hospital/lines.h"
#include "hospital/planner.h"
#include "hospital/sources.h"
#include "hospital/staffing.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

constexpr int cold = 200001;

// A patient comes to the desks every three seconds, and one waits for the pharmacy after a minute.
std::map<Id, int> servedWhileManyCome(SmallHospital& small) {
    std::map<Id, int> served;
    // A hundred rounds of three seconds. 60 is a multiple of 3, so the round that brings the
    // pharmacy's patient is really reached, and a count of 1 there means that this one has been
    // served.
    for (int second = 0; second < 300; second += 3) {
        if (second == 60) small.patientAt(8, cold);
        addPatient(small.hospital, {.model = 300000});
        for (const StepDone& step : only<StepDone>(small.pass(3))) ++served[step.room];
    }
    return served;
}

TEST(Rest, WhoIsSentToRestLeavesTheRoomFirst) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), nurse = small.hire(Kind::nurse, desk);
    const Person& resting = *small.hospital.people.find(nurse);
    small.pass(2);
    small.hospital.staff(nurse).hp = 60;
    // Without a room to rest in the answer is no, and the nurse must still be at the desk; the
    // same request succeeds once the lounge is there.
    EXPECT_EQ(sendToRest(small.hospital, nurse), Rest::has_no_room);
    EXPECT_EQ(resting.room, desk) << "nobody is disturbed for nothing";
    const Id lounge = small.build(300, {20, 30});
    ASSERT_EQ(sendToRest(small.hospital, nurse), Rest::goes);
    small.pass(40);
    EXPECT_EQ(resting.room, lounge);
    EXPECT_EQ(resting.doing, Doing::resting);
    EXPECT_EQ(sendToRest(small.hospital, nurse), Rest::not_now) << "it rests already";
}

// The door of the rest room is beside a desk, where patients line up.
TEST(Rest, OfManyWhoAreTiredTwoWaitAtTheDoorAndAllGetIn) {
    SmallHospital small;
    small.build(99, {31, 50});
    const Id lounge = small.build(300, {31, 39});
    small.build(200, {18, 18});
    std::vector<Id> tired;
    for (int number = 0; number < 12; ++number) {
        tired.push_back(small.hire(Kind::nurse, {}));
        small.hospital.staff(tired.back()).hp = 5;
    }
    const Tile door = small.hospital.rooms.find(lounge)->enter;
    std::set<Id> rested;
    int most = 0;
    for (int second = 0; second < 1800 && rested.size() < tired.size(); ++second) {
        small.pass(1);
        int standing = 0;
        for (const Id id : tired) {
            const Person& nurse = *small.hospital.people.find(id);
            if (nurse.doing == Doing::resting) rested.insert(id);
            const Tile way = nurse.walker.tile - door;
            // Counts who stands in line outside, within four tiles of the door in both directions:
            // a distance of (3, -4) counts, (5, 0) doesn't. Who is still walking up isn't standing
            // yet.
            standing += nurse.doing == Doing::in_line && !nurse.walker.moving && !nurse.walker.floor &&
                        std::max(std::abs(way.x), std::abs(way.y)) <= 4;
        }
        // The first half minute is left out, while all twelve are still coming together.
        if (second > 30) most = std::max(most, standing);
    }
    EXPECT_EQ(rested.size(), tired.size());
    // Somebody else may just come by.
    EXPECT_LE(most, 3);
    EXPECT_TRUE(small.hospital.rooms.find(lounge)->staff_in_line.empty());
}

TEST(Rest, WhoIsOnItsWayOutCanBeSentElsewhere) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), lounge = small.build(300, {20, 30});
    const Id nurse = small.hire(Kind::nurse, lounge);
    const Person& person = *small.hospital.people.find(nurse);
    small.pass(1);
    removeRoom(small.hospital, lounge);
    ASSERT_EQ(person.doing, Doing::to_exit);
    // Emptied here so that the one RoomEmpty found below comes from picking the nurse up, not from
    // the removal before.
    small.hospital.happenings.clear();
    ASSERT_TRUE(startDrag(small.hospital, nurse));
    EXPECT_EQ(only<RoomEmpty>(small.hospital.happenings).size(), 1) << "nobody is left in the lounge";
    ASSERT_TRUE(placeInRoom(small.hospital, nurse, desk));
    small.pass(20);
    EXPECT_EQ(person.room, desk);
}

// Else nobody would ever get as far as the pharmacies.
TEST(Rest, NobodyStandsIdleWhilePatientsWaitForWorkThatNobodyDoes) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50});
    small.hire(Kind::nurse, small.build(200, {36, 30}));
    small.hire(Kind::nurse, small.build(200, {20, 30}));
    addPatient(small.hospital, {.model = 300000});
    const auto happened = small.pass(120);
    ASSERT_FALSE(only<StepDone>(happened).empty());
    EXPECT_EQ(small.hospital.rooms.find(desk)->memberIds.size(), 1u) << "one is enough";
}

// A single nurse goes to the pharmacy once nobody comes to the desk, and back for the next patient.
TEST(Rest, ADeskToWhichNobodyComesIsLeftForPatientsWhoWait) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), pharmacy = small.build(200, {36, 30});
    small.hire(Kind::nurse, desk);
    // The second round starts with the nurse at the desk again, so both ways are walked twice.
    for (int patient = 0; patient < 2; ++patient) {
        small.patientAt(8, cold);
        auto steps = only<StepDone>(small.pass(120));
        ASSERT_FALSE(steps.empty());
        EXPECT_EQ(steps.front().room, pharmacy);
        addPatient(small.hospital, {.model = 300000});
        steps = only<StepDone>(small.pass(120));
        ASSERT_FALSE(steps.empty());
        EXPECT_EQ(steps.front().room, desk);
    }
}

// The next one comes to the desk before the last has left it.
TEST(Rest, TheOnlyNurseWhoIsThereAlsoLeavesADeskThatIsNeverEmpty) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), pharmacy = small.build(200, {36, 30});
    small.hire(Kind::nurse, desk);
    // This nurse is in the hospital but sits in the study room, so the one at the desk has to
    // count as the only one.
    small.hire(Kind::nurse, small.build(study_room, {20, 30}));
    auto served = servedWhileManyCome(small);
    EXPECT_EQ(served[pharmacy], 1);
    EXPECT_GT(served[desk], 10);
}

// The new room asks for somebody else.
TEST(Rest, TheReceptionistStaysWhereOthersCouldWorkElsewhere) {
    SmallHospital small;
    constexpr int afraid_of_needles = 201000;
    const Id desk = small.build(99, {31, 50}), injections = small.build(201, {36, 30});
    const Id receptionist = small.hire(Kind::nurse, desk);
    small.hire(Kind::nurse, small.build(200, {20, 30}));
    // Four colds give the nurse of the pharmacy enough to do, and the fifth patient needs the
    // injections, where nobody works.
    for (const int disease : {cold, cold, cold, cold, afraid_of_needles}) small.patientAt(8, disease);
    small.pass(30);
    // Somebody must really be waiting there, or the receptionist's staying would prove nothing.
    ASSERT_FALSE(small.hospital.rooms.find(injections)->patients_in_line.empty());
    EXPECT_EQ(small.hospital.people.find(receptionist)->room, desk);
}

TEST(Rest, ADeskWhereSomebodyWaitsSaysForHowLongItsNurseRests) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), lounge = small.build(300, {20, 30});
    const Id nurse = small.hire(Kind::nurse, {});
    // Lowered before she is put into the lounge, so that she has a reason to rest there.
    small.hospital.staff(nurse).hp = 20;
    ASSERT_TRUE(placeInRoom(small.hospital, nurse, lounge));
    small.pass(5);
    ASSERT_EQ(small.hospital.people.find(nurse)->doing, Doing::resting);
    EXPECT_TRUE(vacancies(small.hospital).empty()) << "nobody misses her yet";
    // Put into the line directly, without letting time pass, so the sign that now appears is due
    // to the patient alone.
    lineUp(small.hospital, *small.hospital.people.find(addPatient(small.hospital, {.model = 300000})),
           *small.hospital.rooms.find(desk));
    const auto signs = vacancies(small.hospital);
    ASSERT_EQ(signs.size(), 1u);
    EXPECT_EQ(signs.front().room, desk);
    // Exact to the step, as the clock hasn't moved since the signs were made: the end of her rest
    // less the present moment.
    EXPECT_EQ(signs.front().rests, small.hospital.people.find(nurse)->until - small.hospital.now);
}

// Whoever waits at the pharmacy has to wait a little longer: without the desk nobody new comes at all.
TEST(Rest, AnotherNurseStandsInWhileTheReceptionistRests) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), pharmacy = small.build(200, {36, 30});
    small.build(300, {20, 30});
    const Id receptionist = small.hire(Kind::nurse, desk), other = small.hire(Kind::nurse, pharmacy);
    small.hospital.staff(receptionist).hp = 20;
    for (int patient = 0; patient < 6; ++patient) {
        small.patientAt(8, cold);
        addPatient(small.hospital, {.model = 300000});
    }
    // After 75 seconds the other nurse has left patients waiting at the pharmacy to keep the desk
    // going. 150 seconds later the receptionist has rested and works at the pharmacy, without
    // asking for the desk back.
    small.pass(75);
    EXPECT_EQ(small.hospital.people.find(other)->room, desk);
    EXPECT_FALSE(small.hospital.rooms.find(pharmacy)->patients_in_line.empty());
    small.pass(150);
    EXPECT_EQ(small.hospital.people.find(receptionist)->room, pharmacy) << "they have changed places";
}

// More wait at the other desk, which nobody has staffed.
TEST(Rest, WhoIsCalledToAPharmacyGoesThere) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), pharmacy = small.build(200, {36, 30});
    small.build(99, {20, 50});
    small.hire(Kind::nurse, desk);
    EXPECT_EQ(servedWhileManyCome(small)[pharmacy], 1);
}

TEST(Rest, OneOfTwoWhoStandAtBusyDesksGoesToPatientsWhoWait) {
    SmallHospital small;
    const Id pharmacy = small.build(200, {36, 30});
    for (const Tile place : {Tile{31, 50}, Tile{20, 50}}) small.hire(Kind::nurse, small.build(99, place));
    EXPECT_EQ(servedWhileManyCome(small)[pharmacy], 1);
}

// The player has just hired somebody for the pharmacy.
TEST(Rest, NobodyLeavesADeskForWorkThatIsBeingGivenToSomebodyElse) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), pharmacy = small.build(200, {36, 30});
    const Id receptionist = small.hire(Kind::nurse, desk), other = small.hire(Kind::nurse, {});
    // The test never puts her down again. That she is in the pharmacy at the end is the hospital's
    // own doing, and the receptionist must not have set out meanwhile.
    ASSERT_TRUE(startDrag(small.hospital, other));
    small.patientAt(8, cold);
    small.pass(45);
    EXPECT_EQ(small.hospital.people.find(receptionist)->room, desk);
    EXPECT_EQ(small.hospital.people.find(other)->room, pharmacy);
}

TEST(Rest, NobodyLeavesADeskWhileThePlayerIsAskedToHireMore) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), nurse = small.hire(Kind::nurse, desk);
    small.build(200, {36, 30});
    // Rooms, nurse and patient are the same as where a single nurse leaves the desk for the
    // pharmacy; this flag is what keeps her here.
    small.hospital.conditions.guided = true;
    small.patientAt(8, cold);
    small.pass(60);
    EXPECT_EQ(small.hospital.people.find(nurse)->room, desk);
}

// Its own room is shut, and it works in no other.
TEST(Rest, WhoHasARoomOfItsOwnKeepsNobodyElseFromComing) {
    SmallHospital small;
    const Id shut = small.build(201, {20, 30}), pharmacy = small.build(200, {36, 30});
    const Id nurse = small.hire(Kind::nurse, small.build(99, {31, 50})), other = small.hire(Kind::nurse, {});
    // With links in force the other nurse belongs to the room that is shut, so she has no work and
    // is still no help. The nurse at the desk must not wait for her.
    small.hospital.conditions.links = true;
    small.hospital.rooms.find(shut)->linked = other;
    small.hospital.staff(other).linked = shut;
    small.hospital.rooms.find(shut)->in_service = false;
    small.patientAt(8, cold);
    small.pass(60);
    EXPECT_EQ(small.hospital.people.find(nurse)->room, pharmacy);
}

// Another nurse stands in meanwhile, and patients come all the time. Whom nobody has put there stays away.
TEST(Rest, WhomThePlayerHasPutIntoARoomComesBackToItAfterEachRest) {
    for (const bool chosen : {false, true}) {
        SmallHospital small;
        const Id pharmacy = small.build(200, {36, 30});
        small.build(rest_room, {20, 30});
        const Id nurse = small.hire(Kind::nurse, pharmacy), other = small.hire(Kind::nurse, {});
        // The link, written at both ends, is the only difference between the two rounds;
        // conditions.links isn't touched in either.
        if (chosen) {
            small.hospital.rooms.find(pharmacy)->linked = nurse;
            small.hospital.staff(nurse).linked = pharmacy;
        }
        ASSERT_EQ(sendToRest(small.hospital, nurse), Rest::goes);
        std::map<Id, int> served;
        // Thirty patients, one every twenty seconds, so that there is work at the pharmacy during
        // the rest and after it. Steps are counted by who did them, not by room.
        for (int second = 0; second < 600; second += 20) {
            small.patientAt(8, cold);
            for (const StepDone& step : only<StepDone>(small.pass(20))) ++served[step.staff];
        }
        EXPECT_GT(served[other], 0) << "the room isn't empty meanwhile";
        EXPECT_EQ(served[nurse] > 0, chosen);
        EXPECT_EQ(small.hospital.people.find(nurse)->room == pharmacy, chosen);
    }
}

TEST(Rest, WhoWaitsAtTheDeskKeepsItsPlaceWhenTwoOfTheStaffChangeTheirs) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50}), pharmacy = small.build(200, {36, 30});
    const Id nurse = small.hire(Kind::nurse, desk);
    small.hire(Kind::nurse, pharmacy);
    Room& room = *small.hospital.rooms.find(desk);
    for (int patient = 0; patient < 4; ++patient)
        lineUp(small.hospital, *small.hospital.people.find(addPatient(small.hospital, {.model = 300000})),
               room);
    const std::vector<Id> waiting = room.patients_in_line;
    small.hospital.rooms.find(pharmacy)->linked = nurse;
    small.hospital.staff(nurse).linked = pharmacy;
    for (int second = 0; second < 120 && small.hospital.people.find(nurse)->room == desk; ++second)
        small.pass(1);
    // This and the next check keep the comparison from passing for nothing: without a change no
    // place could have been lost, and an empty line would equal the last none of those who waited.
    ASSERT_NE(small.hospital.people.find(nurse)->room, desk);
    ASSERT_FALSE(room.patients_in_line.empty());
    // Patients may have been served from the front meanwhile. Of a, b, c, d the line may have
    // become c, d, but not d, c or a, d.
    EXPECT_TRUE(
        std::ranges::equal(room.patients_in_line, std::span(waiting).last(room.patients_in_line.size())));
}

// It may have no money for one, and earns nothing while all are worn out.
TEST(Rest, AHospitalWithoutARestRoomNeverStandsStillForGood) {
    SmallHospital small;
    const Id pharmacy = small.build(200, {36, 30});
    Staff& nurse = small.hospital.staff(small.hire(Kind::nurse, pharmacy));
    // Both at 0, and no rest room to go to: eleven minutes without work have to restore enough for
    // one step.
    nurse.hp = nurse.morale = 0;
    small.pass(660);
    small.patientAt(8, cold);
    EXPECT_FALSE(only<StepDone>(small.pass(180)).empty());
}

// It has lost its morale before its energy, and nobody can pay for a raise.
TEST(Rest, WhoHadNothingToDoForAnHourWorksAlsoWithoutARestRoom) {
    SmallHospital small;
    Staff& nurse = small.hospital.staff(small.hire(Kind::nurse, small.build(200, {36, 30})));
    nurse.hp = nurse.max_hp = 115;
    small.pass(3600);
    for (int patient = 0; patient < 5; ++patient) small.patientAt(8, cold);
    // More than two steps are asked for, so a single treatment followed by another collapse
    // wouldn't do.
    EXPECT_GT(only<StepDone>(small.pass(600)).size(), 2u);
}

// Who is about to die goes only where somebody is there already. But a single nurse has more to do.
TEST(Rest, IntensiveCareIsLeftLast) {
    for (const bool is_alone : {false, true}) {
        SmallHospital small;
        const Id desk = small.build(99, {31, 50}), pharmacy = small.build(200, {36, 30}),
                 care = small.build(305, {20, 30});
        // Empty when the nurse is alone. It isn't compared then, as the last check picks the nurse
        // from intensive care instead.
        const Id other = is_alone ? Id{} : small.hire(Kind::nurse, desk);
        const Id nurse = small.hire(Kind::nurse, care);
        small.patientAt(8, cold);
        const auto steps = only<StepDone>(small.pass(120));
        ASSERT_FALSE(steps.empty());
        EXPECT_EQ(steps.front().room, pharmacy);
        EXPECT_EQ(steps.front().staff, is_alone ? nurse : other);
    }
}

// A late answer of the server may have put the last one somewhere else.
TEST(Rest, ARoomIsEmptyHoweverTheLastOneHasLeftIt) {
    SmallHospital small;
    const Id lounge = small.build(300, {20, 30}), nurse = small.hire(Kind::nurse, lounge);
    small.pass(1);
    removeRoom(small.hospital, lounge);
    ASSERT_EQ(small.hospital.people.find(nurse)->doing, Doing::to_exit);
    // Lays her somewhere else while she is still on her way out, so she leaves without finishing
    // that walk. The room has to be found empty all the same, and only once.
    layDown(small.hospital, nurse, {1, 1});
    EXPECT_EQ(only<RoomEmpty>(small.pass(2)).size(), 1);
}

TEST(Rest, WhoIsUnhappyWaitsForARaiseAndWorksAgain) {
    SmallHospital small;
    const Id desk = small.build(99, {31, 50});
    const Id nurse = small.hire(Kind::nurse, desk);
    const Person& person = *small.hospital.people.find(nurse);
    small.pass(2);
    small.hospital.staff(nurse).morale = 15;
    small.pass(30);
    // A morale of 15 has driven her out of the room. Writing 60 below plays the raise; nothing in
    // the test sends her back, so she has to return by herself.
    EXPECT_FALSE(person.room);
    small.hospital.staff(nurse).morale = 60;
    small.pass(30);
    EXPECT_EQ(person.room, desk);
}

// What the needs of twenty seconds leave of half the strength and half the morale.
TEST(Rest, SomeOfficersAreNeverTiredOrCross) {
    // The last two rows differ only in gear: type 13 at level 9 keeps its morale but tires, and at
    // level 10 it does neither.
    const struct {
        int special_type, gear_level;
        bool tires, gets_cross;
    } cases[] = {{0, 0, true, true}, {1, 0, false, false}, {13, 9, true, false}, {13, 10, false, false}};
    for (const auto& [special_type, gear_level, tires, gets_cross] : cases) {
        SmallHospital small;
        const auto staff = EmployeeRow::all();
        // The first row with this special type is taken. There has to be one, as the result is
        // used without a check.
        const Id member = small.hire(*std::ranges::find(staff, special_type, &EmployeeRow::special_type), {});
        Staff& values = small.hospital.staff(member);
        values.gear_level = gear_level;
        // Halfway, so that both directions show: twenty seconds take 1 of 50 and leave 49, while a
        // value that is exempt goes up to 100 and doesn't stay at 50.
        values.hp = values.morale = 50;
        small.pass(20);
        EXPECT_EQ(values.hp, tires ? 49 : 100) << special_type;
        EXPECT_EQ(values.morale, gets_cross ? 49 : 100) << special_type;
    }
}

}  // namespace
