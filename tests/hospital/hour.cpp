/*
 * Runs a crowded hospital for an hour while rooms, staff and patients are disturbed, and checks in
 * every second that its records agree with each other. BusyHospital builds and disturbs,
 * playContests opens and closes special arrivals, faultOf judges a single moment, and Watch judges
 * how long somebody has done nothing. Both judges return the first fault as text, or an empty
 * text. The test also answers the happenings, putting down and removing litter, so later seconds
 * build on what earlier ones asked for.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "data/map/placement.h"
#include "data/rooms.h"
#include "hospital/departures.h"
#include "hospital/devices.h"
#include "hospital/diseases.h"
#include "hospital/giving_way.h"
#include "hospital/hand.h"
#include "hospital/hazards.h"
#include "hospital/litter.h"
#include "hospital/places.h"
#include "hospital/sources.h"
#include "small_hospital.h"

using namespace hospital;

namespace {

// What must hold after every step: everybody is in exactly the list that says where it belongs, every place
// has one person, and everything that somebody is about is there.
std::string faultOf(const Hospital& hospital) {
    const auto who = [](const Person& person) {
        return std::to_string(person.id.slot) + " doing " + std::to_string(static_cast<int>(person.doing));
    };
    for (const Person& person : hospital.people) {
        int inside = 0, line = 0;
        for (const Room& room : hospital.rooms) {
            const auto& [in, out] = person.isPatient() ? std::tie(room.patientIds, room.patients_in_line)
                                                       : std::tie(room.memberIds, room.staff_in_line);
            const auto in_here = std::ranges::count(in, person.id),
                       out_here = std::ranges::count(out, person.id);
            inside += static_cast<int>(in_here), line += static_cast<int>(out_here);
            if ((in_here || out_here) && person.room != room.id)
                return who(person) + " is listed in another room";
        }
        // The counts run over all rooms and are compared with a yes or no that turns into 1 or 0.
        // Somebody listed twice makes 2, and somebody forgotten makes 0 where 1 is due, so both
        // end here.
        if (inside != (person.spot == Spot::inside) || line != (person.spot == Spot::line))
            return who(person) + " is in no list, or in two";
        if (bool(person.room) != (person.spot != Spot::none))
            return who(person) + " has a room without a spot";
        if (person.walker.floor && !hospital.rooms.find(person.walker.floor))
            return who(person) + " walks in a room that has gone";
        // Only who has its feet on open ground is tested: inside a room, in the air, in the hand
        // or in a bed, a taken tile is no fault.
        const bool stands = !person.walker.floor && person.doing != Doing::flying &&
                            person.doing != Doing::in_hand && person.doing != Doing::in_bed;
        if (stands && isTaken(hospital, person.walker.tile)) return who(person) + " stands in something";
        const bool flies = person.doing == Doing::flying;
        if (flies != (person.held.why == Hold::flying) || (flies && person.until == never))
            return who(person) + " hangs in the air";
        // Each of these leads on to a next change: a hold, a walk in progress, a way still to go,
        // or a time at which something is due. Who has an aim and none of them has nothing to
        // carry it there.
        const bool waits =
            person.isHeld() || person.walker.moving || person.walker.hasWay() || person.until != never;
        const bool has_aim = person.doing == Doing::to_room || person.doing == Doing::to_door ||
                             person.doing == Doing::to_place || person.doing == Doing::to_exit ||
                             person.doing == Doing::leaving || person.doing == Doing::arriving ||
                             person.doing == Doing::to_patient || person.doing == Doing::to_litter ||
                             person.doing == Doing::to_device || person.doing == Doing::riding;
        if (has_aim && !waits) return who(person) + " stands still on its way";
    }
    for (const Device& device : hospital.devices) {
        const Person* const rider = hospital.people.find(device.user);
        const bool is_taken = device.trip == Device::Trip::awaits || device.trip == Device::Trip::rides;
        if (is_taken && (!rider || rider->doing != Doing::riding)) return "a balance car waits for nobody";
    }
    for (const Litter& litter : hospital.litter) {
        if (isTaken(hospital, litter.tile)) return "litter lies under something";
    }
    for (const Room& room : hospital.rooms) {
        std::vector<int> taken;
        for (const Id id : room.patientIds) {
            const Person* const patient = hospital.people.find(id);
            if (!patient) return "somebody who has gone is in a room";
            // Place 0 means none, so several may have it; any other number may occur once in a
            // room.
            if (patient->place && std::ranges::count(taken, patient->place))
                return who(*patient) + " shares a place";
            if (patient->place) taken.push_back(patient->place);
        }
        // The places in the list are distinct by now, so equal counts mean one booking for each
        // patient with a place. A booking left behind makes the first number larger, a place
        // without a booking the second.
        const auto booked = std::ranges::count(room.room_pos, true, &RoomTemplate::Place::num);
        if (static_cast<std::size_t>(booked) != taken.size())
            return "a place in a room of type " + std::to_string(room.type) + " is booked by nobody";
    }
    return "";
}

// Who neither walks nor has anything to wait for, and since when.
class Watch {
 public:
    // Has to be asked again and again: each call moves the start of everybody who has a reason to
    // stand up to now, so what is left over is time without a reason.
    std::string stuck(const Hospital& hospital) {
        for (const Person& person : hospital.people) {
            const Person* const treated =
                person.doing == Doing::working ? hospital.people.find(person.target) : nullptr;
            const bool waits = (treated && treated->doing == Doing::in_care) || person.isHeld() ||
                               hospital.now - person.walker.arrives <= seconds(1) || person.until != never ||
                               person.spot == Spot::line || person.doing == Doing::at_post ||
                               awaitsItsRoom(hospital, person);
            auto& [who, since] = seen_[person.id.slot];
            // The slot is only the key, so the whole id is compared: a newcomer in a used slot
            // starts afresh and doesn't inherit idle time.
            if (waits || who != person.id) since = hospital.now;
            who = person.id;
            if (hospital.now - since > seconds(60))
                return std::to_string(person.id.slot) + " is stuck doing " +
                       std::to_string(static_cast<int>(person.doing)) + " on " +
                       std::to_string(person.walker.tile.x) + ", " + std::to_string(person.walker.tile.y);
        }
        return "";
    }

 private:
    std::map<std::uint32_t, std::pair<Id, Step>> seen_;
};

// A hospital in which everything goes on at once.
struct BusyHospital : SmallHospital {
    // Both lists must name what exists, since reopenAll looks rooms up without asking and replace
    // reads the member's record. What is pulled down or dismissed therefore hands its position to
    // its successor.
    std::vector<Id> rooms, staff;

    explicit BusyHospital(std::uint64_t seed) : SmallHospital(seed) {
        hospital.conditions.level = 10;
        const struct {
            int type;
            Tile start;
            Kind kind;
        } plan[] = {
            {99, {31, 58}, Kind::nurse},   {99, {20, 58}, Kind::nurse},   {100, {18, 44}, Kind::doctor},
            {100, {29, 44}, Kind::doctor}, {101, {40, 44}, Kind::doctor}, {200, {18, 33}, Kind::nurse},
            {201, {29, 33}, Kind::nurse},  {300, {40, 33}, Kind::none},   {302, {18, 22}, Kind::none},
            {305, {40, 22}, Kind::nurse},  {205, {18, 7}, Kind::doctor},  {210, {29, 7}, Kind::doctor}};
        unlock(Land{91});
        for (const auto& [type, start, kind] : plan) {
            rooms.push_back(build(type, start));
            if (kind != Kind::none) staff.push_back(hire(kind, rooms.back()));
        }
        // Officers, who do more than their work.
        for (const int face : {3031, 3033, 3038, 3040, 4020, 4022, 4023, 4024}) {
            staff.push_back(hireFace(face, {}));
            // Odd faces get gear level 10 and even ones 0: 3031 % 2 * 10 is 10, 3038 % 2 * 10 is
            // 0.
            hospital.staff(staff.back()).gear_level = face % 2 * 10;
        }
        for (int number = 0; number < 3; ++number) staff.push_back(hire(Kind::cleaner, {}));
        staff.push_back(hireFace(5004, {}));
        rooms.push_back(build({.type = rescuer_room, .footprint = {{30, 22}, {4, 4}}, .land = Land::home}));
        for (int number = 0; number < 6; ++number)
            placeDevice(hospital, 402 + number % 2, {{30 + 2 * number, 56}, {1, 1}});
        for (const Tile start : {Tile{29, 55}, Tile{38, 20}, Tile{27, 31}})
            placeDevice(hospital, 435, {start, {2, 2}}, 10);
        hospital.conditions.cars = {Duty::all, Duty::cured, Duty::uncured};
        openArrivals(hospital, Hospital::normal);
    }

    // Once in a while something is taken away, shut or moved, and comes back later.
    void disturb() {
        // Both ends can be drawn, so there are twelve cases, and 11 falls to the default. Some
        // draws find nothing to do.
        switch (chaos_.between(0, 11)) {
            case 0:
                return removeRoom(hospital, any(rooms));
            case 1:
                return pullDown(any(rooms));
            case 2:
                return shutRoom(hospital, any(rooms), Room::Shut::infected, 40);
            case 3:
                return pickUp(any(staff));
            case 4:
                return replace(any(staff));
            case 5:
                return void(placeInRoom(hospital, any(staff), any(rooms)));
            case 6:
                return sendSomebodyAway();
            case 7:
                // A loop only to reach the first piece, if there is one. It returns at once, so
                // the list isn't walked on after a piece has been taken out of it.
                for (const Litter& litter : hospital.litter) return loseLitter(hospital, litter.id);
                return;
            case 8:
                for (const Person& person : hospital.people) wake(hospital, person.id);
                for (const Hazard& hazard : hospital.hazards) return void(clearHazard(hospital, hazard.id));
                return;
            case 9:
                return putInTheWay();
            case 10:
                return clearTheWay();
            default:
                return reopenAll();
        }
    }
    // What had to be left is lifted: people walk over its ground until it comes down again.
    void liftEmptyRooms() {
        for (const Room& room : hospital.rooms) {
            if (isLifted(room)) cover(room.footprint, TileType::floor);
        }
    }

 private:
    // Where somebody stands, the player puts a plant: one thing at a time.
    void putInTheWay() {
        // The ground of a lifted room counts as floor meanwhile, and a plant put there would be in
        // the way when the room comes down.
        if (holdsRoom()) return;
        for (const Person& person : hospital.people) {
            const Tile tile = person.walker.tile;
            // The draw comes last, so only people on free ground outside rooms use one up. Of the
            // numbers 0 to 9 just 0 puts the plant; any other goes on to the next person.
            if (person.walker.floor || isBlocked(hospital.ground, {tile, {1, 1}}) || chaos_.between(0, 9))
                continue;
            cover({tile, {1, 1}}, TileType::device);
            return plants_.push_back(tile);
        }
    }
    bool holdsRoom() const {
        bool holds = false;
        for (const Room& room : hospital.rooms) holds = holds || isLifted(room);
        return holds;
    }
    // Out of service alone isn't enough: a room still marked for removal doesn't count as lifted.
    static bool isLifted(const Room& room) { return !room.in_service && !room.remove; }
    void clearTheWay() {
        for (const Tile tile : std::exchange(plants_, {})) cover({tile, {1, 1}}, TileType::floor);
    }
    Id any(const std::vector<Id>& list) {
        // The list mustn't be empty: the upper end can be drawn too, hence the 1 less, and an
        // empty list would make it -1.
        return list[static_cast<std::size_t>(chaos_.between(0, static_cast<int>(list.size()) - 1))];
    }
    // It goes at once, with everybody in it, and another is built in its place.
    void pullDown(Id room) {
        // The plan has to be read while the room still exists. The id of the new room then takes
        // the old one's position in the list.
        const RoomPlan plan = planOf(room);
        loseRoom(hospital, room);
        std::ranges::replace(rooms, room, build(plan));
    }
    void pickUp(Id member) {
        // Sometimes the player forgets whom it holds.
        if (startDrag(hospital, member) && chaos_.between(0, 1)) arrangeMember(hospital, member, {34, 28});
    }
    void replace(Id member) {
        // The kind is looked up before the dismissal, as the new member is to be of the same one.
        // If the dismissal fails nobody is hired, so the number of staff stays the same either
        // way.
        const Staff& old = hospital.staff(member);
        const EmployeeRow& kind = *old.kind;
        if (getOutMember(hospital, member)) std::ranges::replace(staff, member, hire(kind, {}));
    }
    void sendSomebodyAway() {
        // Each patient gets a draw until one hits, so those early in the list go more often: the
        // first with 1 in 10, the second with 9 in 100. It may also hit nobody.
        for (const Person& person : hospital.people) {
            if (person.isPatient() && chaos_.between(0, 9) == 0)
                return void(getOutPatient(hospital, person.id, sent_away));
        }
    }
    void reopenAll() {
        for (const Id id : rooms) {
            const Room& room = *hospital.rooms.find(id);
            if (isLifted(room)) reopen(id);
        }
    }

    engine::Random chaos_{99};
    std::vector<Tile> plants_;
};

// Whatever else goes on: an emergency, a quest of the union, one of the tournament, a stage.
void playContests(Hospital& hospital, int second) {
    // A part lasts two minutes, and five parts make a round. Second 120 opens the emergency, 240
    // the union's quest, 360 the tournament and 480 the stage; 600 opens nothing. The stage comes
    // only in every other round: part 9 gives 9 % 10 = 9, and part 14 gives 4 again.
    const int part = second / 120;
    if (second % 120 == 0) {
        const Batch batch{.kind = 300100, .most = 8, .frequency = 5};
        if (part % 5 == 1) openArrivals(hospital, Hospital::emergency, batch);
        if (part % 5 == 2) openArrivals(hospital, Hospital::union_quest, batch);
        if (part % 5 == 3) openArrivals(hospital, Hospital::tournament, {.most = 8});
        if (part % 10 == 4) openArrivals(hospital, Hospital::stage);
        hospital.conditions.tournament = part % 5 == 3;
        hospital.conditions.stage = part % 10 == 4 ? 31 : 0;
    } else if (second % 120 == 119) {
        if (part % 5 == 1) getOutUrgentPatient(hospital);
        if (part % 5 == 2) getOutUnionPatient(hospital);
        if (part % 5 == 3) getOutTournamentPatient(hospital);
        if (part % 10 == 4) getOutStagePatient(hospital);
        // All four are closed in the last second of a part, also those that weren't open, so the
        // next part starts with none of them left over.
        for (const auto source :
             {Hospital::emergency, Hospital::union_quest, Hospital::tournament, Hospital::stage})
            closeArrivals(hospital, source);
    }
}

// Sleepers, ghosts, villains and whoever else has rules of their own.
const std::vector<int> strange_patients = {300000, 301400, 303000, 303010, 303300, 303600, 303900,
                                           304800, 304900, 305800, 306100, 308900, 309200, 309400,
                                           310200, 310600, 301200, 303000, 303000, 304800, 304800};

TEST(Hour, NobodyIsLostDoubledOrStuck) {
    BusyHospital busy(3);
    Watch watch;
    int cured = 0;
    std::map<std::size_t, int> happened;
    std::set<Event> events;
    std::set<Id> lost;
    const auto hear = [&](const std::vector<Happening>& happenings) {
        for (const Happening& one : happenings) {
            ++happened[one.index()];
            if (const auto* arrived = std::get_if<Arrived>(&one)) events.insert(arrived->event);
            if (const auto* wanted = std::get_if<LitterWanted>(&one)) {
                for (const auto& piece : wanted->pieces)
                    placeLitter(busy.hospital, piece.t, piece.tile, piece.land);
            } else if (const auto* cleaned = std::get_if<Cleaned>(&one)) {
                loseLitter(busy.hospital, cleaned->litter);
            } else if (const auto* taken = std::get_if<LitterTaken>(&one)) {
                loseLitter(busy.hospital, taken->litter);
            } else if (const auto* left = std::get_if<Left>(&one)) {
                EXPECT_TRUE(lost.insert(left->who).second) << "lost twice";
                // The namespace is written out because the counter above hides the ending of the
                // same name.
                cured += left->ending == hospital::cured;
            }
        }
    };
    for (int second = 1; second <= 3600; ++second) {
        // Half the time those come who disturb a hospital.
        if (second % 100 == 0) busy.patientAt(8, second % 200 ? 205001 : 210000);
        playContests(busy.hospital, second);
        // Strange patients belong to the second half of every ten minutes: second 299 has the
        // empty list, 300 to 599 the strange one, and 600 the empty one again.
        busy.hospital.conditions.home_patients = second % 600 < 300 ? std::vector<int>() : strange_patients;
        hear(busy.pass(1));
        ASSERT_EQ(faultOf(busy.hospital), "") << "in second " << second;
        ASSERT_EQ(watch.stuck(busy.hospital), "") << "in second " << second;
        // The hour holds 156 of these. 23 shares no divisor with the 120 seconds of a contest, so
        // they fall into different moments of it.
        if (second % 23 == 0) busy.disturb();
        busy.liftEmptyRooms();
        // One step more, so that what a disturbance has broken shows before a whole second could
        // mend it. Its happenings are taken out and heard as well, or the litter they ask for
        // would never be put down.
        busy.hospital.step();
        hear(std::exchange(busy.hospital.happenings, {}));
        ASSERT_EQ(faultOf(busy.hospital), "") << "after a disturbance in second " << second;
    }
    EXPECT_GT(cured, 40);
    EXPECT_EQ(events.size(), 5u);
    // Everything that can happen has happened.
    for (const auto& [name, kind] : {std::pair{"special staff and diseases", Happening(Effect{}).index()},
                                     {"fires and clouds", Happening(HazardChanged{}).index()},
                                     {"trouble", Happening(Trouble{}).index()},
                                     {"drops", Happening(Drop{}).index()}})
        EXPECT_GT(happened[kind], 0) << name;
}

}  // namespace
