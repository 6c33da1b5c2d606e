// Hospitals that somebody has played before, kept at every few levels: neighbours live in them, and tests
// begin in them. tools/town.py makes them anew.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "server/player.h"

namespace server {

// Where they lie among the packaged resources.
std::filesystem::path keptIn(const std::filesystem::path& resources);

struct KeptHospital {
    int run = 0;  // who has played it: their hospitals have grown out of each other
    int level = 0;
};
// Upwards, run by run.
std::vector<KeptHospital> keptHospitals(const World& world);

// Puts it up in place of what the player has, as if it had just been left: its rooms, staff and stock, what
// was done, earned and researched. The name stays.
void putUp(const Player& player, const KeptHospital& hospital);
// The smallest that has reached the level: it knows every disease, and has its films of today left.
void putUpGrown(const Player& player, int level);

}  // namespace server
