/*
 * Puts a hospital into trouble and checks what becomes of the people in it: strange diseases,
 * fires, litter, deaths, broken devices and patients who give up. The tests write states straight
 * into the hospital, such as a hold, a mood or a strength, and then let time run with pass, which
 * returns what happened meanwhile. From that list, only picks the happenings of one type. What a
 * direct call causes, as getOutPatient or finishCare do, is read from hospital.happenings instead,
 * and some tests clear that list first so that earlier patients don't count.
 */
#include <gtest/gtest.h>

#include "data/care_rules.h"
#include "data/rooms.h"
#include "hospital/departures.h"
#include "hospital/devices.h"
#include "hospital/diseases.h"
#include "hospital/flights.h"
#include "hospital/hazards.h"
#include "hospital/litter.h"
#include "hospital/outcome.h"
#include "hospital/ways.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

constexpr int cold = 200001;

TEST(Trouble, StrangePatientsDisturbAHospitalAfterAWhile) {
    // The lambdas capture nothing, so they fit into a plain function pointer. They can't tell
    // which case failed, which is why the expectation below prints the disease.
    const struct {
        int disease, seconds;
        bool (*happens)(const std::vector<Happening>&);
    } cases[] = {
        {sleeper, 60, [](const auto& all) { return only<Trouble>(all).size() == 1; }},
        {ghost, 60,
         [](const auto& all) { return only<Trouble>(all).size() == 1 && only<Gone>(all).size() == 1; }},
        {villain, 90, [](const auto& all) { return !only<HazardChanged>(all).empty(); }},
        {mermaid, 70,
         [](const auto& all) { return only<LitterWanted>(all).front().pieces.front().t == puddle; }},
        {feverish, 110, [](const auto& all) { return only<Left>(all).back().ending == dead; }},
    };
    for (const auto& [disease, seconds, happens] : cases) {
        SmallHospital small;
        small.hospital.patient(small.patientAt(1, disease)).fever = 50;
        // Somebody to haunt, who has better things to do.
        small.hospital.people.find(small.patientAt(1, cold))->held = {Hold::act};
        EXPECT_TRUE(happens(small.pass(seconds))) << disease;
    }
}

TEST(Trouble, AGhostIsGoneEvenWhenNobodyIsLeftToHaunt) {
    for (const bool host_stays : {true, false}) {
        SmallHospital small;
        const Id host = small.patientAt(1, cold), spirit = small.patientAt(1, ghost);
        // This reference is read only in the loop below, while the ghost still exists. Later
        // checks look it up by its id, since the person behind the reference is gone by then.
        const Person& person = *small.hospital.people.find(spirit);
        while (person.held.why != Hold::haunting) small.pass(1);
        // A ghost that haunts can't be sent away, so the call refuses and changes nothing that the
        // rest of the test needs.
        EXPECT_FALSE(getOutPatient(small.hospital, spirit, sent_away));
        EXPECT_FALSE(small.hospital.patient(host).possessed) << "it screams first";
        if (!host_stays) small.hospital.people.remove(host);
        const auto rows = only<RowChanged>(small.pass(2));
        EXPECT_FALSE(small.hospital.people.find(spirit));
        // Other rows may change in these two seconds, and the last change has to be the removal of
        // the ghost, not that of the host.
        EXPECT_EQ(rows.back().who, spirit);
        EXPECT_EQ(rows.back().what, RowChanged::What::removed);
        // Without a host the lookup gives null and the && stops there, so patient() isn't asked
        // for an id that is gone. With one, the host must be both present and possessed.
        EXPECT_EQ(host_stays, small.hospital.people.find(host) && small.hospital.patient(host).possessed);
    }
}

TEST(Trouble, TheAlarmClockWakesASleeper) {
    SmallHospital small;
    const Id patient = small.patientAt(1, sleeper);
    small.pass(60);
    EXPECT_EQ(small.hospital.people.find(patient)->held.why, Hold::asleep);
    EXPECT_TRUE(wake(small.hospital, patient));
    // The second call finds nobody asleep any more. The hold as a whole need only be over three
    // seconds later.
    EXPECT_FALSE(wake(small.hospital, patient));
    small.pass(3);
    EXPECT_FALSE(small.hospital.people.find(patient)->isHeld());
}

// Somebody walks five tiles over whatever lies on the third.
struct Walk : SmallHospital {
    Id patient = patientAt(1, cold);
    // Members are set up in the order of their declaration: the patient has to exist before its
    // tile can be read, and start has to be known before third.
    Tile start = hospital.people.find(patient)->walker.tile, third = start + Tile{0, -3};

    // The way leaves out the tile the patient stands on and holds the offsets -1 to -5, so that
    // third is its middle. Whatever shall lie there must be placed before the call, because the
    // two seconds pass inside it.
    const Person& walk() {
        Person& person = *hospital.people.find(patient);
        TilePath way;
        for (int tile = 1; tile <= 5; ++tile) way.push_back(start + Tile{0, -tile});
        setOut(hospital, person, way);
        pass(2);
        return person;
    }
};

TEST(Trouble, AFireKillsAndAPuddleIsSlippery) {
    Walk burning;
    const Id fire = placeHazard(burning.hospital, Hazard::Kind::fire, burning.third);
    EXPECT_EQ(burning.walk().doing, Doing::dying);
    // The fire outlives its victim and has to be cleared by its id. A second call with the same id
    // finds nothing and says so.
    EXPECT_TRUE(clearHazard(burning.hospital, fire));
    EXPECT_FALSE(clearHazard(burning.hospital, fire));

    Walk slipping;
    placeLitter(slipping.hospital, puddle, slipping.third, Land::home);
    const Person& person = slipping.walk();
    EXPECT_EQ(person.held.why, Hold::slipped);
    // The fall ends the walk where the puddle lies, two tiles short of the end of the way.
    EXPECT_EQ(person.walker.tile, slipping.third);
    slipping.pass(10);
    EXPECT_FALSE(person.isHeld());
}

TEST(Trouble, ACloudIsSmeltOnce) {
    Walk smelling;
    // A copy, since the walk changes the mood itself. Exactly 20 may be missing afterwards: a
    // cloud that counted again with each step of time would take more.
    const int mood = smelling.hospital.patient(smelling.patient).needs.mood;
    placeHazard(smelling.hospital, Hazard::Kind::cloud, smelling.third);
    smelling.walk();
    EXPECT_EQ(smelling.hospital.patient(smelling.patient).needs.mood, mood - 20);
}

TEST(Trouble, ClumsyPatientsBreakWhatWorks) {
    SmallHospital small;
    const auto things = DeviceRow::all();
    // The first device with a time above zero will do, so the test needs no fixed id. It relies on
    // the table holding at least one.
    const int wears_out = std::ranges::find_if(things, [](const DeviceRow& one) { return one.time > 0; })->id;
    const Tile gate = small.hospital.gate;
    const Id near = placeDevice(small.hospital, wears_out, {gate + Tile{1, 0}, {1, 1}}),
             far = placeDevice(small.hospital, wears_out, {gate + Tile{3, 0}, {1, 1}});
    // The device nearer to the gate is broken beforehand. If the patient could choose it again,
    // the far one would stay whole and the last check would fail.
    small.hospital.devices.find(near)->broken = true;
    small.hospital.people.find(small.patientAt(1, clumsy))->doing = Doing::in_line;
    const auto broken = only<DeviceBroken>(small.pass(65));
    // An assertion rather than an expectation, because front() below must not be called on an
    // empty list.
    ASSERT_EQ(broken.size(), 1u);
    EXPECT_EQ(broken.front().device, far);
}

// The pharmacy's nurse fails one patient, whatever she does.
TEST(Trouble, FailedMummiesAndCoughsShutTheRoom) {
    for (const auto& [disease, why] :
         {std::pair{mummy, Room::Shut::coffin}, std::pair{pneumonia, Room::Shut::infected}}) {
        SmallHospital small;
        const Id room = small.build(200, {36, 30}), nurse = small.hire(Kind::nurse, room);
        small.hospital.conditions.level = 200;
        const Id patient = small.patientAt(8, disease);
        Person& person = *small.hospital.people.find(patient);
        // The patient is put into care by hand, so both sides have to agree before finishCare: the
        // person names the room, its spot and what it does, and the room lists the person.
        person.room = room;
        person.spot = Spot::inside;
        person.doing = Doing::in_care;
        putDown(person, room, small.hospital.rooms.find(room)->inside);
        small.hospital.rooms.find(room)->patientIds = {patient};
        finishCare(small.hospital, person);
        EXPECT_EQ(only<Left>(small.hospital.happenings).front().ending, untreated);
        EXPECT_EQ(small.hospital.rooms.find(room)->shut, why);
        // Two truths are compared, so this checks both ways: the nurse is held by the coffin with
        // the mummy, and isn't with pneumonia.
        EXPECT_EQ(small.hospital.people.find(nurse)->held.why == Hold::coffin, disease == mummy);
    }
}

hospital::RoomPlan machineAt(Tile start) {
    return {.type = rescuer_room, .footprint = {start, {4, 4}}, .land = Land::home};
}

TEST(Trouble, AFreeMachineTakesWhoeverDies) {
    SmallHospital small;
    const Id machine = small.build(machineAt({20, 40}));
    // Lets one patient die and tells whether the machine saved it. The flag is read before time
    // passes, from the last departure in the list.
    const auto die = [&](Event event) {
        const Id patient = small.patientAt(1, cold);
        small.hospital.patient(patient).event = event;
        EXPECT_TRUE(getOutPatient(small.hospital, patient, dead));
        const bool saved = only<Left>(small.hospital.happenings).back().saved;
        small.pass(2);
        // Both sides are truths that have to differ: a saved patient is gone after two seconds,
        // while one that wasn't saved can still be found.
        EXPECT_NE(small.hospital.people.find(patient) == nullptr, !saved) << "a body lies there for longer";
        return saved;
    };
    // The order matters. The machine is still free here, so only the event can be the reason for
    // the refusal; the next death occupies it, and the one after that finds it busy.
    EXPECT_FALSE(die(Event::tournament)) << "that contest counts its dead";
    EXPECT_TRUE(die(Event::normal));
    EXPECT_FALSE(die(Event::normal)) << "it is at work";
    const auto opened = only<RoomShut>(small.pass(60));
    ASSERT_EQ(opened.size(), 1u);
    // A RoomShut with zero seconds reports that the room is open again.
    EXPECT_EQ(opened.front().seconds, 0);
    EXPECT_TRUE(small.hospital.rooms.find(machine)->isAvailable());
    EXPECT_TRUE(die(Event::normal));
}

TEST(Trouble, NothingElseHappensToWhomDeathHasChosen) {
    SmallHospital small;
    const Id patient = small.patientAt(1, cold);
    small.hospital.people.find(patient)->held = {Hold::death};
    // Each ending is refused, even dead, so a patient who is held by death can't leave a second
    // time by another way.
    for (const Ending ending : {sent_away, untreated, dead, silently})
        EXPECT_FALSE(getOutPatient(small.hospital, patient, ending));
}

// A cleaner with the one face that can do it, and what is far from it.
struct Flying : SmallHospital {
    Id cleaner = hireFace(5004, {});
    Tile start = hospital.people.find(cleaner)->walker.tile;
    // These references stay in use while the tests add more people, so they count on the hospital
    // not moving those it already has.
    Person& person = *hospital.people.find(cleaner);
    Staff& staff = hospital.staff(cleaner);
};

TEST(Trouble, TheFlyingCleanerSeesToTheNearestFirst) {
    Flying flying;
    hospital::Hospital& life = flying.hospital;
    EXPECT_FALSE(findSpecialTarget(life, flying.start));
    const Id fire = placeHazard(life, Hazard::Kind::fire, flying.start - Tile{0, 8});
    // This piece lies at the cleaner's feet and still isn't chosen below: the vomit five tiles
    // away is. So litter of this kind is no target for the flight.
    placeLitter(life, 1, flying.start, Land::home);
    const Id litter = placeLitter(life, vomit, flying.start - Tile{0, 5}, Land::home);
    EXPECT_EQ(findSpecialTarget(life, flying.start)->target, litter);
    // A piece that was reported just now counts as taken, which leaves the fire, eight tiles away,
    // as the next target.
    life.litter.find(litter)->reported = life.now;
    EXPECT_EQ(findSpecialTarget(life, flying.start)->target, fire) << "somebody has the other one already";

    const Id patient = flying.patientAt(1, cold);
    // The hold has no end of its own, so the patient can be free again only because the cleaner
    // came.
    life.people.find(patient)->held = {Hold::slipped, never};
    const auto happened = flying.pass(8);
    EXPECT_TRUE(life.hazards.empty());
    EXPECT_FALSE(life.people.find(patient)->isHeld());
    EXPECT_EQ(only<SkillUsed>(happened).size(), 2u);
    // Two uses of the skill, for the fire and for the patient, cost 15 each and leave 70 of 100.
    EXPECT_EQ(flying.staff.hp, 100 - 2 * 15);
    EXPECT_FALSE(flying.person.isHeld()) << "it has landed";
}

TEST(Trouble, AFlightEndsWithTheStrengthForIt) {
    Flying flying;
    // 35 is enough for the first cloud, which costs 10 with this gear and leaves 25. The second
    // one stays, though 25 is more than another 10: the strength needed to go on is higher than
    // the price.
    flying.staff.hp = 35;
    flying.staff.gear_level = top_gear_level;
    for (const int away : {4, 8})
        placeHazard(flying.hospital, Hazard::Kind::cloud, flying.start - Tile{0, away});
    flying.pass(6);
    EXPECT_EQ(flying.hospital.hazards.size(), 1u);
    EXPECT_EQ(flying.staff.hp, 25);
}

TEST(Trouble, WhoLeavesADesertedRoomBlamesNoPlants) {
    SmallHospital small;
    const Id nurse = small.hire(Kind::nurse, small.build(200, {31, 50}));
    // Sends in one unhappy patient and tells why it left, or none if it didn't. The complaint
    // about plants is at 100 each time, so another answer shows that a different reason outranks
    // it.
    const auto whyLeft = [&] {
        small.hospital.happenings.clear();
        Patient& patient = small.hospital.patient(small.patientAt(8, cold));
        patient.complaints.plants = 100;
        patient.needs.mood = 0;
        const auto left = only<Left>(small.pass(20));
        return left.empty() ? LeaveReason::none : left.front().why;
    };
    EXPECT_EQ(whyLeft(), LeaveReason::plants);
    // The nurse is still employed, but without strength she counts as no staff.
    small.hospital.staff(nurse).hp = 0;
    EXPECT_EQ(whyLeft(), LeaveReason::no_staff);
    small.hire(Kind::nurse, small.build(99, {20, 30}));
    EXPECT_EQ(whyLeft(), LeaveReason::no_staff) << "the other one is needed at the desk";
}

TEST(Trouble, WhoNeedsARoomThatIsntThereLeavesInTheEnd) {
    SmallHospital small;
    small.patientAt(8, cold);
    const auto left = only<Left>(small.pass(200));
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(left.front().ending, untreated) << "nobody has sent them away";
    EXPECT_EQ(left.front().why, LeaveReason::no_room);

    // The same missing room, but now the patient is sent away, and that reason takes the place of
    // no_room.
    getOutPatient(small.hospital, small.patientAt(8, cold), sent_away);
    EXPECT_EQ(only<Left>(small.hospital.happenings).back().why, LeaveReason::sent_away);

    // Also when the mood is gone first: it would be no better among flowers.
    small.hospital.happenings.clear();
    small.hospital.patient(small.patientAt(8, cold)).needs.mood = 0;
    // Without any mood 20 seconds are enough, where the patient above was given 200.
    const auto upset = only<Left>(small.pass(20));
    ASSERT_EQ(upset.size(), 1u);
    EXPECT_EQ(upset.front().ending, untreated);
    EXPECT_EQ(upset.front().why, LeaveReason::no_room);

    // One that opens soon is worth waiting for.
    small.hospital.happenings.clear();
    // The room a patient waits for depends on its disease and on the second number given to
    // patientAt, so the same pair is asked here.
    small.hospital.conditions.opening = {getTargetRoom(cold, 8)};
    small.patientAt(8, cold);
    EXPECT_TRUE(only<Left>(small.pass(200)).empty());
    small.hospital.conditions.opening.clear();
    // The patience ran out long ago and only the announced room kept the patient, so one second is
    // enough once the list is empty.
    EXPECT_EQ(only<Left>(small.pass(1)).size(), 1u);
}

}  // namespace

TEST(Trouble, ACleanerComesFirstForWhatThePlayerPointsAt) {
    SmallHospital place;
    hospital::Hospital& life = place.hospital;
    const Id cleaner = place.hire(Kind::cleaner, {});
    const Tile start = life.people.find(cleaner)->walker.tile;
    const Id near = placeLitter(life, 1, start - Tile{0, 8}, Land::home);
    const Id far = placeLitter(life, 1, start - Tile{0, 14}, Land::home);
    // Time for the cleaner to choose the nearer piece by itself; the call below has to take it
    // away from there.
    place.pass(3);
    ASSERT_EQ(cleanerOf(life, *life.litter.find(near))->id, cleaner);
    ASSERT_TRUE(callCleaner(life, far));
    EXPECT_FALSE(cleanerOf(life, *life.litter.find(near)));
    const auto swept = only<Cleaned>(place.pass(60));
    ASSERT_FALSE(swept.empty());
    // The far piece is swept first although the other is six tiles nearer, so the cleaner didn't
    // return to its own choice.
    EXPECT_EQ(swept.front().litter, far);
    life.staff(cleaner).hp = 0;
    EXPECT_FALSE(callCleaner(life, placeLitter(life, 1, start, Land::home))) << "nobody has the strength";
}
