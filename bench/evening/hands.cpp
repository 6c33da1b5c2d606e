/*
 * Plays the part of somebody who watches a hospital and taps on what goes wrong. Each look
 * rebuilds the list of troubles but keeps the time at which each was first seen, and play acts on
 * one that has lasted long enough to be noticed. Looks and taps have separate timers.
 */
#include "evening/hands.h"

#include <algorithm>

#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "hospital/diseases.h"
#include "hospital/lines.h"

using hospital::Hazard;

void Hands::look(const hospital::Hospital& hospital) {
    const double now = engine::clock().now();
    std::map<Trouble, double> seen;
    const auto see = [&](What what, hospital::Id id) {
        const auto known = seen_.find({what, id});
        // A trouble is known by its kind and id together, so a sleeper who becomes first in line
        // counts as new and has to be noticed again.
        seen[{what, id}] = known == seen_.end() ? now : known->second;
    };
    for (const hospital::Person& person : hospital.people) {
        if (person.held.why != hospital::Hold::asleep) continue;
        const hospital::Room* const room = hospital.rooms.find(person.room);
        const bool is_first =
            room && !room->patients_in_line.empty() && room->patients_in_line.front() == person.id;
        see(is_first ? What::blocks_line : What::sleeps, person.id);
    }
    const auto isUrgent = [&](hospital::Id id) {
        return hospital.patient(id).event == hospital::Event::emergency;
    };
    for (const hospital::Room& room : hospital.rooms) {
        if (room.patients_in_line.empty() || isUrgent(room.patients_in_line.front())) continue;
        // The front patient isn't urgent here, so whoever is found stands further back. One per
        // room is enough for a look.
        const auto next = std::ranges::find_if(room.patients_in_line, isUrgent);
        if (next != room.patients_in_line.end()) see(What::urgent, *next);
    }
    for (const Hazard& hazard : hospital.hazards)
        see(hazard.kind == Hazard::Kind::fire ? What::fire : What::cloud, hazard.id);
    // Replacing the whole map forgets what is over; if it comes back, its time starts afresh.
    seen_ = std::move(seen);
}

void Hands::play() {
    auto* const hospital = OnShow::getInstance().own();
    const double now = engine::clock().now();
    if (!hospital || now < next_look_) return;
    next_look_ = now + 1;
    look(*hospital);
    // Takes the first match in key order, not the one that has waited longest.
    const auto next =
        std::ranges::find_if(seen_, [&](const auto& one) { return now - one.second >= pace_.notices; });
    if (now < next_tap_ || next == seen_.end()) return;
    const auto [what, id] = next->first;
    if (what == What::sleeps || what == What::blocks_line) {
        wake(*hospital, id);
    } else if (what == What::urgent) {
        resetPatientOrder(*hospital, id, hospital->people.find(id)->room, 1);
    } else {
        LiveHospital::getInstance().clear(id);
    }
    ++taps_;
    // Taps happen right after a look, so a pause of 1.5 lasts until the look at 2 or later.
    next_tap_ = now + pace_.taps;
}
