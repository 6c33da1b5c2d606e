/*
 * Drives the rooms of a small hospital through care, changes of staff, moves, closing and
 * reopening, and checks who ends up where. The tests build rooms, hire staff and add patients, let
 * simulated time run, and then look at the hospital's records or at the happenings of that time.
 * Where a loop counts seconds, the count is its limit, so a state that doesn't come fails a check
 * afterwards instead of hanging the run.
 */
#include <gtest/gtest.h>

#include "hospital/care.h"
#include "hospital/hand.h"
#include "hospital/intensive_care.h"
#include "hospital/places.h"
#include "hospital/planner.h"
#include "hospital/rooms.h"
#include "hospital/sources.h"
#include "hospital/ways.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

TEST(Rooms, IntensiveCareTakesWhoeverHasLittleTimeLeft) {
    SmallHospital small;
    const Id patient = small.patientAt(8, 206000);
    small.pass(5);
    EXPECT_FALSE(findIcuPath(small.hospital, patient));  // nobody is there for it
    small.hire(Kind::nurse, small.build(305, {28, 29}));
    Patient& record = small.hospital.patient(patient);
    // The old deadline is kept in death to compare with later. The loop below waits 60 seconds at
    // most, less than the 80 that are left, so the patient has to reach the room while there is
    // still time.
    const Step death = record.dies_at = small.hospital.now + seconds(80);
    for (int second = 0; second < 60 && !isInIcu(small.hospital, *small.hospital.people.find(patient));
         ++second)
        small.pass(1);
    small.pass(30);
    EXPECT_GT(record.dies_at, death);
    // patientAt starts each need at 60, so more than that shows that the stay has raised it.
    EXPECT_GT(record.needs.mood, 60);
    // There is no time for anything else.
    record.toilet_at = small.hospital.now;
    // The toilet is due at once, but with 80 seconds to live the need isn't raised. Only dies_at
    // changes before the second check, so it is the deadline that held it back.
    record.dies_at = small.hospital.now + seconds(80);
    small.pass(1);
    EXPECT_FALSE(record.needs_toilet);
    record.dies_at = never;
    small.pass(1);
    EXPECT_TRUE(record.needs_toilet);
    icuStop(small.hospital, patient);
    small.pass(10);
    EXPECT_EQ(small.hospital.people.find(patient)->spot, Spot::none);
}

// Even a short stay does some good, and so does a long one that the player pays to end.
TEST(Rooms, IntensiveCareEndsWhenNothingIsLackingAnyMore) {
    SmallHospital small;
    small.hire(Kind::nurse, small.build(305, {28, 29}));
    // At 95 little is lacking and the care ends by itself; at 30 endCare cuts it short. Both have
    // to leave full needs and at least 20 seconds more to live than before.
    for (const int need : {95, 30}) {
        const Id patient = small.patientAt(8, 206000);
        Patient& record = small.hospital.patient(patient);
        record.needs = {need, need, need};
        const Step death = record.dies_at = small.hospital.now + seconds(85);
        ASSERT_TRUE(findIcuPath(small.hospital, patient));
        const Person& person = *small.hospital.people.find(patient);
        while (person.doing != Doing::in_care && small.hospital.now < death) small.pass(1);
        if (need == 30) endCare(small.hospital, patient);
        while (person.doing == Doing::in_care) small.hospital.step();
        // The loop above goes by single steps, not whole seconds, so the needs are read right when
        // care has ended.
        EXPECT_EQ(record.needs, (Needs{100, 100, 100}));
        EXPECT_GE(record.dies_at, death + seconds(20));
    }
}

TEST(Rooms, TakeBackWhoWasThereBeforeAReload) {
    SmallHospital small;
    const Id room = small.build(100, {28, 29});
    small.hire(Kind::doctor, room);
    // Each call brings a new patient, and those from earlier calls stay. The order of the checks
    // matters therefore: the first takes the free place inside, the second finds it taken and
    // joins the line, and the third names no room and gets no spot.
    const auto comesBackTo = [&](Id where) {
        const Id patient = small.patientAt(1, 200000);
        comeBack(small.hospital, patient, where);
        return small.hospital.people.find(patient)->spot;
    };
    EXPECT_EQ(comesBackTo(room), Spot::inside);
    EXPECT_EQ(comesBackTo(room), Spot::line) << "somebody else is in there";
    EXPECT_EQ(comesBackTo({}), Spot::none);
}

TEST(Rooms, AreTakenOverOnceThoseInsideAreTreated) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    const Id room = small.build(100, {28, 29});
    small.hire(Kind::doctor, room);
    const Id next = small.hire(Kind::doctor, {});
    for (int patient = 0; patient < 4; ++patient) small.patientAt(1, 200000);
    const auto inside = [&] { return hospital.rooms.find(room)->patientIds; };
    for (int second = 0; second < 120 && inside().empty(); ++second) small.pass(1);
    ASSERT_FALSE(inside().empty());
    // The drag has to be under way before arrangeMember can drop the doctor. The tile lies two in
    // from the room's corner on both axes, {30, 31} for a start at {28, 29}.
    ASSERT_TRUE(startDrag(hospital, next));
    const Tile there = hospital.rooms.find(room)->footprint.start + Tile{2, 2};
    // Refused for now, as a patient is inside, but the wish isn't lost: the loop below waits until
    // next is the only member of the room.
    EXPECT_EQ(arrangeMember(hospital, next, there).what, Destination::What::refused);
    const auto works = [&] { return hospital.rooms.find(room)->memberIds == std::vector{next}; };
    std::size_t treated = 0;
    // Steps are counted second by second until the change. One of the four patients was inside at
    // the drop, so a count of 1 means that the other three were left for the new doctor.
    for (int second = 0; second < 120 && !works(); ++second) treated += only<StepDone>(small.pass(1)).size();
    EXPECT_TRUE(works());
    EXPECT_EQ(treated, 1u) << "whoever is inside, and nobody after them";
}

// Somebody has just been hired, and the player reads on.
TEST(Rooms, AreTakenOverByWhoBelongsThereAndIsForgotten) {
    for (const bool links : {false, true}) {
        SmallHospital small;
        Hospital& hospital = small.hospital;
        const Id room = small.build(100, {28, 29});
        small.hire(Kind::doctor, room);
        const Id next = small.hire(Kind::doctor, {});
        ASSERT_TRUE(startDrag(hospital, next));
        hospital.conditions.links = links;
        // The link is set on both sides, room and staff. The drag begun above is never dropped
        // anywhere, and yet next has to replace the first doctor within 30 seconds, whether
        // conditions.links is on or not.
        hospital.rooms.find(room)->linked = next;
        hospital.staff(next).linked = room;
        small.pass(30);
        EXPECT_EQ(hospital.rooms.find(room)->memberIds, std::vector{next}) << links;
    }
}

// They make way for a new one, and nobody gives up a place or a turn for that.
TEST(Rooms, MoveWithEverybodyInThemAndBeforeThem) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    const Id id = small.build(100, {28, 29});
    small.hire(Kind::doctor, id);
    for (int patient = 0; patient < 5; ++patient) small.patientAt(1, 200000);
    Room& room = *hospital.rooms.find(id);
    // Of five patients one is in care and four are in line, so the move meets both groups at once.
    const auto isTreated = [&] {
        return room.patients_in_line.size() == 4 &&
               hospital.people.find(room.patientIds.front())->doing == Doing::in_care;
    };
    for (int second = 0; second < 120 && !isTreated(); ++second) small.pass(1);
    ASSERT_TRUE(isTreated());
    const auto inside = room.patientIds, line = room.patients_in_line;
    // A copy, because the plan is changed below. The old ground is freed before the new is taken:
    // where the two areas overlap, the other order would free tiles that the room stands on now.
    RoomPlan plan = small.planOf(id);
    small.cover(plan.footprint, TileType::floor);
    plan.footprint.start = {31, 33};
    small.cover(plan.footprint, TileType::room);
    moveRoom(hospital, id, plan);
    // Nobody is finished in the two seconds after the move, so the same people must still be
    // inside and in line, in the same order. Later all five get their treatment.
    EXPECT_TRUE(only<StepDone>(small.pass(2)).empty());
    EXPECT_EQ(room.patientIds, inside);
    EXPECT_EQ(room.patients_in_line, line);
    EXPECT_EQ(only<StepDone>(small.pass(240)).size(), 5u);
}

// It waits before the door, but for those who wait elsewhere.
TEST(Rooms, HaveTheirStaffBackWhenTheBuildersHaveGone) {
    for (const bool is_needed_elsewhere : {false, true}) {
        SmallHospital small;
        Hospital& hospital = small.hospital;
        const Id room = small.build(200, {36, 30}), other = small.build(200, {20, 30});
        const Id nurse = small.hire(Kind::nurse, room);
        hospital.rooms.find(room)->linked = nurse;
        hospital.staff(nurse).linked = room;
        small.pass(10);
        removeRoom(hospital, room);
        // A patient at step 8 needs a pharmacy. The nurse's own is closed, so she is drawn to the
        // other one and cures there; without this patient she belongs to no room and keeps near
        // the closed door.
        if (is_needed_elsewhere) small.patientAt(8, 200000);
        const auto cured = only<StepDone>(small.pass(120));
        const Person& person = *hospital.people.find(nurse);
        EXPECT_EQ(cured.size(), is_needed_elsewhere ? 1u : 0u);
        EXPECT_EQ(person.room, is_needed_elsewhere ? other : Id());
        const double to_door = distanceBetween(person.walker.tile, hospital.rooms.find(room)->enter);
        EXPECT_TRUE(is_needed_elsewhere || to_door <= 40) << to_door;
        // Her link brings her back within a minute in both cases, even out of the other pharmacy
        // where she has a post.
        small.reopen(room);
        small.pass(60);
        EXPECT_EQ(hospital.people.find(nurse)->room, room);
    }
}

// Meanwhile she has taken the desk, which is never left empty: whoever works in her room takes it over.
TEST(Rooms, ChangeStaffWithTheDeskWhenTheBuildersHaveGone) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    const Id pharmacy = small.build(200, {36, 30}), desk = small.build(99, {31, 50});
    const Id nurse = small.hire(Kind::nurse, pharmacy);
    hospital.rooms.find(pharmacy)->linked = nurse;
    hospital.staff(nurse).linked = pharmacy;
    removeRoom(hospital, pharmacy);
    small.pass(10);
    ASSERT_TRUE(placeInRoom(hospital, nurse, desk));
    // Hired without a room, she is free to relieve the desk. The nurse can then follow her link
    // back to the pharmacy, so the two end up in different rooms.
    const Id other = small.hire(Kind::nurse, {});
    small.reopen(pharmacy);
    small.pass(120);
    EXPECT_EQ(hospital.people.find(nurse)->room, pharmacy);
    EXPECT_EQ(hospital.people.find(other)->room, desk);
}

TEST(Rooms, AreBusyWithThoseWhoCameEarlier) {
    SmallHospital small;
    Hospital& hospital = small.hospital;
    for (const auto& [type, tile] : {std::pair{99, Tile{17, 55}}, std::pair{100, Tile{28, 55}}})
        small.hire(type == 99 ? Kind::nurse : Kind::doctor, small.build(type, tile));
    hospital.conditions.level = 10;
    letInEarlier(hospital);
    EXPECT_EQ(hospital.patientCount(), 0) << "with diseases that nobody has seen yet";

    // Earlier patients come only with diseases that have been met. The same call let in nobody
    // while the list was empty.
    for (const auto& disease : DiseaseRow::all()) hospital.diseases_met.push_back(disease.id);
    letInEarlier(hospital);
    int busy = 0;
    // Each room with somebody inside adds 1, however many they are, so 2 means that both the desk
    // and the diagnosis are in use. The local variable doesn't hide the namespace here, as a name
    // before :: is looked up among namespaces and types only.
    for (const hospital::Room& room : hospital.rooms) busy += !room.patientIds.empty();
    EXPECT_EQ(busy, 2);
    EXPECT_GT(hospital.patientCount(), 5);
    EXPECT_LT(hospital.patientCount(), 30);
    const auto cured = only<StepDone>(small.pass(600));
    EXPECT_FALSE(cured.empty());
}

// Where many still have to go, few come for: the places in the house are for patients of the other rooms.
TEST(Rooms, AreFoundByThoseWhomTheyHaveTimeFor) {
    // Puts 20 patients at step 8 with the given disease into each of five games, and counts those
    // arrivals whose treatment would take place in room 201.
    const auto comeForInjections = [](int treated_now) {
        return std::ranges::count_if(arrivalsBeside({20, 8, treated_now}, 10, 5), [](const Arrived& one) {
            return getTargetRoom(one.m, treatment_step) == 201;
        });
    };
    // If 4 come while the injections are in demand, at least 13 have to come while the pharmacy
    // is. The comparison is strict, so zero against zero fails.
    EXPECT_GT(comeForInjections(200000), 3 * comeForInjections(201000));
}

// By a portal that somebody has opened for a patient, and by a skill of their own.
TEST(Rooms, SomeAreThereWithoutAStep) {
    SmallHospital small;
    const Id room = small.build(100, {28, 29});
    const Id jumper = small.hireFace(3011, {});
    const auto whereIs = [&](Id id) { return small.hospital.people.find(id); };
    ASSERT_GT(whereIs(jumper)->walker.tile.y, 40) << "far from the room";
    // The call itself puts the jumper into the portal, before any step has run; a second later the
    // member is in the room.
    findCloseMemberForSupport(small.hospital, *small.hospital.rooms.find(room));
    EXPECT_EQ(whereIs(jumper)->held.why, Hold::portal);
    small.pass(1);
    EXPECT_EQ(whereIs(jumper)->room, room);

    const Id patient = small.patientAt(1, 200000);
    small.hospital.patient(patient).portal = Patient::Portal::pink;
    ASSERT_TRUE(findBestPath(small.hospital, *whereIs(patient)));
    small.pass(1);
    EXPECT_EQ(whereIs(patient)->room, room);
    // The portal serves once: after the passage the patient has none left.
    EXPECT_EQ(small.hospital.patient(patient).portal, Patient::Portal::none);
}

TEST(Rooms, StaffChangesOnItsWayIntoMartialArtsAndOut) {
    SmallHospital small;
    const Id room = small.build(205, {28, 29}), member = small.hire(Kind::doctor, room);
    std::vector<Doing> done;
    bool clothes_hang_there = false;
    // Looks at the member once a second and notes a state only when it differs from the last one
    // noted, so the list holds changes and not durations. Of several cabin happenings in one
    // second the last counts.
    const auto watch = [&](int seconds) {
        for (int second = 0; second < seconds; ++second) {
            for (const CabinUsed& cabin : only<CabinUsed>(small.pass(1))) clothes_hang_there = cabin.used;
            const Doing now = small.hospital.people.find(member)->doing;
            if (done.empty() || done.back() != now) done.push_back(now);
        }
    };
    watch(12);
    EXPECT_TRUE(small.hospital.staff(member).in_costume);
    EXPECT_TRUE(clothes_hang_there);
    // The room goes while the costume is still on. The member has to change back before it is
    // free, and until then it can't be sent to rest.
    removeRoom(small.hospital, room);
    EXPECT_EQ(sendToRest(small.hospital, member), Rest::not_now) << "its own clothes come first";
    watch(12);
    EXPECT_FALSE(small.hospital.staff(member).in_costume);
    EXPECT_FALSE(clothes_hang_there);
    // The list runs on over both watches, so changing appears twice: once on the way in and once
    // on the way out.
    EXPECT_EQ(done, (std::vector{Doing::to_place, Doing::changing, Doing::at_post, Doing::changing,
                                 Doing::to_exit, Doing::free}));
}

// Whoever takes one up doesn't wait for those who are in it; not even for clothes to be changed.
TEST(Rooms, AreEmptyInTheMomentInWhichTheyAreLifted) {
    for (const int type : {100, 205}) {
        SmallHospital small;
        Hospital& hospital = small.hospital;
        const Id id = small.build(type, {28, 29}), doctor = small.hire(Kind::doctor, id);
        if (type == 100) small.patientAt(1, 200000);
        // In use means a patient in care for the diagnosis, and a doctor in costume for martial
        // arts, where no patient is needed.
        const auto isInUse = [&] {
            const Room& room = *hospital.rooms.find(id);
            return type == 100 ? !room.patientIds.empty() &&
                                     hospital.people.find(room.patientIds.front())->doing == Doing::in_care
                               : hospital.staff(doctor).in_costume;
        };
        for (int second = 0; second < 120 && !isInUse(); ++second) small.pass(1);
        ASSERT_TRUE(isInUse());
        // Cleared so that the single RoomEmpty can only come from emptyRoom. No step runs before
        // the checks: people are out and clothes are changed when the call returns.
        hospital.happenings.clear();
        emptyRoom(hospital, id);
        EXPECT_EQ(only<RoomEmpty>(hospital.happenings).size(), 1u);
        EXPECT_FALSE(hospital.staff(doctor).in_costume);
        for (const Person& person : hospital.people) EXPECT_NE(person.walker.floor, id);
        small.reopen(id);
        small.pass(60);
        EXPECT_EQ(hospital.people.find(doctor)->room, id) << "and at work again afterwards";
    }
}

TEST(Rooms, OpenTheirDoorBeforeAnybodyIsThrough) {
    SmallHospital small;
    const Id id = small.build(100, {28, 29});
    small.hire(Kind::doctor, id);
    small.pass(5);
    const Room& room = *small.hospital.rooms.find(id);
    const Id patient = small.patientAt(1, 200000);
    // Runs for two minutes at most, step by step, since the crossing shows only in the step where
    // the walker goes from one tile to the other. An opening counts if it came before that step or
    // in it.
    const auto isOpenFor = [&](Tile from, Tile to) {
        bool opens = false;
        for (int left = 120 * 60; left > 0; --left) {
            small.hospital.happenings.clear();
            small.hospital.step();
            const Walker& walker = small.hospital.people.find(patient)->walker;
            opens = opens || !only<DoorOpened>(small.hospital.happenings).empty();
            if (walker.floor == id && walker.from == from && walker.tile == to) return opens;
        }
        return false;
    };
    EXPECT_TRUE(isOpenFor(room.outside, room.inside));
    // Goes on from where the first call ended, with the patient inside. The flag starts anew, so
    // the way out needs an opening of its own.
    EXPECT_TRUE(isOpenFor(room.inside, room.outside));
}

// Where nobody treats anybody, too.
TEST(Rooms, ShowWhatIsUsedInThem) {
    SmallHospital small;
    const Id lounge = small.build(300, {28, 29}), toilet = small.build(302, {28, 42});
    // Below the maximum of 100, so there is something to recover in the lounge.
    small.hospital.staff(small.hire(Kind::nurse, lounge)).hp = 90;
    small.hospital.patient(small.patientAt(8, 206000)).toilet_at = 0;
    std::map<Id, std::vector<bool>> used;
    // Sorted by room, in the order of time. Each device has to go on once and off once, without
    // flickering.
    for (const DeviceRuns& device : only<DeviceRuns>(small.pass(240))) used[device.room].push_back(device.on);
    EXPECT_EQ(used[lounge], (std::vector{true, false}));
    EXPECT_EQ(used[toilet], (std::vector{true, false}));
}

// Who is next stays; who waits last needn't watch an idle doctor.
TEST(Rooms, ThatHaveTimeTakeOverFromALongLine) {
    SmallHospital small;
    const auto open = [&](Tile tile) {
        const Id room = small.build(100, tile);
        small.hire(Kind::doctor, room);
        return room;
    };
    const Id busy = open({28, 29});
    for (int patient = 0; patient < 6; ++patient) small.patientAt(1, 200000);
    // A reference to the room's own line, so it shows who leaves later. Of six patients one goes
    // inside and five wait.
    const std::vector<Id>& line = small.hospital.rooms.find(busy)->patients_in_line;
    for (int second = 0; second < 60 && line.size() < 5; ++second) small.pass(1);
    ASSERT_EQ(line.size(), 5u);
    // The ids are copied before the line changes. The last two of five, at 3 and 4, go over to the
    // new room, and three stay.
    const Id next = line.front(), last_but_one = line[3], last = line[4];
    const Id idle = open({28, 44});
    small.pass(5);
    for (const Id id : {last, last_but_one}) EXPECT_EQ(small.hospital.people.find(id)->target, idle);
    EXPECT_EQ(line.size(), 3u);
    std::map<Id, Id> treated_in;
    // emplace keeps the first entry for a patient, so a later step in another room doesn't replace
    // the one that matters here.
    for (const StepDone& step : only<StepDone>(small.pass(180))) treated_in.emplace(step.who, step.room);
    EXPECT_EQ(treated_in[next], busy);
    EXPECT_EQ(treated_in[last], idle);
}

// Not the nearer one, to stand before its door.
TEST(Rooms, WhereNobodyIsTreatedGetTheNextPatient) {
    SmallHospital small;
    std::vector<Id> rooms;
    for (const Tile tile : {Tile{28, 29}, Tile{28, 44}}) {
        rooms.push_back(small.build(100, tile));
        small.hire(Kind::doctor, rooms.back());
    }
    const auto isBusy = [&](Id room) { return !small.hospital.rooms.find(room)->patientIds.empty(); };
    small.patientAt(1, 200000);
    for (int second = 0; second < 60 && std::ranges::none_of(rooms, isBusy); ++second) small.pass(1);
    ASSERT_TRUE(std::ranges::any_of(rooms, isBusy));
    const Id next = small.patientAt(1, 200000);
    small.pass(3);
    // Either room may have got the first patient, so the expected one is worked out: whichever
    // isn't busy.
    EXPECT_EQ(small.hospital.people.find(next)->target, isBusy(rooms[0]) ? rooms[1] : rooms[0]);
}

}  // namespace
