/*
 * Drives contests against a real Hospital without the rest of the game: guests coming, leaving and
 * coming back, and what is remembered of a stage. Quest records what BringsPatients reports to it,
 * and the fixture plays the part of the game loop. open() must come before hospital() or live(),
 * and live() carries conditions into the hospital and happenings out of it, second by second. The
 * last two tests work on a SmallHospital of their own and set its state by hand.
 */
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "app/contests/brings_patients.h"
#include "app/contests/busy.h"
#include "app/contests/known_emergencies.h"
#include "app/contests/setbacks.h"
#include "app/contests/stage_memory.h"
#include "app/life/on_show.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/rooms.h"
#include "data/table.h"
#include "game.h"
#include "hospital/arrivals.h"
#include "hospital/departures.h"
#include "hospital/rooms.h"
#include "hospital/small_hospital.h"

using hospital::Hospital;

namespace {

constexpr int someone = 300000;

// Makes the members of BringsPatients that the tests call public, and keeps a record of its three
// callbacks for them to check.
struct Quest : BringsPatients {
    explicit Quest(PatientEvent event) : BringsPatients(event) {}
    using BringsPatients::Guest;
    using BringsPatients::letIn;
    using BringsPatients::sendHome;
    using BringsPatients::Visit;

    void left(const Visit& visit) override { ends.push_back(visit.end); }
    void second() override { ++seconds; }
    // The 7 is only a mark: finding it in the hospital's conditions shows that asks() has reached
    // this contest.
    void tells(hospital::Conditions& now) override { now.union_quest = 7; }

    std::vector<Visit::End> ends;
    int seconds = 0;
};

// A hospital without a game around it.
class Contests : public GameTest {
 protected:
    // Runs once, before the first test of the suite; the rows that tests look up, such as
    // EmergencyRow::at(20, 1), come from these tables.
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }

    // As after the start, and after a visit: some have been here before.
    void open(int already_here = 0) {
        on_show_.open(std::make_unique<Hospital>(ground_, walkways_, 1));
        // Those who were here before have to be in place between open() and opened(), so that the
        // contests find them when the visit begins and count them as their own.
        for (int i = 0; i < already_here; ++i)
            restorePatient(hospital(), someone, {.event = PatientEvent::union_quest});
        on_show_.opened();
    }
    Hospital& hospital() { return *on_show_.own(); }
    void live(int seconds) {
        // One round is a second of the game followed by sixty steps of the hospital. The
        // conditions are asked for before the steps, so that these run under them, and the
        // happenings are handed over after them. The exchange leaves an empty list behind, so
        // nothing is reported twice.
        for (int i = 0; i < seconds; ++i) {
            play(1);
            on_show_.asks(hospital().conditions);
            for (int step = 0; step < 60; ++step) hospital().step();
            on_show_.happened(std::exchange(hospital().happenings, {}));
        }
    }
    // The second that follows lets the happening reach the contest. A failed ASSERT leaves only
    // this helper, not the test that called it.
    void sendAway(hospital::Id patient, hospital::Ending ending) {
        ASSERT_TRUE(getOutPatient(hospital(), patient, ending));
        live(1);
    }

    Tiles ground_;
    Walkways walkways_;
    // A singleton, not a part of the fixture: the tests open it anew instead of making another.
    OnShow& on_show_ = OnShow::getInstance();
};

TEST_F(Contests, BringTheirPatientsThroughAVisitAndSendThemHome) {
    Quest quest(PatientEvent::union_quest);
    // Let in before any hospital is open: the contest counts as busy at once, and its patients
    // come after open().
    quest.letIn({.kind = someone, .most = 6, .sent = 1, .frequency = 1});
    EXPECT_TRUE(goesOn(Busy::union_quest));
    open();
    live(5);
    ASSERT_EQ(hospital().patientCount(), 3);
    EXPECT_EQ(hospital().conditions.union_quest, 7);
    using enum Quest::Visit::End;
    sendAway((*hospital().people.begin()).id, hospital::dead);
    EXPECT_EQ(quest.ends, std::vector{died});

    on_show_.close();
    const int seconds = quest.seconds;
    play(5);
    EXPECT_EQ(quest.seconds, seconds) << "its clock stands still while the player is away";
    // A new hospital with the two who survived. Six at most, less the one already sent and the one
    // who died, makes four in all; the two restored are among them, so only two more come.
    open(2);
    live(10);
    EXPECT_EQ(hospital().patientCount(), 4) << "of six, one was here before, and one has died";

    quest.sendHome();
    EXPECT_FALSE(goesOn(Busy::union_quest));
    live(10);
    EXPECT_EQ(hospital().patientCount(), 0);
    EXPECT_EQ(quest.ends.size(), 1u) << "nobody counts who is only sent home";
}

TEST_F(Contests, BringGuestsWhomTheServerKnowsByName) {
    Quest run(PatientEvent::summer);
    open();
    // Guests with names come from a list, not from a number to fill up. The first carries affix
    // 1000 with the value 3, which must arrive on the patient.
    run.letIn({{"summer_1", someone, {{1000, 3}}}, {"summer_2", someone, {}}});
    live(3);
    const hospital::Id first = on_show_.idOf("summer_1");
    ASSERT_EQ(hospital().patientCount(), 2);
    EXPECT_EQ(hospital().patient(first).affixes.at(1000), 3);
    sendAway(first, hospital::cured);

    // This hospital starts empty, though summer_2 was still in the last one. Whoever hasn't
    // finished has to come again, and only the cured guest stays away.
    open();
    live(3);
    EXPECT_EQ(hospital().patientCount(), 1) << "who was cured doesn't come again";
    EXPECT_TRUE(on_show_.idOf("summer_2"));
}

TEST_F(Contests, BringTheNextGuestsWhileTheLastAreOnTheWayOut) {
    Quest run(PatientEvent::summer);
    open();
    run.letIn({{"summer_1", someone, {}}});
    live(3);
    const hospital::Id first = on_show_.idOf("summer_1");
    sendAway(first, hospital::cured);
    // The same name is let in again right after being sent home, so for a while an old and a new
    // patient may both belong to it.
    run.sendHome();
    run.letIn({{"summer_1", someone, {}}});
    live(1);
    const hospital::Id next = on_show_.idOf("summer_1");
    EXPECT_NE(next, first);
    // Forgetting the old patient late must not take the name away from the new one: the entry may
    // go only if it still points to the id that is forgotten.
    on_show_.people.forget(first);
    EXPECT_EQ(on_show_.idOf("summer_1"), next);
}

// The game was closed in its middle, and the server has kept the rest.
TEST_F(Contests, AChallengeThatGoesOnKnowsWhoWasThereAndWhatLiesInRuins) {
    constexpr int cold = 200001;
    remember({.attempt = 7,
              .diseases = {{cold, {.patients = 5, .model = someone, .cured = 3, .died = 1}}},
              .lost_rooms = {"12"}});
    // Only the attempt tells whether the memory belongs to a stage: 7 gets back what was
    // remembered, 8 is a new try and has to stay empty.
    RunningStage same{.attempt = 7}, next{.attempt = 8};
    recall(same);
    recall(next);
    EXPECT_EQ(same.diseases.at(cold).cured, 3);
    EXPECT_EQ(same.diseases.at(cold).died, 1);
    EXPECT_EQ(same.diseases.at(cold).patients, 5) << "the other two are still there";
    EXPECT_EQ(same.lost_rooms, std::vector<std::string>{"12"});
    EXPECT_TRUE(next.diseases.empty() && next.lost_rooms.empty());
}

// Another room would only stand empty as well.
TEST(SetbacksOfContests, WhereNobodyWorksNoRoomIsMissing) {
    SmallHospital place;
    const hospital::Id room = place.build(pharmacy, {28, 56});
    const hospital::Id first = place.patientAt(8, 200000);
    place.hospital.patient(first).event = PatientEvent::emergency;
    // No step of the hospital is taken in this test, so the patient is set free by hand for
    // watch() to look at.
    place.hospital.people.find(first)->doing = hospital::Doing::free;
    // Setbacks add up from one look to the next. The second one starts empty, so that what the
    // first saw before the earthquake can't answer for the shut room.
    Setbacks setbacks, shaken;
    setbacks.watch(place.hospital, PatientEvent::emergency);
    EXPECT_EQ(setbacks.worst(false)->why, LeaveReason::no_staff);
    shutRoom(place.hospital, room, hospital::Room::Shut::earthquake, 60);
    shaken.watch(place.hospital, PatientEvent::emergency);
    EXPECT_EQ(shaken.worst(false)->why, LeaveReason::waiting) << "who works there can't get in";
    openRoom(place.hospital, room);
    setbacks.count({.why = LeaveReason::emergency, .needed = pharmacy});
    EXPECT_EQ(setbacks.worst(true)->why, LeaveReason::no_staff);
    place.hospital.people.find(first)->held = {hospital::Hold::asleep, hospital::never};
    for (int second = 0; second < 3; ++second) setbacks.watch(place.hospital, PatientEvent::emergency);
    EXPECT_FALSE(setbacks.worst(false)->asleep) << "waking it is no help";
    place.hospital.people.find(first)->held = {};
    place.hire(hospital::Kind::nurse, room);
    // Six looks with a nurse at work outnumber the four made without one, the first and the three
    // while the patient slept.
    for (int second = 0; second < 6; ++second) setbacks.watch(place.hospital, PatientEvent::emergency);
    EXPECT_EQ(setbacks.worst(false)->why, LeaveReason::waiting);
}

TEST_F(Contests, ABetterHospitalIsNeverPromisedLess) {
    SmallHospital small;
    const hospital::Id clinic = small.build(100, {30, 44});
    KnownEmergencies known;
    const EmergencyRow& row = *EmergencyRow::at(20, 1);
    EXPECT_FALSE(known.find(small.hospital, row, someone));
    EXPECT_EQ(known.keep(small.hospital, row, someone, {.cured = 7}).cured, 7);
    EXPECT_EQ(known.find(small.hospital, row, someone)->cured, 7);

    hospital::Room& room = *small.hospital.rooms.find(clinic);
    room.level = 5;
    // What is known holds only for the hospital it was worked out for. With the room at level 5
    // there is no answer until keep() is given a new one.
    EXPECT_FALSE(known.find(small.hospital, row, someone));
    // The new result is worse by chance, 6 against 7, yet the hospital has only improved, so
    // keep() returns the earlier 7 as the least it may promise.
    EXPECT_EQ(known.keep(small.hospital, row, someone, {.cured = 6}).cured, 7);
    const hospital::Id doctor = small.hire(hospital::Kind::doctor, clinic);
    known.keep(small.hospital, row, someone, {.cured = 7});
    small.hospital.staff(doctor).cure_from_equipment = 900;
    EXPECT_FALSE(known.find(small.hospital, row, someone)) << "better gear may help";
    // A room out of service makes the hospital weaker than those seen before, so their 7 is no
    // lower bound here and the 3 stands.
    room.in_service = false;
    EXPECT_EQ(known.keep(small.hospital, row, someone, {.cured = 3}).cured, 3) << "it is being upgraded";
    // A fresh object knows nothing until remember() fetches what keep() stored. The hospital
    // hasn't changed since, so the same question finds the 3.
    KnownEmergencies after_a_new_start;
    after_a_new_start.remember();
    EXPECT_EQ(after_a_new_start.find(small.hospital, row, someone)->cured, 3);
}

}  // namespace
