// The board on which a union's quests for the race hang. All members see the same.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "server/union_race.h"

namespace server {

struct BoardQuest {
    int place = 0;
    int task = 0;  // a row of UnionQuestRow
    // That all of its patients have, as they travel; mostly none.
    std::string traits = {};
    // Nobody can take it before that.
    std::int64_t opens = 0;
};

// What the player can take from a place of the board, as a request names it.
std::optional<BoardQuest> questAt(const Player& player, const Value& place);
// The player has taken it: another one comes to its place.
void takeDown(const Player& player, const BoardQuest& quest);
// The player has given it up, or pays to begin it anew. Whoever does so soon leaves it on the board: else one
// member alone could close all of it.
void putBack(const Player& player, const BoardQuest& quest, std::int64_t taken);

// One that the player could find there, without a place.
BoardQuest drawQuest(const Player& player);

// How many super quests the union has taken in this race.
int superQuestsOf(World& world, UnionId id);

}  // namespace server
