/*
 * Each second, the patients of an event who are still there are sorted by what holds them up, and
 * the seconds add up per cause. Those who left are kept one by one with their reason. In the end
 * the two are weighed against each other, and a single cause comes out, or none. The seconds are
 * summed over patients: four who sleep for ten seconds make 40.
 */
#include "app/contests/setbacks.h"

#include <algorithm>
#include <utility>

#include "app/views/patient_views.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "net/interfaces.h"

using hospital::Hospital;
using hospital::Person;

namespace {

// Accepts null, as the look-up of a person may find nobody.
bool sleeps(const Person* person) {
    return person && person->held.why == hospital::Hold::asleep;
}

// Somebody at the head of a line keeps all others waiting.
bool standsBehindSleeper(const Hospital& hospital, const Person& person) {
    const hospital::Room* const room =
        person.spot == hospital::Spot::line ? hospital.rooms.find(person.room) : nullptr;
    // Also true for the sleeper at the head itself.
    return room && !room->patients_in_line.empty() &&
           sleeps(hospital.people.find(room->patients_in_line.front()));
}

// There is such a room, but none with somebody in it who treats. In one that an earthquake has shut, nobody
// could.
bool nobodyWorksIn(const Hospital& hospital, int room_type) {
    // Stays false when no room of the type is available, so a missing room isn't taken for one
    // without staff. A room that needs no profession counts as staffed.
    bool found = false;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.type != room_type || !room.isAvailable()) continue;
        if (!room.profession || !room.memberIds.empty()) return false;
        found = true;
    }
    return found;
}

// Of equal ones the lowest key wins: {2: 30, 5: 45, 7: 45} gives (5, 45). An empty map gives (0,
// 0).
std::pair<int, int> longest(const std::map<int, int>& seconds) {
    const auto most = std::ranges::max_element(seconds, {}, [](const auto& one) { return one.second; });
    return most == seconds.end() ? std::pair(0, 0) : std::pair(most->first, most->second);
}

}  // namespace

void Setbacks::watch(const Hospital& hospital, PatientEvent event) {
    auto* const people = Services::get<PatientActions>();
    // Counted anew each time, so worst() compares the losses with the last second that was
    // watched.
    still_there_ = 0;
    for (const Person& person : hospital.people) {
        if (!person.isPatient() || hospital.patient(person.id).event != event || hasLeft(person)) continue;
        ++still_there_;
        const int disease = hospital.patient(person.id).m, room = waitsFor(hospital, person);
        // Where nobody works, nothing is gained by waking those who fell asleep over it.
        const bool nobody_works = nobodyWorksIn(hospital, room);
        const bool is_asleep = sleeps(&person) || standsBehindSleeper(hospital, person);
        // A disease that can't be cured here comes first: neither waking its patients nor another
        // room would help them.
        if (people && !people->lacking(disease).empty()) {
            ++hopeless_[disease];
        } else if (is_asleep && !nobody_works) {
            ++asleep_;
        } else if (is_asleep || person.spot == hospital::Spot::line ||
                   person.doing == hospital::Doing::free) {
            // Sleepers land here too when nobody works in the room for which they wait.
            ++waited_[room];
            // Makes an entry even when it adds 0. withStaff() relies on it: whatever is in waited_
            // is in deserted_ too.
            deserted_[room] += hospital::anyStandsEmpty(hospital, room);
        }
    }
}

void Setbacks::count(const hospital::Left& lost) {
    if (lost.why != LeaveReason::none)
        lost_.push_back({.why = lost.why, .room = lost.needed, .disease = lost.m});
}

std::optional<Setbacks::Worst> Setbacks::worst(bool too_many_lost, bool cut_short) const {
    if (cut_short) return Worst{.cut_short = true};
    const auto [room, waited] = longest(waited_);
    const auto [disease, in_vain] = longest(hopeless_);
    // Sleep must outweigh both others; with 30 seconds each, it isn't blamed.
    const bool slept = asleep_ > std::max(waited, in_vain);
    // With too many lost, a single one is enough. Otherwise 3 lost against 3 still there are too
    // few, and 4 are enough.
    if (lost_.size() > (too_many_lost ? 0 : still_there_)) {
        // Takes the first of the largest group with the same reason and room; its disease is that
        // of this one patient.
        const Worst& most = *std::ranges::max_element(lost_, {}, [this](const Worst& one) {
            return std::ranges::count_if(
                lost_, [&](const Worst& other) { return other.why == one.why && other.room == one.room; });
        });
        // Whoever is awake still walks into a fire.
        const bool burnt = most.why == LeaveReason::fire || most.why == LeaveReason::death;
        if (!slept || burnt) return withStaff(most);
    }
    if (slept) return Worst{.asleep = asleep_};
    if (in_vain > waited) return Worst{.why = LeaveReason::waiting, .disease = disease};
    // By now neither sleep nor hopeless diseases exceed the waiting, so 0 here means that no time
    // was lost at all.
    if (!waited) return std::nullopt;
    return withStaff({.why = LeaveReason::waiting, .room = room});
}

Setbacks::Worst Setbacks::withStaff(Worst worst) const {
    const auto waited = waited_.find(worst.room), deserted = deserted_.find(worst.room);
    const bool stood_there = worst.why == LeaveReason::waiting || worst.why == LeaveReason::emergency;
    // More than half of the waiting must have passed beside an empty room: of 100 seconds 51 are
    // enough, 50 aren't.
    if (stood_there && waited != waited_.end() && 2 * deserted->second > waited->second)
        worst.why = LeaveReason::no_staff;
    return worst;
}
