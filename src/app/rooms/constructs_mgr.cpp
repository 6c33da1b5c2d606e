/*
 * Holds the rooms of the hospital on screen, from the server's list until the player goes
 * elsewhere. Init asks for the wallpapers, their answer asks for the rooms, load turns the list
 * into a queue, and loadNext works off one entry a frame until loaded reports the end. A room with
 * a running build countdown is owned by building_, a finished one by placed_, one that the layout
 * editor stages by preplaced_, and the one in hand by new_; stored_ has mere records without a
 * Room. Most other methods go through find, which looks at all four owners. Clean empties
 * everything.
 */
#include "app/rooms/constructs_mgr.h"

#include <algorithm>

#include "app/app.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/net_sock.h"
#include "app/rooms/room_kinds.h"
#include "app/rooms/worker.h"
#include "data/map/doorways.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/events.h"
#include "net/interfaces.h"
#include "net/protoagent.h"

namespace {

constexpr int first_wallpaper = 480;

// Nothing when something is missing without which no room can stand.
std::optional<RoomRecord> readRecord(const Value& record) {
    // The level is forced into 0 to top_level, so a record with a higher one still gives a room,
    // at the top level.
    RoomRecord room{.t = record["t"].whole(),
                    .start = {record["x"].whole(), record["y"].whole()},
                    .d = sideOf(record["d"].bytes()),
                    .l = std::clamp(record["l"].whole(), 0, vexa_table_buildup::top_level),
                    .w = record["w"].whole(),
                    .cd = record["cd"].whole(),
                    .stored = record["il"].text() == "1"};
    if (!room.w) room.w = first_wallpaper;
    // A rescuer_room has no door whatever its record says, and the test for a place below
    // therefore asks for none.
    if (room.t == rescuer_room) room.d = Side::none;
    if (record["u_cd"].exists()) room.u_cd = record["u_cd"].whole();
    // A running build countdown outweighs the mark for the warehouse: otherwise loadNext would put
    // the room into stored_ and its countdown would be lost.
    if (room.cd > 0) room.stored = false;
    const bool placed =
        record["x"].exists() && record["y"].exists() && (room.t == rescuer_room || room.d != Side::none);
    // A record with x and y but no door side is dropped when "il" is "0", yet kept when it is "1",
    // because a room in the warehouse needs no place. Without a type neither helps.
    if (!room.t || (!placed && !room.stored)) return std::nullopt;
    return room;
}

// Nobody can build over another room, or beside the land.
bool isFree(TileRect footprint) {
    const tiles& ground = tiles::getInstance();
    // One bad tile is enough to refuse the whole footprint. Types other than none and room let it
    // pass.
    for (const Tile tile : footprint) {
        const TileType type = ground.getTileType(tile);
        if (type == TileType::none || type == TileType::room) return false;
    }
    return true;
}

}  // namespace

ConstructsMgr::ConstructsMgr() {
    interface_ = EventDelegate::registerInterface<interfaces::ConstructsMgr>(*this);
    listening_ = protoagent::getInstance().listen(
        *this, {
                   {"get_build_wall_resp", &ConstructsMgr::get_build_wall_resp},
                   {"build_info_resp", &ConstructsMgr::build_info_resp},
                   {"get_person_build_resp", &ConstructsMgr::get_person_build_resp},
                   {"build_create_resp", &ConstructsMgr::build_create_resp},
                   {"build_active_resp", &ConstructsMgr::build_active_resp},
                   {"build_killcd_resp", &ConstructsMgr::build_killcd_resp},
                   {"build_remove_resp", &ConstructsMgr::build_remove_resp},
                   {"build_update_resp", &ConstructsMgr::build_update_resp},
                   {"build_upgrade_resp", &ConstructsMgr::build_upgrade_resp},
                   {"build_upgrade_finished_resp", &ConstructsMgr::build_upgrade_finished_resp},
                   {"build_upgrade_cd_resp", &ConstructsMgr::build_upgrade_cd_resp},
                   {"build_upgrade_cancel_resp", &ConstructsMgr::build_upgrade_cancel_resp},
                   {"buy_build_wall_resp", &ConstructsMgr::buy_build_wall_resp},
                   {"room_gift_resp", &ConstructsMgr::room_gift_resp},
               });
}

// --- Loading

// The rooms follow once it is known what their walls can look like.
void ConstructsMgr::Init() {
    net_sock::getInstance().send("get_build_wall");
}

void ConstructsMgr::RequestOtherConstructsList(const std::string& player_id) {
    net_sock::getInstance().send("get_person_build", {{"ppid", player_id}});
}

void ConstructsMgr::get_build_wall_resp(const Value& answer) {
    // Emptied first, so that a repeated answer replaces the list instead of doubling it. Entries
    // that aren't "1" are left out.
    wallpapers_.clear();
    for (const auto& [wallpaper, owned] : unserialize(answer["rs"])) {
        if (owned.text() == "1") wallpapers_.push_back(wallpaper.whole());
    }
    net_sock::getInstance().send("build_info");
}

// It waits in the warehouse.
void ConstructsMgr::room_gift_resp(const Value& message) {
    const std::string id = message["id"].text();
    if (app().isMyCity) stored_[id] = {id, message["tp"].whole()};
}

// A list that comes after the player has gone to another hospital is too late.
void ConstructsMgr::build_info_resp(const Value& answer) {
    if (app().isMyCity) load(unserialize(answer["rs"]));
}

void ConstructsMgr::get_person_build_resp(const Value& answer) {
    if (!app().isMyCity) load(unserialize(answer["rs"]));
}

void ConstructsMgr::load(const Value& list) {
    const bool own = app().isMyCity;
    // A new list replaces what is still queued from an earlier one. Rooms that were already
    // created stay, and loadNext passes over their ids.
    queue_.clear();
    next_ = 0;
    for (const auto& [id, record] : list) {
        // What others have in their warehouse or under construction is nobody's business.
        if (!own && record["i"].text() != "0") continue;
        if (auto room = readRecord(record)) {
            // Without countdowns create puts the room straight into placed_ and asks for no
            // builder, as the worker serves only the player's own hospital here.
            if (!own) room->cd = 0, room->u_cd.reset();
            queue_.emplace_back(id.text(), *room);
        } else {
            logError("room " + id.text() + " can't be read: " + serialize(record));
        }
    }
    loading_ = engine::scheduler().everyFrame([this](double) { loadNext(); });
}

void ConstructsMgr::loadNext() {
    // The end is noticed a frame after the last entry: three records take three frames, and the
    // fourth calls loaded.
    if (next_ == queue_.size()) return loaded();
    // Both names refer into queue_, so nothing called from here on may clear it before create has
    // returned.
    const auto& [id, record] = queue_[next_++];
    if (find(id)) return;
    if (record.stored) {
        stored_[id] = {id, record.t, record.w};
    } else {
        create(id, record);
    }
}

void ConstructsMgr::create(const std::string& id, const RoomRecord& record) {
    // The ground is tested before the room is made. A type without a row has no known size and
    // skips the test; a room that fails it is logged and left out, while the rest of the list goes
    // on.
    const vexa_table_build* const row = vexa_table_build::get_data(record.t);
    if (row && !isFree({record.start, {row->building_x, row->building_y}}))
        return logError("room " + id + " stands where it can't");
    auto room = makeRoom({record.t, record.l, record.w, record.d, !app().isMyCity});
    if (!room) return;
    room->SetRoomID(id);
    room->Init(record);
    // Only a build countdown above 0 leads to building_, and the return then leaves u_cd unread: a
    // room can't be built and upgraded at once.
    if (record.cd > 0) {
        room->StartCDProgressing(CountdownKind::build, record.cd);
        building_[id] = std::move(room);
        if (!worker::getInstance().begin(id, CountdownKind::build))
            logError("room " + id + " has no builder");
        return;
    }
    Room& built = join(std::move(room));
    if (!app().isMyCity) return built.setLevelInfoVisible(true);
    // Here it counts whether the value was sent, not how large it is: a u_cd of 0 still starts an
    // upgrade countdown, which then is over at once.
    if (!record.u_cd) return;
    built.StartCDProgressing(CountdownKind::upgrade, *record.u_cd);
    if (!worker::getInstance().begin(id, CountdownKind::upgrade)) logError("room " + id + " has no builder");
}

void ConstructsMgr::loaded() {
    loading_.end();
    queue_.clear();
    // Set before ready is called, so that whoever is told finds the loading finished.
    all_created_ = true;
    ready();
    if (!app().isMyCity) return;
    countRooms();
}

void ConstructsMgr::Clean() {
    // The work of each frame ends first, or loadNext and pack could go on with rooms that are
    // being cleared away.
    loading_.end();
    packing_.end();
    all_created_ = false;
    queue_.clear();
    worker::getInstance().releaseAll();
    for (Rooms* rooms : {&placed_, &building_, &preplaced_}) {
        // Each map is emptied before its rooms leave, so find can't hand out a room that is
        // already going.
        for (auto& [id, room] : std::exchange(*rooms, {})) leave(std::move(room));
    }
    dropNew();
    stored_.clear();
    wallpapers_.clear();
    panel_shown_.clear();
    waits_for_builder_ = nullptr;
}

// --- Coming and going

Room& ConstructsMgr::join(std::unique_ptr<Room> room) {
    // The id is copied before the room is moved into the map. The reference returned stays good
    // while placed_ owns the room, since the map holds a pointer to it; a room already there under
    // the same id is replaced.
    const std::string id = room->GetOfficeID();
    return *(placed_[id] = std::move(room));
}

// Also one whose place the layout editor has not confirmed yet.
void ConstructsMgr::lose(const std::string& room_id) {
    // building_ is left out, so a room still under construction is not lost this way.
    for (Rooms* rooms : {&placed_, &preplaced_}) {
        if (auto lost = rooms->extract(room_id)) leave(std::move(lost.mapped()));
    }
}

void ConstructsMgr::countRooms() {
    roomsChanged();
}

// --- Which rooms there are

Room* ConstructsMgr::find(const std::string& room_id) const {
    // A new room may not have its id yet, and an empty one would then match it at the end.
    if (room_id.empty()) return nullptr;
    for (const Rooms* rooms : {&placed_, &building_, &preplaced_}) {
        if (const auto found = rooms->find(room_id); found != rooms->end()) return found->second.get();
    }
    return new_ && new_->GetOfficeID() == room_id ? new_.get() : nullptr;
}

// Two rooms placed, one being built and one in the warehouse make four, and CreateNewConstruction
// takes its price from that number. The room in hand and those in preplaced_ don't count.
int ConstructsMgr::getRoomCountByType(int type) const {
    const auto same = [&](const auto& entry) { return entry.second->GetOfficeType() == type; };
    return static_cast<int>(
        std::ranges::count_if(placed_, same) + std::ranges::count_if(building_, same) +
        std::ranges::count_if(stored_, [&](const auto& entry) { return entry.second.tp == type; }));
}

std::string ConstructsMgr::IsPointInOffice(Tile tile) const {
    for (const Rooms* rooms : {&placed_, &building_}) {
        for (const auto& [id, room] : *rooms) {
            if (room->IsPointInOffice(tile)) return id;
        }
    }
    return "";
}

// An unknown id gives 0 here, as it does in getLevel and getCD; a 0 from getCD therefore doesn't
// prove that the room exists.
int ConstructsMgr::getType(const std::string& room_id) {
    const Room* const room = find(room_id);
    return room ? room->GetOfficeType() : 0;
}

int ConstructsMgr::getLevel(const std::string& room_id) {
    const Room* const room = find(room_id);
    return room ? room->GetRoomLevel() : 0;
}

int ConstructsMgr::getCD(const std::string& room_id) {
    const Room* const room = find(room_id);
    return room ? room->GetCDTime() : 0;
}

void ConstructsMgr::updateCD(const std::string& room_id, int seconds) {
    if (Room* const room = find(room_id)) room->UpdateCD(seconds);
}

void ConstructsMgr::killCD(const std::string& room_id) {
    if (Room* const room = find(room_id)) room->KillCD();
}

// --- Around the rooms

bool ConstructsMgr::isPlacing() const {
    return new_ || std::ranges::any_of(placed_, [](const auto& entry) { return entry.second->isMoving(); });
}

const engine::Node* ConstructsMgr::held() const {
    // The new room goes first; otherwise it is the first one found moving, among the placed rooms
    // and then among the staged ones.
    if (new_) return &new_->view();
    for (const auto* const rooms : {&placed_, &preplaced_}) {
        for (const auto& [id, room] : *rooms) {
            if (room->isMoving()) return &room->view();
        }
    }
    return nullptr;
}

void ConstructsMgr::showPanel(const std::string& room_id) {
    if (!find(room_id)) return;
    openPanel(room_id);
    for (const auto& [id, other] : placed_) other->setLevelInfoVisible(true);
}

void ConstructsMgr::hidePanel() {
    Things::hidePanel();
    // In the layout editor and in other players' hospitals the levels are shown all the time, so
    // closing a panel must not hide them.
    if (app().isModify || !app().isMyCity) return;
    for (const auto& [id, room] : placed_) room->setLevelInfoVisible(false);
}

void ConstructsMgr::UpdateWalls(const std::string& room_id, int wallpaper) {
    if (Room* const room = find(room_id)) room->UpdateWalls(wallpaper);
}

void ConstructsMgr::showGuideSelectDoor() {
    if (new_) new_->visibleGuideSelectDoor(true);
}

void ConstructsMgr::stopAllCureAni() {
    for (const auto& [id, room] : placed_) room->view().stopAllCureAni();
}
