#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/placing/things.h"
#include "app/rooms/room.h"
#include "data/rooms.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "net/interfaces/packed_items.h"

// A room in the warehouse.
struct StoredRoom {
    std::string id;
    int tp = 0;
    int w = WallpaperRow::of_new_rooms;
};

// All rooms of the hospital on show. It loads them, lets the player build, and hands every answer of the
// server to the room that it is about.
//
//     if (Room* room = RoomMgr::getInstance().find(id)) room->readyToUpgrade();
class RoomMgr final : public SessionModule<RoomMgr>, public Things<Room> {
 public:
    using Rooms = std::map<std::string, std::unique_ptr<Room>>;

    RoomMgr();

    // --- The hospital on show.

    // Asks for the own rooms.
    void begin();
    void requestOtherConstructsList(const std::string& player_id);
    bool isAllConstructionsCreated() const { return all_created_; }
    // Before another hospital comes on show.
    void clean();

    // --- Which rooms there are.

    // Any room on the map that the server knows, or null.
    Room* find(const std::string& room_id) const override;
    // Those that are built.
    const Rooms& getAllRooms() const { return placed_; }
    // Those that will work when their first countdown is over.
    const Rooms& underConstruction() const { return building_; }
    const std::map<std::string, StoredRoom>& getStoredBuildings() const { return stored_; }
    // Draws the map back until all of them are seen, and that thing on the map with them.
    void showAll(const engine::Node* with = nullptr) const;
    int placesTaken() const override { return static_cast<int>(stored_.size()); }
    // On the map, under construction and in the warehouse.
    int getRoomCountByType(int type) const;
    // The room that stands there; empty when none does.
    std::string isPointInRoom(Tile tile) const;

    // A room was built or upgraded, or all of them stand.
    engine::Signal<> roomsChanged;
    // A new room of this type is built.
    engine::Signal<int> roomOpened;
    // All rooms of the hospital on show stand, the own or another one: its people may come.
    engine::Signal<> ready;
    // The player has tapped a room. Whoever was to go there by that says so: then its buttons stay away.
    engine::Signal<const std::string&, bool& /*is meant for somebody*/> roomTapped;
    // Everybody has to leave a room: it is to be moved, upgraded or pulled down.
    engine::Signal<const std::string&> roomCleared;
    // The player ends somebody's intensive care.
    engine::Signal<const std::string&> careStopped;

    // --- What the player does.

    // Asks for whatever is missing, then lets the player place a room of this type.
    void createRoom(int type);
    // Whether there is a place for one more of this type, or would be if others made way.
    bool hasPlaceFor(int type) const;
    // Where there is none, the player hears what would make one.
    void offerPlaceFor(int type);
    // All builders are at work: offers to end one of their jobs for gems. `then` follows once somebody is
    // idle, unless the player thinks better of it.
    void offerBuilder(std::function<void()> then);
    // Asks for whatever is missing, then sends a room to its next level.
    void upgrade(const std::string& room_id);
    void loadFromStorage(const std::string& room_id);
    void updateWalls(const std::string& room_id, int wallpaper);
    // The tutorial points at a door of the new room.
    void showGuideSelectDoor();
    bool isPlacing() const override;
    const engine::Node* held() const override;
    int request() const override;
    void putBack() override;
    // Shows the buttons around a room, and closes all others.
    void showPanel(const std::string& room_id);
    void hidePanel() override;

    // --- For a new one that fits nowhere.

    std::vector<Movable> whoCanMove() const override;
    void standAt(const std::string& room_id, Tile start, Side door) override;
    void tellPlace(const std::string& room_id) const override;

    // --- A single room, by its id.

    int getType(const std::string& room_id);
    int getLevel(const std::string& room_id);
    // The coins that come back when it is pulled down.
    long long refundFor(const std::string& room_id);
    int getCD(const std::string& room_id);
    void updateCD(const std::string& room_id, int seconds);
    // Pays gems to end its countdown now.
    void killCD(const std::string& room_id);

    void stopAllCureAni();
    void forgetBuilder() { waits_for_builder_ = nullptr; }
    const std::vector<int>& getWallpapers() const { return wallpapers_; }

    // --- The layout editor: room_editor.cpp.

    // Busy: something is being built or upgraded. Unsettled: a room is being created or moved.
    enum class Readiness { ready, busy, unsettled };
    Readiness readiness() const;
    // Something is in the hand, or waits for its door.
    bool isMoving() const;
    bool isWaitingDoor() const;
    void visibleLevelInfo(bool visible);
    // Takes a room off the map into the editor's tray; without an id every room, one a frame.
    void pack(const std::string& room_id);
    void pack();
    // Tells the editor where a room stands, before that changes.
    void askForPacking(const std::string& room_id) const;
    // Before a room is moved or taken away; once it is in the tray.
    engine::Signal<const interfaces::PackedRoom&> rearranging, packed;
    // Whether the server has taken the layout that the player has made.
    engine::Signal<bool> layoutAnswered;
    // Back on the map, in the player's hand.
    void preplace(const interfaces::PackedRoom& room);
    // Tells the server where it stands now.
    void placed(const std::string& room_id, interfaces::LayoutPart part);
    void clearPreplaced(const interfaces::PackedRooms& rooms);
    void rebuild(const interfaces::PackedRooms& rooms);

 private:
    // --- Loading, a room a frame.

    void load(const Value& list);
    void loadNext();
    void loaded();
    void create(const std::string& id, const RoomRecord& record);
    // A room that is built joins the simulation, and leaves it.
    Room& join(std::unique_ptr<Room> room);
    void lose(const std::string& room_id);

    // --- Building.

    Room* pickUpNew(int type, int wallpaper);
    void fitsNowhere();
    Room* upgradable(const std::string& room_id) const;
    void built(const std::string& room_id);
    void announce(int room_type);
    bool endUpgrade(const Value& answer);
    void builderFreed();
    void countRooms();
    const Room* heldRoom() const;

    // --- The server's answers.

    void onBuildWall(const Value& answer);
    void onRoomGift(const Value& message);
    void onBuildInfo(const Value& answer);
    void onPersonBuild(const Value& answer);
    void onBuildCreate(const Value& answer);
    void onBuildActive(const Value& answer);
    void onBuildHurried(const Value& answer);
    void onBuildRemove(const Value& answer);
    void onBuildUpdate(const Value& answer);
    void onBuildUpgrade(const Value& answer);
    void onBuildUpgradeFinished(const Value& answer);
    void onBuildUpgradeCountdown(const Value& answer);
    void onBuildUpgradeCancel(const Value& answer);
    void onBuyBuildWall(const Value& answer);

    // Built, and under their first countdown.
    Rooms placed_, building_;
    std::map<std::string, StoredRoom> stored_;
    // What they have cost, as far as the server knows it.
    std::map<std::string, long long> costs_;
    std::vector<int> wallpapers_;
    std::function<void()> waits_for_builder_;

    std::vector<std::pair<std::string, RoomRecord>> queue_;
    std::size_t next_ = 0;
    bool all_created_ = false;
    engine::Registration loading_;

    // The layout editor's: on the map, and not yet confirmed.
    Rooms preplaced_;
    engine::Registration packing_;

    engine::Registration listening_, leaving_;
};
