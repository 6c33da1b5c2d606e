/*
 * Owns the rooms of the hospital on show and passes loading, countdowns and camera moves on to
 * them. Loading is a chain: begin() asks for the wallpapers, their answer asks for the rooms,
 * load() queues the readable records and loadNext() takes one a frame, through create() unless it
 * is stored. A room is held in placed_, building_ or preplaced_, or is the one in new_, while the
 * warehouse has bare records in stored_. Other code names a room by its id, which find() looks up
 * in all but the warehouse. clean() stops the loading and empties all of these.
 */
#include "app/rooms/room_mgr.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/leaving.h"
#include "app/map/first_land.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_kinds.h"
#include "app/server_link.h"
#include "data/map/doorways.h"
#include "data/map/tile_in.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

// Nothing when something is missing without which no room can stand.
std::optional<RoomRecord> readRecord(const Value& record) {
    const auto start = tileIn(record["x"], record["y"]);
    RoomRecord room{.t = record["t"].whole(),
                    .start = start.value_or(Tile()),
                    .d = sideOf(record["d"].bytes()),
                    .l = std::clamp(record["l"].whole(), 0, RoomLevelRow::top_level),
                    .w = record["w"].whole(),
                    .cd = record["cd"].whole(),
                    .stored = record["il"].text() == "1"};
    if (!room.w) room.w = WallpaperRow::of_new_rooms;
    if (room.t == rescuer_room) room.d = Side::none;
    // Kept apart from 0: a u_cd of 0 is an upgrade with no time left, and create() still starts
    // its countdown; without the field there is no upgrade.
    if (record["u_cd"].exists()) room.u_cd = record["u_cd"].whole();
    // A running construction outweighs the mark for the warehouse, so such a record needs a place
    // as well.
    if (room.cd > 0) room.stored = false;
    // A room that stands needs a tile and a door, the rescuer room just the tile; a stored one
    // needs neither.
    const bool placed = start && (room.t == rescuer_room || room.d != Side::none);
    if (!room.t || (!placed && !room.stored)) return std::nullopt;
    return room;
}

// Nobody can build over another room, or beside the land.
bool isFree(TileRect footprint) {
    const Tiles& ground = Tiles::getInstance();
    for (const Tile tile : footprint) {
        const TileType type = ground.getTileType(tile);
        if (type == TileType::none || type == TileType::room) return false;
    }
    return true;
}

}  // namespace

RoomMgr::RoomMgr() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {
                   {"get_build_wall_resp", &RoomMgr::onBuildWall},
                   {"build_info_resp", &RoomMgr::onBuildInfo},
                   {"get_person_build_resp", &RoomMgr::onPersonBuild},
                   {"build_create_resp", &RoomMgr::onBuildCreate},
                   {"build_active_resp", &RoomMgr::onBuildActive},
                   {"build_killcd_resp", &RoomMgr::onBuildHurried},
                   {"build_remove_resp", &RoomMgr::onBuildRemove},
                   {"build_update_resp", &RoomMgr::onBuildUpdate},
                   {"build_upgrade_resp", &RoomMgr::onBuildUpgrade},
                   {"build_upgrade_finished_resp", &RoomMgr::onBuildUpgradeFinished},
                   {"build_upgrade_cd_resp", &RoomMgr::onBuildUpgradeCountdown},
                   {"build_upgrade_cancel_resp", &RoomMgr::onBuildUpgradeCancel},
                   {"buy_build_wall_resp", &RoomMgr::onBuyBuildWall},
                   {"room_gift_resp", &RoomMgr::onRoomGift},
               });
    // An upgrade is ordered while the room is in placed_, and leftByPlayer() does nothing where
    // none is.
    leaving_ = Leaving::getInstance().begins.listen([this] {
        for (const auto& [id, room] : placed_) room->leftByPlayer();
    });
}

// --- Loading

// The rooms follow once it is known what their walls can look like.
void RoomMgr::begin() {
    ServerLink::getInstance().send("get_build_wall");
}

void RoomMgr::requestOtherConstructsList(const std::string& player_id) {
    ServerLink::getInstance().send("get_person_build", {{"ppid", player_id}});
}

void RoomMgr::onBuildWall(const Value& answer) {
    wallpapers_.clear();
    for (const auto& [wallpaper, owned] : unserialize(answer["rs"])) {
        if (owned.text() == "1") wallpapers_.push_back(wallpaper.whole());
    }
    ServerLink::getInstance().send("build_info");
}

// It waits in the warehouse.
void RoomMgr::onRoomGift(const Value& message) {
    const std::string id = message["id"].text();
    if (app().isMyCity) stored_[id] = {id, message["tp"].whole()};
}

// A list that comes after the player has gone to another hospital is too late.
void RoomMgr::onBuildInfo(const Value& answer) {
    if (app().isMyCity) load(unserialize(answer["rs"]));
}

void RoomMgr::onPersonBuild(const Value& answer) {
    if (!app().isMyCity) load(unserialize(answer["rs"]));
}

void RoomMgr::load(const Value& list) {
    const bool own = app().isMyCity;
    queue_.clear();
    next_ = 0;
    for (const auto& [id, record] : list) {
        // What others have in their warehouse or under construction is nobody's business.
        if (!own && record["i"].text() != "0") continue;
        if (auto room = readRecord(record)) {
            // Without countdowns create() puts these rooms straight into placed_ and leaves
            // Builders alone, which keeps count for the player's own hospital.
            if (!own) room->cd = 0, room->u_cd.reset();
            queue_.emplace_back(id.text(), *room);
        } else {
            logError("room " + id.text() + " can't be read: " + serialize(record));
        }
    }
    loading_ = engine::scheduler().everyFrame([this](double) { loadNext(); });
}

void RoomMgr::loadNext() {
    // The end is noticed one frame after the last record: three records take four calls, an empty
    // list one.
    if (next_ == queue_.size()) return loaded();
    const auto& [id, record] = queue_[next_++];
    // A room that is already there is left as it is; a stored one is simply written again.
    if (find(id)) return;
    if (record.stored) {
        stored_[id] = {id, record.t, record.w};
    } else {
        create(id, record);
    }
}

void RoomMgr::create(const std::string& id, const RoomRecord& record) {
    const RoomTypeRow* const row = RoomTypeRow::get(record.t);
    // A type without a row skips this test and is turned down by makeRoom(), which writes its own
    // line in the log.
    if (row && !isFree({record.start, {row->building_x, row->building_y}}))
        return logError("room " + id + " stands where it can't");
    auto room = makeRoom({record.t, record.l, record.w, record.d, !app().isMyCity});
    if (!room) return;
    room->setRoomId(id);
    room->begin(record);
    if (record.cd > 0) {
        room->startCountdown(CountdownKind::build, record.cd);
        // Moving the pointer leaves the Room itself where it is, so the panel that
        // startCountdown() tied to it still calls the right one.
        building_[id] = std::move(room);
        Builders::getInstance().isAt(id, CountdownKind::build);
        return;
    }
    Room& built = join(std::move(room));
    if (!app().isMyCity) return built.setLevelInfoVisible(true);
    if (!record.u_cd) return;
    built.startCountdown(CountdownKind::upgrade, *record.u_cd);
    Builders::getInstance().isAt(id, CountdownKind::upgrade);
}

void RoomMgr::loaded() {
    loading_.end();
    queue_.clear();
    all_created_ = true;
    ready();
    if (!app().isMyCity) return;
    countRooms();
}

void RoomMgr::clean() {
    // The frame tasks end first, or they would go on with lists that are being emptied.
    loading_.end();
    packing_.end();
    all_created_ = false;
    queue_.clear();
    Builders::getInstance().releaseAll();
    for (Rooms* rooms : {&placed_, &building_, &preplaced_}) {
        // The member is emptied before its rooms leave, so whatever leave() sets off no longer
        // gets them from find().
        for (auto& [id, room] : std::exchange(*rooms, {})) leave(std::move(room));
    }
    dropNew();
    stored_.clear();
    wallpapers_.clear();
    panel_shown_.clear();
    // Holds a createRoom() or upgrade() meant for the hospital just cleared, so it must not
    // outlive it.
    waits_for_builder_ = nullptr;
}

// --- Coming and going

Room& RoomMgr::join(std::unique_ptr<Room> room) {
    const std::string id = room->getRoomId();
    return *(placed_[id] = std::move(room));
}

// Also one whose place the layout editor has not confirmed yet.
void RoomMgr::lose(const std::string& room_id) {
    // Rooms under construction are not looked for; an id in neither list changes nothing.
    for (Rooms* rooms : {&placed_, &preplaced_}) {
        if (auto lost = rooms->extract(room_id)) leave(std::move(lost.mapped()));
    }
}

void RoomMgr::countRooms() {
    roomsChanged();
}

// --- Which rooms there are

Room* RoomMgr::find(const std::string& room_id) const {
    // A new room may not have an id yet; without this test an empty id would match it below.
    if (room_id.empty()) return nullptr;
    for (const Rooms* rooms : {&placed_, &building_, &preplaced_}) {
        if (const auto found = rooms->find(room_id); found != rooms->end()) return found->second.get();
    }
    return new_ && new_->getRoomId() == room_id ? new_.get() : nullptr;
}

int RoomMgr::getRoomCountByType(int type) const {
    const auto same = [&](const auto& entry) { return entry.second->getRoomType() == type; };
    // Two placed, one under construction and one in the warehouse make 4. Those in new_ and
    // preplaced_ are not counted.
    return static_cast<int>(
        std::ranges::count_if(placed_, same) + std::ranges::count_if(building_, same) +
        std::ranges::count_if(stored_, [&](const auto& entry) { return entry.second.tp == type; }));
}

// Gives the id of the room, or an empty string where none stands, which find() in turn answers
// with null.
std::string RoomMgr::isPointInRoom(Tile tile) const {
    for (const Rooms* rooms : {&placed_, &building_}) {
        for (const auto& [id, room] : *rooms) {
            if (room->isPointInRoom(tile)) return id;
        }
    }
    return "";
}

// getType(), getLevel() and getCD() give 0 for an id that find() doesn't know, so 0 from getCD()
// need not mean that a countdown has ended.
int RoomMgr::getType(const std::string& room_id) {
    const Room* const room = find(room_id);
    return room ? room->getRoomType() : 0;
}

int RoomMgr::getLevel(const std::string& room_id) {
    const Room* const room = find(room_id);
    return room ? room->getRoomLevel() : 0;
}

int RoomMgr::getCD(const std::string& room_id) {
    const Room* const room = find(room_id);
    return room ? room->getSecondsLeft() : 0;
}

void RoomMgr::updateCD(const std::string& room_id, int seconds) {
    if (Room* const room = find(room_id)) room->updateCountdown(seconds);
}

// Only asks: Room::hurry() sends the request and leaves the countdown running.
void RoomMgr::killCD(const std::string& room_id) {
    if (Room* const room = find(room_id)) room->hurry();
}

// --- Around the rooms

bool RoomMgr::isPlacing() const {
    // Looks at placed_ but not at preplaced_, so a room on its way from the tray doesn't count
    // here, though heldRoom() finds it.
    return new_ || std::ranges::any_of(placed_, [](const auto& entry) { return entry.second->isMoving(); });
}

const Room* RoomMgr::heldRoom() const {
    if (new_) return new_.get();
    for (const auto* const rooms : {&placed_, &preplaced_}) {
        for (const auto& [id, room] : *rooms) {
            if (room->isMoving()) return room.get();
        }
    }
    return nullptr;
}

const engine::Node* RoomMgr::held() const {
    const Room* const room = heldRoom();
    return room ? &room->view() : nullptr;
}

int RoomMgr::request() const {
    const Room* const room = heldRoom();
    return room ? room->request() : Hand::Owner::request();
}

void RoomMgr::putBack() {
    for (const auto& [id, room] : placed_) room->putBack();
}

void RoomMgr::showPanel(const std::string& room_id) {
    if (!find(room_id)) return;
    openPanel(room_id);
    for (const auto& [id, other] : placed_) other->setLevelInfoVisible(true);
}

void RoomMgr::hidePanel() {
    Things::hidePanel();
    // While isModify is set, and on a visit, the levels stay on show.
    if (app().isModify || !app().isMyCity) return;
    for (const auto& [id, room] : placed_) room->setLevelInfoVisible(false);
}

void RoomMgr::updateWalls(const std::string& room_id, int wallpaper) {
    if (Room* const room = find(room_id)) room->updateWalls(wallpaper);
}

void RoomMgr::showGuideSelectDoor() {
    if (new_) new_->hintAtDoor();
}

void RoomMgr::stopAllCureAni() {
    for (const auto& [id, room] : placed_) room->view().stopAllCureAni();
}

void RoomMgr::showAll(const engine::Node* with) const {
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!map || placed_.empty()) return;
    // Whoever waits before a door belongs to it.
    constexpr float walls = 90, lines = 70, far = 1e6f;
    const auto& tiles = TileMgr::getInstance();
    const engine::Size tile = tiles.getTileSize();
    // Starts inside out, so that the first include() sets all four edges.
    engine::Point low{far, far}, high{-far, -far};
    const auto include = [&](engine::Point from, engine::Point to) {
        low = {std::min(low.x, from.x), std::min(low.y, from.y)};
        high = {std::max(high.x, to.x), std::max(high.y, to.y)};
    };
    std::vector<engine::Point> floors;
    for (const auto& [id, room] : placed_) {
        const auto [start, size] = room->footprint();
        const engine::Point near = tiles.tileToPixel(start);
        const auto x = static_cast<float>(size.x), y = static_cast<float>(size.y);
        // near is the middle of the start tile, the lowest of the floor, and the rest spreads
        // upwards from it. Without the margins a floor of 3 by 2 tiles reaches one tile width to
        // the left, one and a half to the right, half a tile height down and two up.
        include({near.x - y * tile.width / 2 - lines, near.y - tile.height / 2 - lines / 2},
                {near.x + x * tile.width / 2 + lines, near.y + (x + y - 1) * tile.height / 2 + walls});
        // The point of each floor tile goes to clearestView(), while the box above sets what has
        // to be in sight.
        for (Tile one = start; one.x < start.x + size.x; ++one.x) {
            for (one.y = start.y; one.y < start.y + size.y; ++one.y) floors.push_back(tiles.tileToPixel(one));
        }
    }
    // This node may hang elsewhere in the tree, so its corners go by way of the screen into the
    // map's own coordinates.
    if (with) {
        include(map->toLocal(with->toScreen({})),
                map->toLocal(with->toScreen({with->size().width, with->size().height})));
    }
    MapMgr& camera = MapMgr::getInstance();
    camera.drawTo(camera.viewOf(camera.clearestView(first_land, floors),
                                {low.x, low.y, high.x - low.x, high.y - low.y}));
}
