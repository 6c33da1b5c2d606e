// What a hospital's past and present come to, for all who set it a goal.
#pragma once

#include <cstdint>
#include <variant>

#include "server/deeds.h"
#include "server/player.h"

namespace server {

// What a task can ask for: a deed, which counts from when the task is given, or what a hospital has, whenever
// it came by it.
enum class Standing {
    level,
    money,
    score,
    staff,
    rooms,
    lands,
    research,
    cures,
    cure_rate,
    // Of the latest fifty to a hundred patients, when they did better than all ever: one night with nobody
    // fit to work would take weeks to make good.
    recent_cure_rate,
    stage_stars,
    three_star_wins  // of any challenge, also of the same
};
using Measure = std::variant<Deed, Standing>;

// Of a disease, a type of room, a profession or a challenge; of all of them for 0.
std::int64_t measured(const Player& player, Measure measure, int what = 0);
// What doesn't count for a task that is given now: it is kept with the task.
std::int64_t measuredBefore(const Player& player, Measure measure, int what = 0);

// One to three for the best win of a challenge, or 0.
int starsOf(const Player& player, int stage);

// How many have left for good, cured or not: those with a disease, or all for 0.
std::int64_t patientsGone(const Player& player, int disease = 0);

}  // namespace server
