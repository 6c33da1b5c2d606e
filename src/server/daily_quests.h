#pragma once

#include <cstdint>

namespace server {

class Player;

// How many of today's hang on the board and are done. They are paid when the player hands them in, or else by
// themselves at midnight.
std::int64_t countUnpaidQuests(const Player& player);

}  // namespace server
