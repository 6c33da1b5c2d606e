/*
 * Carries out what falls due as time goes by. endWhatIsDue compares the stored ends with the
 * present step, passSecond runs the slower rounds and sends idle people for a stroll, and passAway
 * brings the ends closer after an absence. An end set to never isn't running, so it has to stay
 * out of such sums.
 */
#include "hospital/clock.h"

#include <algorithm>

#include "hospital/devices.h"
#include "hospital/flights.h"
#include "hospital/hazards.h"
#include "hospital/intensive_care.h"
#include "hospital/lines.h"
#include "hospital/litter.h"
#include "hospital/needs.h"
#include "hospital/places.h"
#include "hospital/rides.h"
#include "hospital/rooms.h"
#include "hospital/staffing.h"
#include "hospital/upkeep.h"
#include "hospital/ways.h"
#include "hospital/what_next.h"

namespace hospital {

namespace {

// Counted anew in each call of stroll, so staff and patients have this many each.
constexpr int strolls_a_second = 5;

// A cleaner that isn't tired stays where litter lies: it is about to go for it, unless it wants more money.
bool expectsLitter(const Hospital& hospital, const Person& person) {
    if (person.kind != Kind::cleaner || !isWilling(hospital, person)) return false;
    for (const Litter& litter : hospital.litter) {
        if (!isClaimed(hospital, litter)) return true;
    }
    return false;
}

// Whether somebody has nothing better to do than to walk about: outside without an aim or far back in a line,
// or alone in its room.
bool mayStroll(const Hospital& hospital, const Person& person) {
    if (person.isHeld() || person.strolling || person.walker.moving || person.walker.hasWay()) return false;
    if (person.doing == Doing::free)
        return !expectsLitter(hospital, person) && !awaitsItsRoom(hospital, person);
    const Room* const room = hospital.rooms.find(person.room);
    if (room && person.doing == Doing::in_line) return !standsInLine(*room, person);
    // A patient in line may be called in at any moment, so the line must be empty as well as the
    // room.
    return room && person.doing == Doing::at_post && room->type != desk_room && !isRestful(room->type) &&
           room->patientIds.empty() && room->patients_in_line.empty();
}

// In turns, so that within a few seconds everybody has one.
void stroll(Hospital& hospital, bool patients, std::size_t& last) {
    // The next call goes on from slot last. If the fifth stroll starts at slot 12, last becomes 13
    // and lower slots are skipped next time; a round that gets to the end starts again from 0.
    // This relies on people coming in the order of their slots.
    std::size_t slot = 0, first = last;
    int started = 0;
    for (Person& person : hospital.people) {
        slot = person.id.slot;
        if (person.isPatient() != patients || slot < first) continue;
        last = slot + 1;
        if (!mayStroll(hospital, person)) continue;
        roleWalkAround(hospital, person);
        if (++started == strolls_a_second) return;
    }
    last = 0;
}

}  // namespace

void endWhatIsDue(Hospital& hospital) {
    for (Room& room : hospital.rooms) {
        if (room.shut_until <= hospital.now) openRoom(hospital, room.id);
    }
    endHazards(hospital);
    for (Person& person : hospital.people) {
        // Comes before the look at until, so somebody can be released and have its time end in the
        // same step.
        if (person.held.until <= hospital.now) letAct(hospital, person);
        // pace_until goes back to never, or the pace would be reset again with every step.
        if (person.pace_until <= hospital.now) person.pace = 100, person.pace_until = never;
        if (person.until <= hospital.now) timeIsUp(hospital, person);
    }
}

void passAway(Hospital& hospital, int away) {
    // With now at 1000, an end at 1500 and an absence of 600 steps, 900 would lie in the past, so
    // the end becomes 1001 and falls due in the ordinary way.
    const auto comeSooner = [&](Step& end) { end = std::max(hospital.now + 1, end - seconds(away)); };
    for (Person& person : hospital.people) {
        // Whoever is in the player's hand keeps its full time.
        if (person.until != never && person.doing != Doing::in_hand) comeSooner(person.until);
        // A heal_until of 0 means no mark; without this test it would become now + 1 and look like
        // one.
        if (person.isStaff() && hospital.staff(person.id).heal_until)
            comeSooner(hospital.staff(person.id).heal_until);
    }
    for (Room& room : hospital.rooms) {
        if (room.shut_until != never) comeSooner(room.shut_until);
    }
}

void passSecond(Hospital& hospital) {
    keepUp(hospital);
    feel(hospital);
    callFlyers(hospital);
    seatRound(hospital);
    rideRound(hospital);
    icuRecover(hospital);
    // Needs a call at whole seconds, since now has to meet a multiple of 20 seconds exactly.
    if (hospital.now % seconds(20) == 0 && hospital.conditions.own) dropLitter(hospital);
    stroll(hospital, false, hospital.staff_stroll);
    stroll(hospital, true, hospital.patient_stroll);
}

}  // namespace hospital
