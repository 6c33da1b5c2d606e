#include "app/contests/setbacks.h"

#include <algorithm>

#include "hospital/care.h"
#include "hospital/departures.h"

using hospital::Hospital;
using hospital::Person;

namespace {

bool sleeps(const Person* person) {
    return person && person->held.why == hospital::Hold::asleep;
}

// Somebody at the head of a line keeps all others waiting.
bool standsBehindSleeper(const Hospital& hospital, const Person& person) {
    const hospital::Room* const room =
        person.spot == hospital::Spot::line ? hospital.rooms.find(person.room) : nullptr;
    return room && !room->patients_in_line.empty() &&
           sleeps(hospital.people.find(room->patients_in_line.front()));
}

}  // namespace

void Setbacks::watch(const Hospital& hospital, PatientEvent event) {
    for (const Person& person : hospital.people) {
        if (!person.isPatient() || hospital.patient(person.id).event != event || hasLeft(person)) continue;
        if (sleeps(&person) || standsBehindSleeper(hospital, person)) {
            ++asleep_;
        } else if (person.spot == hospital::Spot::line || person.doing == hospital::Doing::free) {
            ++waited_[waitsFor(hospital, person)];
        }
    }
}

void Setbacks::count(const hospital::Left& lost) {
    if (lost.why != LeaveReason::none)
        lost_.push_back({.why = lost.why, .room = lost.needed, .disease = lost.m});
}

std::optional<Setbacks::Worst> Setbacks::worst(bool too_many_lost) const {
    const auto longest = std::ranges::max_element(waited_, {}, [](const auto& room) { return room.second; });
    const int waited = longest == waited_.end() ? 0 : longest->second;
    if (asleep_ > waited) return Worst{.asleep = asleep_};
    if (too_many_lost && !lost_.empty()) {
        return *std::ranges::max_element(lost_, {}, [this](const Worst& one) {
            return std::ranges::count_if(
                lost_, [&](const Worst& other) { return other.why == one.why && other.room == one.room; });
        });
    }
    if (!waited) return std::nullopt;
    return Worst{.why = LeaveReason::waiting, .room = longest->first};
}
