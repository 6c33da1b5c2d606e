// What patients came for decides what happens to them: a row for each purpose. A rule that is about a single
// contest names that one itself.
#pragma once

#include <algorithm>
#include <iterator>
#include <optional>

#include "data/map/tile.h"
#include "data/map/walkways.h"
#include "data/patients.h"

struct Purpose {
    PatientEvent event;
    // The hospital's own, whom the day counts: after a contest they come again, and the union may take them
    // over. All others come for a contest or in an ambulance.
    bool is_own = false;
    std::optional<Spawn> from = {};  // else on foot, from any side
    Land land = Land::none;          // where they are received; else where the fewest are
    bool is_announced = false;       // what they have is no news when they come
    bool has_needs = true;           // the toilet, for one
    bool haunts = false;             // a ghost among them looks for somebody to be in
    bool is_spared = false;          // ghosts, vampires and rescue machines keep out of it
    bool pays = true;                // and leaves things and thanks; else a cure brings points
    bool rides_home = true;          // when a car is free
};
inline const Purpose& purposeOf(PatientEvent event) {
    using enum PatientEvent;
    static constexpr Purpose purposes[] = {
        {.event = normal, .is_own = true, .haunts = true},
        {.event = transferred, .is_own = true, .has_needs = false},
        {.event = emergency, .from = Spawn::d, .is_announced = true, .has_needs = false},
        {.event = stage, .from = Spawn::e, .haunts = true},
        {.event = union_quest, .from = Spawn::f, .land = Land::home, .has_needs = false, .is_spared = true},
        {.event = tournament, .from = Spawn::g, .is_spared = true, .pays = false, .rides_home = false},
        {.event = summer, .is_spared = true, .rides_home = false},
    };
    // Whoever came for something that only a newer game knows is an ordinary patient.
    const auto* const row = std::ranges::find(purposes, event, &Purpose::event);
    return row == std::end(purposes) ? purposes[0] : *row;
}
