#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/device_types.h"
#include "data/map/tiles.h"
#include "server/player.h"

namespace server {

struct Device {
    std::int64_t id = 0;
    int type = 0;
    int x = 0, y = 0;
    // When it was put into the warehouse, 0 while it stands. There it doesn't wear.
    std::int64_t stored = 0;
    // When its wear began: a repair sets it anew.
    std::int64_t since = 0;
    // The picture of the member of staff whom a statue honours, or empty.
    std::string statue;

    TileRect footprint() const { return footprintOfDevice(type, {x, y}); }
};

std::vector<Device> devicesOf(const Player& player);
// As a visitor's game reads them. Those that somebody tends are as new.
Value devicesOnShow(const Player& owner, bool are_tended);
std::optional<Device> findDevice(const Player& player, const Value& id);

// The statue that honours a member of staff, if there is one.
std::optional<Device> statueOf(const Player& player, std::int64_t member);
// From now on a statue honours this member, whose picture it shows; or nobody, with 0 and an empty picture.
void dedicate(const Player& player, const Device& statue, std::int64_t member, const std::string& picture);

void keepDevice(const Player& player, const Device& device);
// Into the warehouse; false when it is full.
bool store(const Player& player, Device& device);
// Puts a single device elsewhere, or into the warehouse.
void updateDevice(Player& player, const Value& request);

}  // namespace server
