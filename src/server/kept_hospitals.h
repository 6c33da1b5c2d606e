// Hospitals that somebody has played before, kept at every few levels: neighbours live in them, and tests
// begin in them. tools/town.py makes them anew.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/archive.h"
#include "server/player.h"

namespace server {

// Where they lie among the packaged resources.
std::filesystem::path keptIn(const std::filesystem::path& resources);

struct KeptHospital {
    int run = 0;  // who has played it: their hospitals have grown out of each other
    int level = 0;
};

// All of them, for whoever looks for one and puts it up.
class KeptHospitals {
 public:
    explicit KeptHospitals(const World& world);

    // Upwards, run by run.
    const std::vector<KeptHospital>& all() const { return all_; }
    // In place of what the player has, as if it had just been left: its rooms, staff and stock, what was
    // done, earned and researched. The name stays.
    void putUp(const Player& player, const KeptHospital& hospital) const;

 private:
    engine::Archive archive_;
    std::vector<KeptHospital> all_;
};

// The smallest that has reached the level: it knows every disease, and has its films of today left.
void putUpGrown(const Player& player, int level);

}  // namespace server
