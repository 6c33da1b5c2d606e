// What somebody came for decides what happens to them here: a row for each.
#pragma once

#include <algorithm>

#include "hospital/person.h"

namespace hospital {

struct Purpose {
    Event event;
    bool has_needs = true;         // the toilet, for one
    bool rides_home = true;        // when a car is free
    bool is_spared = false;        // by ghosts and vampires; nor does a machine bring them back
    bool haunts = true;            // a ghost looks for somebody to be in
    bool leaves_things = true;     // what is found, and thanks
    bool may_be_passed_on = true;  // to another member of the union
};
inline constexpr Purpose purposes[] = {
    {.event = Event::normal},
    {.event = Event::emergency, .has_needs = false, .haunts = false, .may_be_passed_on = false},
    {.event = Event::stage, .may_be_passed_on = false},
    {.event = Event::transferred, .has_needs = false, .haunts = false},
    {.event = Event::union_quest, .has_needs = false, .is_spared = true, .haunts = false, .may_be_passed_on = false},
    {.event = Event::tournament,
     .rides_home = false,
     .is_spared = true,
     .haunts = false,
     .leaves_things = false,
     .may_be_passed_on = false},
    {.event = Event::summer, .rides_home = false, .is_spared = true, .haunts = false},
};

// Whoever came for something that only a newer game knows is an ordinary patient.
constexpr const Purpose& purposeOf(Event event) {
    const auto* const row = std::ranges::find(purposes, event, &Purpose::event);
    return row == std::end(purposes) ? purposes[0] : *row;
}

}  // namespace hospital
