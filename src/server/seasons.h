// Which event of the year runs, or is over so recently that what was collected can still be spent.
#pragma once

#include "data/seasons.h"
#include "server/almanac.h"
#include "server/player.h"

namespace server {

Occasion occasionOf(Season season);

// The edition that runs, or the last one in its days of grace; otherwise neither time is known.
SeasonTimes timesOf(const World& world, Season season);
SeasonPhase phaseOf(const World& world, Season season);

// When the player did what is being answered.
inline bool runs(const Player& player, Season season) {
    return ::phaseOf(season, timesOf(player.world, season), player.done) == SeasonPhase::running;
}

}  // namespace server
