#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "data/map/tile.h"
#include "data/map/tiles.h"
#include "engine/geometry.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

namespace engine {
class Random;
struct TileMap;
}  // namespace engine

// The ground of the hospital on show: where a tile lies on the map and on the screen, what is on it, and
// which lands are open. Rooms, devices and characters ask here.
class TileMgr final : public SessionModule<TileMgr> {
 public:
    TileMgr();

    // Lays the ground of a player's hospital and asks the server which of its lands are open: until it
    // answers, all are locked.
    void begin(const engine::TileMap& map, const std::string& player_id, engine::Random& random);
    // Before another hospital comes on show.
    void clean();

    // --- Places. A position is a point of the map; `map_position` says where the middle of the map lies on
    // the screen.

    // The middle of a tile.
    engine::Point tileToPixel(Tile tile) const;
    Tile positionToTile(engine::Point position) const;
    engine::Point posInMap(engine::Point screen, engine::Point map_position) const;
    Tile pixelToTile(engine::Point screen, engine::Point map_position) const;
    // Of one tile, in points.
    engine::Size getTileSize() const { return tile_size_; }

    // --- What is on a tile.

    TileType getObjectTypeAtTile(Tile tile) const;
    int getZOrder(Tile tile) const;
    // To ask outside the grid is a fault and gets a line in the log.
    Land getLandAt(Tile tile) const;

    // --- Where a character may be put: on the free floor of an unlocked land.

    bool isTileAvailable(Tile tile) const;
    std::optional<Tile> getAvailablePosRandom();

    // --- Lands.

    // In the order in which they were unlocked.
    const std::vector<Land>& getUnlockedLands() const { return unlocked_; }

    // --- The locks that stand on the lands: the map draws them, and anew whenever they change.

    struct PlotLock {
        Land land = Land::none;
        Tile tile;
        // The player's hospital has reached the level that the land needs.
        bool ready = false;
    };
    std::vector<PlotLock> plotLocks() const;
    engine::Signal<> plotLocksChanged;
    // The player has just unlocked a land.
    engine::Signal<Land> landUnlocked;

    // What a tap on a lock leads to: nothing in another player's hospital, a word on the layout editor or on
    // the level that the land needs, or the window that unlocks it.
    enum class PlotTap { nothing, editing, level_too_low, unlock };
    PlotTap tapPlotLock(Land land) const;
    // Whenever the server tells the level of the player's hospital.
    void receivedLevelUpFromHospital(int level);

 private:
    void receiveLandBlockInfo(const Value& zones);
    void receiveUnlockFromServer(const Value& message);
    void unlockOneBlock(Land land);

    Tiles& tiles_ = Tiles::getInstance();
    Tile map_size_;
    engine::Size tile_size_;
    engine::Random* random_ = nullptr;
    std::vector<Land> opened_;    // as the server last told of all of them
    std::vector<Land> unlocked_;  // these, and those that the player unlocked since
    std::map<Land, Tile> plot_tiles_;
    int level_ = 0;  // of the player's own hospital
    engine::Registration listening_;
};
