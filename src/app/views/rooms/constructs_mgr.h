#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/views/rooms/room.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "net/interfaces/constructs_mgr.h"

// A room in the warehouse.
struct StoredRoom {
    std::string id;
    int tp = 0;
    int w = 480;
};

// All rooms of the hospital on show. It loads them, lets the player build, and hands every answer of the
// server to the room that it is about.
//
//     if (Room* room = ConstructsMgr::getInstance().find(id)) room->ReadyToUpgrade();
//
// Keep the id of a room, never the room: it may be gone a frame later.
class ConstructsMgr final : public SessionModule<ConstructsMgr>, public interfaces::ConstructsMgr {
 public:
    using Rooms = std::map<std::string, std::unique_ptr<Room>>;

    // --- The hospital on show.

    // Asks for the own rooms.
    void Init();
    void RequestOtherConstructsList(const std::string& player_id);
    bool IsAllConstructionsCreated() const { return all_created_; }
    // Before another hospital comes on show.
    void Clean();

    // --- Which rooms there are.

    // Any room on the map that the server knows, or null.
    Room* find(const std::string& room_id) const;
    // Those that are built.
    const Rooms& GetAllOfficeObject() const { return placed_; }
    // The simulation keeps this table, and what is in it.
    const std::shared_ptr<RoomInfoTable>& GetAllRoomInfo() const { return infos_; }
    const std::map<std::string, StoredRoom>& getStoragedBuildings() const { return stored_; }
    // On the map, under construction and in the warehouse.
    int getRoomCountByType(int type) const;
    // The room that stands there, or none.
    std::string IsPointInOffice(Tile tile) const;
    bool IsOfficeAvailable(const std::string& room_id) const;
    int getStudyRoomReserved() const { return study_rooms_; }

    // A room was built, or all of them stand.
    engine::Signal<> roomsChanged;
    // A countdown was paid for, and nothing else waited for its builder.
    engine::Signal<> cdFinished;

    // --- What the player does.

    // Asks for whatever is missing, then lets the player place a room of this type.
    void CreateNewConstruction(int type, bool no_cancel = false);
    void loadFromStorage(const std::string& room_id);
    void UpdateWalls(const std::string& room_id, int wallpaper);
    // The tutorial points at a door of the new room.
    void showGuideSelectDoor();
    // A room is being placed: meanwhile nothing else can be.
    bool isPlacing() const;
    // Closes what is open around a room.
    void hidePanel();

    // --- What the simulation tells the rooms.

    void OnPlayDoorOpenAni(const std::string& room_id);
    void CureAni(const std::string& room_id, bool on, int place);
    void stopAllCureAni();

    // --- The named interface.

    int getType(const std::string& room_id) override;
    int getLevel(const std::string& room_id) override;
    int getCD(const std::string& room_id) override;
    void updateCD(const std::string& room_id, int seconds) override;
    void killCD(int kind, const std::string& room_id) override;
    std::optional<interfaces::Nearest> getNearest(const std::string& room_id) override;
    void IfStaffEnterOffice(const std::string& room_id, bool inside) override;
    void IfPatientOut(const std::string& room_id) override;
    std::vector<int> getWallpapers() override;
    interfaces::Readiness isready() override;
    bool ismoving() override;
    bool isWaitingDoor() override;
    void visibleLevelInfo(bool visible) override;
    void pack(const std::string& room_id) override;
    void pack() override;
    bool packinfo(const std::string& room_id) override;
    void preplace(const interfaces::PackedRoom& room) override;
    void placed(const std::string& room_id) override;
    void clearPreplaced(const interfaces::PackedRooms& rooms) override;
    void rebuild(const interfaces::PackedRooms& rooms) override;
    void towarehouse(const interfaces::PackedRoom& room) override;

 private:
    Rooms placed_, building_;
    std::shared_ptr<RoomInfoTable> infos_ = std::make_shared<RoomInfoTable>();
    std::map<std::string, StoredRoom> stored_;
    // Follows the finger, from the build menu or out of the warehouse.
    std::unique_ptr<Room> new_;
    bool all_created_ = false;
    int study_rooms_ = 0;
};
