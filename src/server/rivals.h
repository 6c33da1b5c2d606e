// What neighbours reach in contests: neighboursAround() finds some. Nothing of it is stored: it follows from
// their hospital, the time and a draw that stays, so everybody finds the same, whenever they look. They do as
// well as a sensible player of their level.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/stages.h"
#include "server/player.h"

namespace server {

// Something that runs for a time: a season, a race. No two have the same number.
struct Term {
    std::int64_t number, begins, ends;
};

// How much of what can be won it wins this time, up to 1.
double formOf(const Player& neighbour, const Term& term);

// What each quest of the contest has brought by now, where `most` says what it brings to whoever cures
// everybody. 0 for those that are still to come: they are played one after the other, over the whole term.
std::vector<int> reached(const Player& neighbour, const Term& term, const std::vector<int>& most);
// How many it has cured behind each door of a tournament that is fought in this tier, by hospitals of this
// level.
std::vector<int> curedBehindDoors(const Player& neighbour, const Term& match, int tier, double level);

// What it has given by now where players give a little every day: gems, or patients handed over.
int given(const Player& neighbour, const Term& term, int a_day);

// When it last looked in: some times a day.
std::int64_t lastAtPlay(const Player& neighbour);

// Its best time in a challenge, in seconds; nothing while it hasn't won it.
std::optional<int> bestTime(const Player& neighbour, const StageRow& stage);

}  // namespace server
