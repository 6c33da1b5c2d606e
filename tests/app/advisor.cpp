/*
 * Puts small hospitals into chosen states and checks what the advisor concludes from them:
 * obstacles, phone calls, remarks on how things are, and words about patients who left. Each test
 * makes its own SmallHospital, so nothing is carried over. The usual path is to cause a wish, see
 * that it is said, then supply the remedy or put it on the way and see that it is gone. State is
 * often written straight into the hospital's conditions, so that a single cause changes between
 * two expectations.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "app/advisor/complaints.h"
#include "app/advisor/phone_calls.h"
#include "data/characters.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "hospital/litter.h"
#include "hospital/small_hospital.h"

namespace {

// Each is the first value of a TalkEvent. The second, where there is one, says what it is about: a
// room type for no_room, no_nurse and stored_room, but what the patient has for no_research.
constexpr int no_room = 940, no_research = 941, no_lounge = 942, no_cleaner = 943, no_nurse = 945,
              stored_room = 946;
// A patient with the first needs a pharmacy, and so does one with the second, but that one asks
// for research as long as conditions.research is empty.
constexpr int hiccups = 200000, unknown_yet = 200010;

// Compares the whole event, so the right words about another room don't count. Nothing is passed
// as being on the way. Some tests below hide this function with a lambda of the same name and
// reach it as ::says.
bool says(const SmallHospital& place, const TalkEvent& message) {
    return std::ranges::count(obstaclesIn(place.hospital), message) > 0;
}

}  // namespace

TEST(Advisor, AsksForWhatPatientsWaitFor) {
    SmallHospital place;
    place.build(99, {35, 47});
    const hospital::Id first = place.patientAt(8, hiccups), second = place.patientAt(8, hiccups);
    place.pass(10);
    EXPECT_TRUE(says(place, {no_room, pharmacy}));

    // One call for the two of them.
    const auto calls = callsIn(place.hospital);
    // An assertion that ends the test, because calls[0] is read next and must exist.
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0].kind, PhoneCall::no_room);
    EXPECT_EQ(calls[0].room_type, pharmacy);
    // The vectors are compared in order: whoever came first is named first.
    EXPECT_EQ(calls[0].who, (std::vector{first, second}));

    // A pharmacy that is still being built silences both the obstacle and the call, although the
    // two patients wait as before.
    const OnTheWay being_built = {.rooms = {pharmacy}};
    EXPECT_TRUE(obstaclesIn(place.hospital, being_built).empty());
    EXPECT_TRUE(callsIn(place.hospital, being_built).empty());

    // A pharmacy in the warehouse changes the words instead of ending them: {940, pharmacy}
    // becomes {946, pharmacy}, and it is the only obstacle. The phone call stays.
    const std::vector in_the_warehouse = {TalkEvent{stored_room, pharmacy}};
    EXPECT_EQ(obstaclesIn(place.hospital, {.stored = {pharmacy}}), in_the_warehouse);
    EXPECT_EQ(callsIn(place.hospital, {.stored = {pharmacy}}).size(), 1u);

    // With the room standing, the wish moves on to the next thing that is missing, somebody to
    // work in it.
    const hospital::Id room = place.build(pharmacy, {28, 56});
    place.pass(20);
    EXPECT_FALSE(says(place, {no_room, pharmacy}));
    EXPECT_TRUE(callsIn(place.hospital).empty());

    EXPECT_TRUE(says(place, {no_nurse, pharmacy}));
    // Cleaners count towards the same limit as nurses. Once max_staff is reached the wish for a
    // nurse falls silent, though the pharmacy still has none.
    for (int member = 0; member < PatientFlowRow::of(1)->max_staff; ++member)
        place.hire(hospital::Kind::cleaner, {});
    EXPECT_FALSE(says(place, {no_nurse, pharmacy})) << "nobody else may be hired";
    // The higher level leaves room for more staff, and the same wish is back without any other
    // change.
    place.hospital.conditions.level = 200;
    EXPECT_TRUE(says(place, {no_nurse, pharmacy}));
    place.hire(hospital::Kind::nurse, room);
    EXPECT_FALSE(says(place, {no_nurse, pharmacy}));
}

TEST(Advisor, AsksForResearch) {
    SmallHospital place;
    place.hospital.conditions.research = {};
    // The room is there, so that only the research can be what is missing.
    place.build(pharmacy, {28, 56});
    place.patientAt(8, unknown_yet);
    place.pass(10);
    EXPECT_TRUE(says(place, {no_research, unknown_yet}));
    const auto calls = callsIn(place.hospital);
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0].kind, PhoneCall::no_research);

    // The event names what the patient has, while research on the way is listed by room type. The
    // advisor has to get from 200010 to the pharmacy to see that they belong together.
    const OnTheWay running = {.research = {pharmacy}};
    EXPECT_TRUE(obstaclesIn(place.hospital, running).empty());
    EXPECT_TRUE(callsIn(place.hospital, running).empty());
}

// Asks about one given wish instead of collecting them all. No patient is in the hospital until
// near the end, so a wish for a room, a nurse or research holds here without anybody waiting for
// it.
TEST(Advisor, AsksNoMoreForWhatIsSettled) {
    constexpr int closed = 950;
    SmallHospital place;
    place.hospital.conditions.research = {};
    const auto asks = [&place](const TalkEvent& wish, const OnTheWay& on_the_way = {}) {
        return isStillAskedFor(wish, place.hospital, on_the_way);
    };
    EXPECT_TRUE(asks({no_room, pharmacy}));
    EXPECT_FALSE(asks({no_room, pharmacy}, {.rooms = {pharmacy}}));
    // Nothing is in the warehouse, so there is nothing to remind the player of, even though the
    // pharmacy is missing.
    EXPECT_FALSE(asks({stored_room, pharmacy}));
    const hospital::Id room = place.build(pharmacy, {28, 56});
    EXPECT_FALSE(asks({no_room, pharmacy}));

    EXPECT_TRUE(asks({no_nurse, pharmacy}));
    place.hire(hospital::Kind::nurse, room);
    EXPECT_FALSE(asks({no_nurse, pharmacy}));

    EXPECT_TRUE(asks({no_research, unknown_yet}));
    EXPECT_FALSE(asks({no_research, unknown_yet}, {.research = {pharmacy}}));

    place.hospital.conditions.flow = -1;
    EXPECT_TRUE(asks({closed}));
    // A single patient in the house settles this wish, while the flow is still -1.
    place.patientAt(8, hiccups);
    EXPECT_FALSE(asks({closed}));
}

TEST(Advisor, MindsTheStaff) {
    SmallHospital place;
    place.hospital.conditions.level = 5;
    const hospital::Id doctor = place.hire(hospital::Kind::doctor, {});
    // A doctor as hired gives no cause for words or calls; what follows comes from the two values
    // set below.
    EXPECT_TRUE(obstaclesIn(place.hospital).empty());
    EXPECT_TRUE(callsIn(place.hospital).empty());

    // Both values are lowered at once: the obstacle heard is the missing lounge, and the one call
    // is for a raise.
    place.hospital.staff(doctor).hp = 10;
    place.hospital.staff(doctor).morale = 10;
    EXPECT_TRUE(says(place, {no_lounge}));
    ASSERT_EQ(callsIn(place.hospital).size(), 1u);
    EXPECT_EQ(callsIn(place.hospital)[0].kind, PhoneCall::raise);
    // Type 300 is the lounge. Its standing there is enough, for the doctor's values remain at 10.
    place.build(300, {28, 56});
    EXPECT_FALSE(says(place, {no_lounge}));

    // Ten tiles in a row, from x = 40 to 49. Hiring a cleaner ends the wish at once, before any of
    // the litter is gone.
    for (int x = 0; x < 10; ++x) placeLitter(place.hospital, 1, {40 + x, 40}, Land::home);
    EXPECT_TRUE(says(place, {no_cleaner}));
    place.hire(hospital::Kind::cleaner, {});
    EXPECT_FALSE(says(place, {no_cleaner}));
}

TEST(Advisor, SaysHowThingsAre) {
    constexpr int cold = 908, dirty = 911, unhappy_staff = 914;
    SmallHospital place;
    // conditionsIn takes a time, so each talk is looked for at the time in its own AdviceRow. A
    // fixed time could miss it and let an EXPECT_FALSE pass for the wrong reason.
    const auto says = [&place](int talk) {
        const int time = AdviceRow::get(talk)->time;
        return std::ranges::count(conditionsIn(place.hospital, time), TalkEvent{talk}) > 0;
    };
    // Every doctor hired here is unhappy, yet five of them are passed over; from the sixth on it
    // is said.
    for (int members = 1; members <= 30; ++members) {
        place.hospital.staff(place.hire(hospital::Kind::doctor, {})).morale = 10;
        EXPECT_EQ(says(unhappy_staff), members >= 6) << members;
    }
    place.hospital.patient(place.patientAt(8, hiccups)).needs.warmth = 10;
    EXPECT_FALSE(says(cold));  // There is nothing to buy against it yet.
    // The patient's warmth stays at 10 throughout. The level decides whether there is a remedy to
    // speak of, and the fifty heaters end the words before anybody has grown warmer.
    place.hospital.conditions.level = 2;
    EXPECT_TRUE(says(cold));
    place.hospital.conditions.heaters = 50;
    EXPECT_FALSE(says(cold));

    // The thirty doctors from above use up the places for staff, so thirty pieces of litter bring
    // neither the words nor a remedy. Level 200 brings both, with the litter unchanged.
    for (int x = 0; x < 30; ++x) placeLitter(place.hospital, 1, {30 + x, 40}, Land::home);
    EXPECT_FALSE(says(dirty)) << "nobody else may be hired";
    EXPECT_EQ(remedyFor(place.hospital, LeaveReason::litter), std::nullopt);
    place.hospital.conditions.level = 200;
    EXPECT_TRUE(says(dirty));
    EXPECT_EQ(remedyFor(place.hospital, LeaveReason::litter), TalkEvent{dirty});
}

// Takes the reasons for silence one after the other and undoes each before the next, so that each
// EXPECT_FALSE has one cause. An empty hospital is silent too: there has to be somebody on the
// staff with time to spare.
TEST(Advisor, OffersMorePatientsToWhoHasTimeForThem) {
    constexpr int quiet = 947;
    SmallHospital place;
    const auto says = [&place] {
        return std::ranges::count(conditionsIn(place.hospital, AdviceRow::get(quiet)->time),
                                  TalkEvent{quiet}) > 0;
    };
    EXPECT_FALSE(says());
    place.hire(hospital::Kind::nurse, {});
    EXPECT_TRUE(says());
    const hospital::Id desk = place.build(99, {35, 47});
    // A reference into the room itself, used only while no other room is built. Two empty places
    // are enough for a line, as no patient is looked up for them here.
    auto& line = place.hospital.rooms.find(desk)->patients_in_line;
    line.resize(2);
    EXPECT_FALSE(says()) << "they wait long enough";
    line.clear();
    EXPECT_TRUE(says());
    place.hospital.conditions.flow = 0.7;
    EXPECT_FALSE(says()) << "the player knows where";
    place.hospital.conditions.flow = 1;
    place.hospital.conditions.stage = 1;
    EXPECT_FALSE(says()) << "a challenge brings its own";
    // A wish may have been chosen before the challenge began, so it is checked once more on its
    // own.
    EXPECT_FALSE(isStillAskedFor({quiet}, place.hospital, {})) << "it has begun before this was said";
    place.hospital.conditions.stage = 0;
    place.hospital.conditions.quota = 0;
    EXPECT_FALSE(says()) << "all of today were there";
}

TEST(Advisor, SaysWhyNobodyComes) {
    constexpr int quiet = 947, closed = 950, desk = 99;
    SmallHospital place;
    place.hire(hospital::Kind::nurse, {});
    // A reference, so that each change is seen by the next question to the hospital.
    hospital::Conditions& now = place.hospital.conditions;
    const auto saysLater = [&](int talk) {
        return std::ranges::count(conditionsIn(place.hospital, AdviceRow::get(talk)->time), TalkEvent{talk}) >
               0;
    };
    EXPECT_FALSE(saysLater(closed));
    now.flow = -1;
    EXPECT_TRUE(saysLater(closed));
    now.flow = 1;
    EXPECT_FALSE(says(place, {no_room, desk}));
    // Nobody can come without a desk, so the desk is asked for, and more patients aren't offered
    // in the meantime.
    now.patients_may_come = false;
    EXPECT_TRUE(says(place, {no_room, desk}));
    EXPECT_FALSE(saysLater(quiet));
    EXPECT_TRUE(obstaclesIn(place.hospital, {.rooms = {desk}}).empty());
    EXPECT_EQ(obstaclesIn(place.hospital, {.stored = {desk}}), (std::vector{TalkEvent{stored_room, desk}}));
    // The desk is still missing, but a guided player hears of no obstacles at all.
    now.guided = true;
    EXPECT_TRUE(obstaclesIn(place.hospital).empty());
}

TEST(Advisor, AsksForNoSecondRoomWhereSomebodySleeps) {
    constexpr int long_line = 935;
    SmallHospital place;
    const auto says = [&place] { return ::says(place, {long_line, pharmacy}); };
    const hospital::Id room = place.build(pharmacy, {28, 56});
    place.hire(hospital::Kind::nurse, room);
    const hospital::Id first = place.patientAt(8, hiccups);
    // Six patients want the pharmacy. They are set free below, and only the first gets a place in
    // the line.
    for (int more = 0; more < 5; ++more) place.patientAt(8, hiccups);
    for (hospital::Person& person : place.hospital.people) {
        if (person.isPatient()) person.doing = hospital::Doing::free;
    }
    place.hospital.rooms.find(room)->patients_in_line = {first};
    EXPECT_TRUE(says());
    const OnTheWay in_the_warehouse = {.stored = {pharmacy}};
    EXPECT_TRUE(
        std::ranges::count(obstaclesIn(place.hospital, in_the_warehouse), TalkEvent{stored_room, pharmacy}))
        << "there is another one";
    // A room without a nurse silences the wish for another. Once it has one, the same six patients
    // are too many for two rooms as well.
    const hospital::Id second = place.build(pharmacy, {28, 44});
    EXPECT_FALSE(says()) << "it needs somebody to work in it, not a third one";
    place.hire(hospital::Kind::nurse, second);
    EXPECT_TRUE(says());
    // The first patient, who is the one in line, now sleeps without an end. The line is as long as
    // before, but another room is no longer asked for.
    place.hospital.people.find(first)->held = {hospital::Hold::asleep, hospital::never};
    EXPECT_FALSE(says());
}

// Each has a place in a line, and waits for a quarter of an hour.
TEST(Advisor, SeesTheLongestLines) {
    constexpr int long_line = 935;
    SmallHospital place;
    std::vector<hospital::Id> rooms;
    for (const Tile start : {Tile{28, 56}, Tile{28, 44}, Tile{28, 32}}) {
        rooms.push_back(place.build(pharmacy, start));
        place.hire(hospital::Kind::nurse, rooms.back());
    }
    const auto says = [&](std::size_t in_each) {
        // The places are filled with empty ids, since this hospital has no patients. With three
        // rooms, nine in line are passed over and twelve are not.
        for (const hospital::Id room : rooms)
            place.hospital.rooms.find(room)->patients_in_line.resize(in_each);
        return ::says(place, {long_line, pharmacy});
    };
    EXPECT_FALSE(says(3));
    EXPECT_TRUE(says(4));
}

TEST(Advisor, KnowsWhySomebodyLeft) {
    using hospital::Left;
    // It can be const, since words about somebody who left only read the hospital.
    const SmallHospital place;
    const auto left = [&place](hospital::Ending ending, LeaveReason why) {
        return wordsAbout(Left{.m = hiccups, .ending = ending, .why = why}, place.hospital);
    };
    // A death names what the patient had. For the untreated the reason chooses the words, 936 for
    // litter and 901 for a failed cure, with no second value. The cured and those sent away leave
    // without a word.
    EXPECT_EQ(left(hospital::dead, LeaveReason::no_time), (TalkEvent{909, hiccups}));
    EXPECT_EQ(left(hospital::untreated, LeaveReason::litter), TalkEvent{936});
    EXPECT_EQ(left(hospital::untreated, LeaveReason::failed_cure), TalkEvent{901});
    EXPECT_EQ(left(hospital::cured, LeaveReason::none), std::nullopt);
    EXPECT_EQ(left(hospital::sent_away, LeaveReason::sent_away), std::nullopt);
}

TEST(Advisor, AsksForToiletsOnlyWhereTheyCanBeBuilt) {
    constexpr int no_toilet = 925;
    SmallHospital place;
    const hospital::LitterWanted dropped{{{.t = 0}}};
    EXPECT_EQ(wordsAbout(dropped, place.hospital), std::nullopt) << "the shop doesn't have them yet";
    // Exactly the level that unlocks them, so the limit itself already counts as unlocked.
    place.hospital.conditions.level = RoomTypeRow::get(toilet_room)->unlock_lv;
    EXPECT_EQ(wordsAbout(dropped, place.hospital), TalkEvent{no_toilet});
    EXPECT_EQ(wordsAbout(dropped, place.hospital, {.rooms = {toilet_room}}), std::nullopt) << "in a minute";
    place.build(toilet_room, {28, 56});
    EXPECT_EQ(wordsAbout(dropped, place.hospital), std::nullopt) << "somebody has ill bowels";
}
