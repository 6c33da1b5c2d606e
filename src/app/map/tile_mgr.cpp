/*
 * Reckons between tiles of a diamond-shaped grid and points of the map, and keeps track of which
 * lands of the hospital on show are open. begin lays the ground into the shared Tiles, sets the
 * sizes that the conversions divide by, and asks the server for the lands. The full answer comes
 * to receiveLandBlockInfo, a single unlock to receiveUnlockFromServer. Both go through
 * unlockOneBlock, so that the locks in tiles_ and the list unlocked_ stay in step, and both end by
 * raising plotLocksChanged.
 */
#include "app/map/tile_mgr.h"

#include <algorithm>
#include <cmath>

#include "app/app.h"
#include "app/server_link.h"
#include "app/views/toast_tips.h"
#include "data/map/ground.h"
#include "data/rooms.h"
#include "engine/random.h"
#include "engine/tilemap.h"
#include "framework/log.h"
#include "net/server_messages.h"

namespace {

constexpr int refused = 670038;

// The server tells of the lands as z1 to z6.
std::string zoneKey(Land land) {
    // Counted from Land::home, which gives z1; the land with the next value gives z2.
    return "z" + std::to_string(static_cast<int>(land) - static_cast<int>(Land::home) + 1);
}

int levelFor(Land land) {
    const auto* row = LandRow::get(static_cast<int>(land));
    // A land without a row needs level 0, so its level holds nobody back.
    return row ? row->unlock_level : 0;
}

}  // namespace

TileMgr::TileMgr()
    : listening_(ServerMessages::getInstance().listen(
          *this, {{"zone_all_unlock_resp", &TileMgr::receiveLandBlockInfo},
                  {"zone_unlock_resp", &TileMgr::receiveUnlockFromServer}})) {}

void TileMgr::begin(const engine::TileMap& map, const std::string& player_id, engine::Random& random) {
    map_size_ = {map.width, map.height};
    tile_size_ = {static_cast<float>(map.tileWidth), static_cast<float>(map.tileHeight)};
    random_ = &random;
    layGround(tiles_, map);
    for (const engine::MapObject& object : neededGroup(map, "plotunlock").objects) {
        // The name of an object ends in the number of its land: plotunlock_3 marks the land whose
        // value is 3. Other names are passed over.
        const auto land = std::ranges::find_if(every_land, [&](Land land) {
            return object.name == "plotunlock_" + std::to_string(static_cast<int>(land));
        });
        if (land != every_land.end()) plot_tiles_[*land] = tilesOf(object, map).start;
    }
    plotLocksChanged();
    ServerLink::getInstance().send("zone_all_unlock", {{"pid", player_id}});
}

void TileMgr::clean() {
    // The level stays, as it belongs to the player's own hospital and not to the one on show.
    // plot_tiles_ has to be empty before the signal, so that whoever draws the locks anew finds
    // none.
    opened_.clear();
    unlocked_.clear();
    plot_tiles_.clear();
    plotLocksChanged();
}

engine::Point TileMgr::tileToPixel(Tile tile) const {
    // With a map 10 tiles wide and tiles of 100 by 50, tile (3, 1) has its middle at x = 100 * 12
    // / 2 = 600 and y = 50 * 5 / 2 = 125. The + 1 leads from the upper corner of the diamond to
    // its middle.
    return {tile_size_.width * static_cast<float>(map_size_.x + tile.x - tile.y) / 2,
            tile_size_.height * static_cast<float>(tile.x + tile.y + 1) / 2};
}

Tile TileMgr::positionToTile(engine::Point position) const {
    if (map_size_ == Tile{}) return {};
    const float x = position.x / tile_size_.width, y = position.y / tile_size_.height;
    const float half = static_cast<float>(map_size_.x) / 2;
    // Undoes tileToPixel: (600, 125) gives x = 6, y = 2.5, half = 5, thus 3.5 and 1.5, which is
    // tile (3, 1). A plain cast would round -0.5 up to 0 and count a point just outside the grid
    // as inside; floor makes it -1.
    return {static_cast<int>(std::floor(x + y - half)), static_cast<int>(std::floor(y - x + half))};
}

engine::Point TileMgr::posInMap(engine::Point screen, engine::Point map_position) const {
    const engine::Point middle = {static_cast<float>(map_size_.x) * tile_size_.width / 2,
                                  static_cast<float>(map_size_.y) * tile_size_.height / 2};
    // Dividing by the scale undoes the zoom: at a MapScale of 2, a finger 100 points right of
    // map_position is 50 points right of the map's middle.
    return middle + (screen - map_position) * (1 / app().MapScale);
}

Tile TileMgr::pixelToTile(engine::Point screen, engine::Point map_position) const {
    return positionToTile(posInMap(screen, map_position));
}

TileType TileMgr::getObjectTypeAtTile(Tile tile) const {
    return tiles_.getTileType(tile);
}

int TileMgr::getZOrder(Tile tile) const {
    return Tiles::getZorder(tile);
}

Land TileMgr::getLandAt(Tile tile) const {
    if (!tiles_.contains(tile))
        logError("ERROR: TileMgr:GetLandBlockIDInTile() wrong parameters x: " + std::to_string(tile.x) +
                 " y: " + std::to_string(tile.y));
    return tiles_.getLandID(tile);
}

bool TileMgr::isTileAvailable(Tile tile) const {
    const TileInfo info = tiles_.getTileInfo(tile);
    return info.landBlock != Land::none && !info.isLocked && isWalkable(info.objectType);
}

std::optional<Tile> TileMgr::getAvailablePosRandom() {
    if (opened_.empty()) return std::nullopt;
    // The land is drawn before the tile, so a large land doesn't weigh more than a small one. A
    // land that the player has unlocked since the last full answer isn't in opened_ and takes no
    // part.
    const Land land = random_->oneOf(opened_);
    TilePath free;
    for (const Tile tile : tiles_.area()) {
        if (tiles_.getLandID(tile) == land && isTileAvailable(tile)) free.push_back(tile);
    }
    // Only the drawn land is searched: when it is full there is no tile, even if another land has
    // room.
    if (free.empty()) return std::nullopt;
    return random_->oneOf(free);
}

std::vector<TileMgr::PlotLock> TileMgr::plotLocks() const {
    std::vector<PlotLock> locks;
    for (const auto& [land, tile] : plot_tiles_) {
        if (!std::ranges::count(unlocked_, land))
            locks.push_back({land, tile, app().isMyCity && levelFor(land) <= level_});
    }
    return locks;
}

TileMgr::PlotTap TileMgr::tapPlotLock(Land land) const {
    // Editing is asked first, so it gives its answer whoever owns the hospital.
    if (app().isModify) return PlotTap::editing;
    if (!app().isMyCity) return PlotTap::nothing;
    // The same comparison as in plotLocks: a lock drawn as ready leads to unlock, unless the
    // layout is being edited.
    return level_ < levelFor(land) ? PlotTap::level_too_low : PlotTap::unlock;
}

void TileMgr::receivedLevelUpFromHospital(int level) {
    level_ = level;
    plotLocksChanged();
}

// All lands at once: this is how it is from now on, whatever an answer for another hospital said that came
// late.
void TileMgr::receiveLandBlockInfo(const Value& zones) {
    opened_.clear();
    unlocked_.clear();
    for (const Land land : every_land) {
        // Locked first, or a land that an earlier answer had opened would stay open.
        tiles_.lockLand(land);
        if (zones[zoneKey(land)].integer() == 0) continue;
        opened_.push_back(land);
        unlockOneBlock(land);
    }
    plotLocksChanged();
}

void TileMgr::receiveUnlockFromServer(const Value& message) {
    // An answer without a land is a refusal: the player is told and no land changes.
    if (!message["z_id"].exists()) return toast(refused);
    // The braces take any number, so the land has to be checked before it reaches tiles_.
    const Land land{message["z_id"].whole()};
    if (!std::ranges::count(every_land, land))
        return logError("the server unlocked a land that does not exist: " + message["z_id"].text());
    // A repeated message would list the land twice and announce it again.
    if (std::ranges::count(unlocked_, land)) return;
    unlockOneBlock(land);
    plotLocksChanged();
    landUnlocked(land);
}

void TileMgr::unlockOneBlock(Land land) {
    tiles_.unlockLand(land);
    unlocked_.push_back(land);
}
