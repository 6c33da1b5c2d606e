#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/map/tiles.h"
#include "data/prices.h"
#include "server/player.h"

namespace server {

struct Room {
    std::int64_t id = 0;
    int type = 0;
    int x = 0, y = 0;
    Side side = Side::none;
    int level = 0;
    int wallpaper = 0;
    bool stored = false;
    // When it is built, and when it reaches the next level: 0 while nobody works on that. The first stays
    // until the game has heard that the room stands: what it cancels until then is no demolition.
    std::int64_t built = 0;
    std::int64_t upgraded = 0;
    // What the countdown that runs was paid with: all of it comes back when it is cancelled.
    long long paid_money = 0, paid_gems = 0;
    // Since then it stands as it is, and can treat somebody.
    std::int64_t free_since = 0;
    // The level that the upgrade leads to. Those of older games led to the next one, and don't say so.
    int leads_to = 0;
    // In coins, when it was built: demolitionRefund(). 0 for presents, and for what stood before a
    // bankruptcy.
    long long cost = 0;

    // The upgrade is done.
    void reachLevel();
    TileRect footprint() const;
    // Neither in the warehouse nor under construction.
    bool stands(std::int64_t now) const { return !stored && built <= now; }
};

std::vector<Room> roomsOf(const Player& player);
std::optional<Room> findRoom(const Player& player, const Value& id);

void keepRoom(const Player& player, const Room& room);
// Whether it can be entered where it stands: everything else stands on the ground as well.
bool hasItsDoor(const Tiles& ground, const Room& room);
// Puts a single room elsewhere, or into the warehouse, or papers it.
void updateRoom(Player& player, const Value& request);

// Moves the end of the countdown that runs on a room, and tells how many seconds are left.
int shorten(const Player& player, const Room& room, int seconds);

}  // namespace server
