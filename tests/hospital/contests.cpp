/*
 * Patients of emergencies, unions, tournaments and stages are let into a small hospital, and it is
 * checked who comes, who makes way for them and who is left at the end. The tests set the
 * conditions, bring patients in with openArrivals or addPatient, let time pass and read the
 * happenings. Normal and transferred patients who make way wait in sent_home and come back through
 * the normal arrivals. Other tests look at which diseases come, when the house is full, and what
 * sleep, villains and traits do.
 */
#include <gtest/gtest.h>

#include <utility>

#include "hospital/affixes.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "hospital/diseases.h"
#include "hospital/lines.h"
#include "hospital/sources.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

TEST(Contests, ABatchComesInItsTimeAndNoMoreOfIt) {
    SmallHospital small;
    openArrivals(small.hospital, Hospital::emergency,
                 Batch{.kind = 300000, .most = 5, .sent = 2, .frequency = 4});
    // Of five at most, two were sent already, so three are left to come however long it goes on.
    const auto arrived = only<Arrived>(small.pass(30));
    ASSERT_EQ(arrived.size(), 3u);
    EXPECT_EQ(arrived.back().event, Event::emergency);
}

// Whoever closes the game for a while cures no more of them than whoever stays.
TEST(Contests, WhoeverWouldHaveComeByNowIsThereButNoneIsCuredByWaiting) {
    SmallHospital small;
    small.build(100, {18, 44});
    small.build(200, {28, 55});
    // The batch has been running for 900 already, and no time passes in this test: whoever is due
    // must be inside as soon as openArrivals returns. Of five, one was sent before, which leaves
    // four.
    openArrivals(small.hospital, Hospital::emergency,
                 Batch{.kind = 300000, .most = 5, .sent = 1, .frequency = 60, .running = 900});
    int here = 0;
    for (const Person& person : small.hospital.people) {
        if (!person.isPatient()) continue;
        const Patient& patient = small.hospital.patient(person.id);
        // They count only once they are past the desk, but their rate must still be 0, as no
        // treatment is made up for.
        here += patient.was_at_desk;
        EXPECT_EQ(patient.rate, 0);
    }
    EXPECT_EQ(here, 4);
}

TEST(Contests, NoMoreThanItHasAreThereWhateverTheServerSaysOfThem) {
    SmallHospital small;
    // Five less -100 would be 105 patients, so the number still to come has to be held down to the
    // most of the batch.
    openArrivals(small.hospital, Hospital::emergency,
                 Batch{.kind = 300000, .most = 5, .sent = -100, .frequency = 60, .running = 900});
    EXPECT_EQ(small.hospital.patientCount(), 5);
}

// The game was closed in the middle of one: when it is over, the house is as busy as at any start.
TEST(Contests, MakeNobodyMissingWhoCameEarlier) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    hospital.conditions.level = 10;
    for (const auto& disease : DiseaseRow::all()) hospital.diseases_met.push_back(disease.id);
    // These forty are no normal patients. If they were counted as such, letInEarlier would find
    // the house full and let in too few.
    for (int patient = 0; patient < 40; ++patient)
        addPatient(hospital, {.model = 300000, .event = Event::tournament});
    for (const bool goes_on : {false, true}) {
        hospital.conditions.tournament = goes_on;
        letInEarlier(hospital);
        // Sending the normal patients home puts them in sent_home, so its size tells how many had
        // been let in. The exchange empties it, and the second round counts only its own.
        sendNormalPatient(hospital);
        EXPECT_GT(std::exchange(hospital.sent_home, {}).size(), 5u) << goes_on;
    }
}

TEST(Contests, WhoeverIsntDoneWhenItEndsIsNoMore) {
    const struct {
        Event event;
        void (*end)(Hospital&);
        Ending ending;
    } cases[] = {{Event::emergency, getOutUrgentPatient, dead},
                 {Event::union_quest, getOutUnionPatient, silently},
                 {Event::tournament, getOutTournamentPatient, silently},
                 {Event::normal, sendNormalPatient, silently},
                 {Event::stage, getOutStagePatient, silently}};
    // Three patients come in each case: one who isn't done, a transferred one, and one with p1 at
    // 9 who counts as done. Only the first leaves, except at a stage, where the transferred one
    // goes too and the done one still stays.
    for (const auto& [event, end, ending] : cases) {
        SmallHospital small;
        addPatient(small.hospital, {.model = 300000, .event = event});
        const Id other = addPatient(small.hospital, {.model = 300000, .event = Event::transferred});
        const Id done = addPatient(small.hospital, {.model = 300000, .event = event});
        small.hospital.patient(done).p1 = 9;
        end(small.hospital);
        // The leaving is told at once, but the people are looked up only after some time, when
        // those who left are really gone.
        const auto left = only<Left>(small.hospital.happenings);
        // A stage sweeps the whole hospital.
        ASSERT_EQ(left.size(), event == Event::stage ? 2u : 1u) << static_cast<int>(event);
        EXPECT_EQ(left.front().ending, ending);
        small.pass(6);
        EXPECT_EQ(small.hospital.people.find(other) != nullptr, event != Event::stage);
        EXPECT_TRUE(small.hospital.people.find(done));
    }
}

TEST(Contests, WhoMadeWayForOneComesBackAndGoesOn) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    hospital.conditions.quota = 100;
    hospital.conditions.patients_may_come = true;
    hospital.conditions.level = 20;
    openArrivals(hospital, Hospital::normal);
    for (int step = 1; step <= 5; ++step) {
        const Id id = addPatient(hospital, {.model = 300000});
        // Each gets values of their own, p1 from 1 to 5 and rate from 10 to 50, so that both their
        // order and their progress can be recognised when they return.
        hospital.patient(id).p1 = step;
        hospital.patient(id).was_at_desk = true;
        hospital.patient(id).rate = 10 * step;
    }
    hospital.conditions.tournament = true;
    sendNormalPatient(hospital);
    // The quota and the level would let patients in, so it is the tournament alone that keeps both
    // the five and any newcomers away.
    EXPECT_TRUE(only<Arrived>(small.pass(60)).empty());
    hospital.conditions.tournament = false;
    const auto arrived = only<Arrived>(small.pass(7));
    // New patients may follow within the same time, but the five come before them and in their old
    // order: the third to arrive has p1 3 and rate 30.
    ASSERT_GE(arrived.size(), 5u);
    for (std::size_t i = 0; i < 5; ++i) {
        const Patient& patient = hospital.patient(arrived[i].who);
        EXPECT_EQ(patient.p1, static_cast<int>(i) + 1);
        EXPECT_EQ(patient.rate, 10 * patient.p1);
    }
    // Whoever returns is taken off the list, or they would come a second time.
    EXPECT_TRUE(hospital.sent_home.empty());
}

// They are in nobody's number of the day, and the union has them no more.
TEST(Contests, WhoeverWasTakenInComesBackThoughNobodyElseMayCome) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    openArrivals(hospital, Hospital::normal);
    for (const Event event : {Event::normal, Event::transferred})
        addPatient(hospital, {.model = 300000, .event = event});
    makeWayForStage(hospital);
    // With no quota and a negative flow no normal patient may come, not even the one who was sent
    // home. Of the two who made way, only the transferred one is let back in.
    hospital.conditions.quota = 0;
    hospital.conditions.flow = -1;
    const auto arrived = only<Arrived>(small.pass(60));
    ASSERT_EQ(arrived.size(), 1u);
    EXPECT_EQ(arrived.front().event, Event::transferred);
}

// They find no line there, since nobody can go in.
TEST(Sources, NoMorePatientsComeForRoomsThatAreMissing) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    hospital.conditions.level = 12;
    // Every room gets its staff at once, so what is missing is only the types that aren't built. A
    // disease treated anywhere but in 200 or 201 counts as in vain.
    for (const Tile start : {Tile{31, 58}, Tile{20, 58}}) small.hire(Kind::nurse, small.build(99, start));
    for (const Tile start : {Tile{30, 44}, Tile{18, 44}}) small.hire(Kind::doctor, small.build(100, start));
    small.hire(Kind::nurse, small.build(200, {18, 30}));
    small.hire(Kind::nurse, small.build(201, {30, 30}));
    openArrivals(hospital, Hospital::normal);
    int in_vain = 0, all = 0;
    for (const Arrived& one : only<Arrived>(small.pass(1800))) {
        const int room = getTargetRoom(one.m, treatment_step);
        in_vain += room != 200 && room != 201;
        ++all;
    }
    // Whole numbers are compared instead of a quotient: of 200 arrivals at most 29 may be in vain,
    // as 30 would make 3000 against 3000. If nobody came at all, 0 against 0 would fail as well.
    EXPECT_LT(100 * in_vain, 15 * all) << in_vain << " of " << all;
}

// Their lines take the places of patients for all other rooms.
TEST(Sources, FewComeWhomNobodyCanHelpWhereManyOfThemWait) {
    static constexpr int not_treated_here = 201004;
    // Only the number who wait already differs between the two calls. The disease stays the same,
    // and the arrivals that have it are counted by their m.
    const auto comeInVain = [](int waiting) {
        return std::ranges::count(arrivalsBeside({waiting, 1, not_treated_here}, 12, 8), not_treated_here,
                                  &Arrived::m);
    };
    // If 5 still come where ten are waiting, at least 16 have to come where nobody waits.
    EXPECT_GT(comeInVain(0), 3 * comeInVain(10));
}

// Only so many can be taken in from the union in a day.
TEST(Contests, WhoWasTakenInComesBackAfterAChallenge) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    hospital.conditions.level = 20;
    openArrivals(hospital, Hospital::normal);
    // The affix is there to show that the same patient returns with everything they had, not a
    // fresh one of the same disease.
    addPatient(hospital, {.model = 300000, .event = Event::transferred, .affixes = {{1, 2}}});
    getOutStagePatient(hospital);
    const auto arrived = only<Arrived>(small.pass(3));
    ASSERT_FALSE(arrived.empty());
    EXPECT_EQ(arrived.front().event, Event::transferred);
    EXPECT_EQ(hospital.patient(arrived.front().who).affixes.size(), 1u);
}

// In three legs, straight over the pavement, and on along the main entrance.
TEST(Contests, PatientsOfUnionsAndTournamentsRunAcrossTheRoad) {
    // The number beside each event is the time by which they are across. It is checked from both
    // sides: not yet past column 12 one before it, and there one after it, so at 7 and 9 for a
    // union and at 10 and 12 for a tournament.
    for (const auto& [event, time] : {std::pair{Event::union_quest, 8}, std::pair{Event::tournament, 11}}) {
        SmallHospital small;
        // A second land has a desk and nobody yet.
        small.unlock(Land{92});
        small.build(99, {70, 55});
        // This patient is on the home land, which makes the second land the emptier one. Those of
        // a tournament go there, while those of a union keep to the home land all the same.
        small.patientAt(1, 200001);
        const Id id = addPatient(small.hospital, {.model = 300000, .event = event});
        const Person& person = *small.hospital.people.find(id);
        EXPECT_LT(person.walker.tile.x, -10);
        EXPECT_EQ(small.hospital.patient(id).z, event == Event::union_quest ? Land::home : Land{92});
        small.pass(time - 1);
        EXPECT_LT(person.walker.from.x, 12);
        small.pass(2);
        EXPECT_GE(person.walker.tile.x, 12);
    }
}

// Somebody with a cold, who would never do so on other days.
TEST(Contests, AgainstTheClockPatientsFallAsleepUntilThePlayerWakesThem) {
    constexpr int cold = 200001;
    // It is the patient's own event that counts: a normal patient stays awake even while stage 5
    // is going on. At a stage sleep comes sooner, after 45 instead of 75.
    const struct {
        Event event;
        int stage, after, asleep;
    } cases[] = {{Event::normal, 0, 75, 0},
                 {Event::emergency, 0, 75, 3},
                 {Event::stage, 5, 45, 3},
                 {Event::normal, 5, 75, 0}};
    for (const auto& [event, stage, after, asleep] : cases) {
        SmallHospital small;
        small.hospital.conditions.stage = stage;
        Id patient;
        for (int i = 0; i < 3; ++i) small.hospital.patient(patient = small.patientAt(1, cold)).event = event;
        // Shortly after the time is up at most one may have fallen asleep, and the next 12 are for
        // the others. The id that is kept is that of the last of the three.
        EXPECT_LE(only<Trouble>(small.pass(after + 1)).size(), 1u) << "one after the other";
        small.pass(12);
        int sleepers = 0;
        for (const Person& person : small.hospital.people) sleepers += person.held.why == Hold::asleep;
        EXPECT_EQ(sleepers, asleep) << static_cast<int>(event);

        int& mood = small.hospital.patient(patient).needs.mood;
        const int before = mood;
        // wake tells whether there was a sleeper to wake, and only then does the mood go up.
        EXPECT_EQ(wake(small.hospital, patient), asleep > 0);
        EXPECT_EQ(mood > before, asleep > 0);
    }
}

// Whoever sleeps keeps their own colleagues waiting.
TEST(Contests, AnEmergencyThatNobodyLooksAfterHoldsNobodyElseUp) {
    constexpr int cold = 200001;
    SmallHospital small;
    Hospital& hospital = small.hospital;
    Room& room = *hospital.rooms.find(small.build(100, {36, 30}));
    std::vector<Id> line;
    for (const Event event : {Event::emergency, Event::emergency, Event::normal}) {
        line.push_back(small.patientAt(1, cold));
        hospital.patient(line.back()).event = event;
        lineUp(hospital, *hospital.people.find(line.back()), room);
    }
    // The hold never runs out by itself. The doctor is hired only afterwards, so nobody is called
    // in before the line stands as it should.
    hospital.people.find(line.front())->held = {Hold::asleep, never};
    small.hire(Kind::doctor, room.id);
    small.pass(20);
    // The normal patient, last in line, has gone in past both emergencies. The second emergency is
    // awake but waits behind its sleeping colleague, so these two are left, in their old order.
    line.pop_back();
    EXPECT_EQ(room.patients_in_line, line);
}

TEST(Sources, TheHouseHoldsAsManyAsThePlayerWantsAndAnEmergencyOnTop) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    hospital.conditions.level = 20;
    // It only adds patients and sends nobody away, so a smaller number can't be asked for after a
    // larger one. That is why the flow of 1.3 comes before that of 1.
    const auto fill = [&](double flow) {
        hospital.conditions.flow = flow;
        while (!isFull(hospital)) addPatient(hospital, {.model = 300000});
        return hospital.patientCount();
    };
    const int few = fill(1.3), usual = fill(1);
    // The house holds 2 minus the flow times the usual number: 0.7 of it at a flow of 1.3, and
    // 1.45 at 0.55. If 40 are usual, that is 28 and 58, give or take one for rounding.
    EXPECT_NEAR(few, 0.7 * usual, 1);
    addPatient(hospital, {.model = 300000, .event = Event::emergency});
    EXPECT_EQ(fill(1), usual + 1);
    // A patient who becomes an emergency frees a normal place, so one more is let in and the count
    // goes up by one again.
    hospital.patient((*hospital.people.begin()).id).event = Event::emergency;
    EXPECT_EQ(fill(1), usual + 2) << "it takes nobody's place";
    EXPECT_NEAR(fill(0.55), 1.45 * usual, 1);
}

TEST(Contests, VillainsLightFiresWhereverTheyWait) {
    SmallHospital small;
    // No one is hired for it, so the villain stays in there waiting for the whole time. One fire
    // comes of it, not one at each step.
    const Id room = small.build(100, {36, 30});
    small.hospital.conditions.stage = 5;
    const Id patient = small.patientAt(1, villain);
    small.hospital.patient(patient).event = Event::stage;
    small.pass(40);
    EXPECT_EQ(small.hospital.people.find(patient)->room, room) << "nobody works there";
    EXPECT_EQ(small.hospital.hazards.size(), 1u);
}

TEST(Contests, TraitsMakeAPatientHarderToTreat) {
    SmallHospital small;
    const Id plain = addPatient(small.hospital, {.model = 301400}),
             serious = addPatient(small.hospital, {.model = 301400, .affixes = {{1001, 3}}});
    // The trait at 3 adds 30 percent. The product is taken before the division, since 130 / 100
    // alone would be 1 in whole numbers.
    EXPECT_EQ(neededCure(small.hospital, serious), neededCure(small.hospital, plain) * 130 / 100);
    // A trait the patient doesn't have counts as 0.
    EXPECT_EQ(getTraitValue(small.hospital.patient(serious), Affix::irritable), 0);
}

}  // namespace
