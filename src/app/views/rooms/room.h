#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "app/map/placing_drag.h"
#include "app/views/rooms/construct_cd.h"
#include "app/views/rooms/room_info.h"
#include "app/views/rooms/room_view.h"
#include "engine/registration.h"
#include "framework/tile.h"
#include "framework/value.h"

struct vexa_table_build;

// What the server tells of a room, in the list of a whole hospital.
struct RoomRecord {
    int t = 0;  // its type
    Tile start;
    Side d = Side::none;
    int l = 0;
    int w = 480;
    int cd = 0;               // seconds until it is built
    std::optional<int> u_cd;  // seconds until it is upgraded; 0 when that happened while nobody played
    bool stored = false;
};

enum class RoomStatus {
    creating,           // new, until the server has given it an id
    moving,             // lifted: first everybody leaves, then it follows the finger
    building,           // under its first countdown
    active,             // works
    removing,           // pulled down as soon as everybody has left
    choosingDoorNew,    // has its place, and waits for its door
    choosingDoorAgain,  // the same for a room that stood elsewhere or in the warehouse
    upgrading,          // from the moment when everybody is sent out
    storing,            // on its way into the warehouse
    loading,
    fromWarehouse,  // follows the finger
};

// A room on the map: its place, its door, what is done with it, and the picture that shows it. It sends its
// own requests; the answers come through ConstructsMgr, which owns all rooms and finds them by their ids.
//
// ConstructsCreator is a room of the player, Mortuary the one that has no door, and ConstructsOther a room
// that the player only looks at.
class Room {
 public:
    virtual ~Room();
    Room(const Room&) = delete;
    Room& operator=(const Room&) = delete;

    // --- How it comes onto the map.

    // Out of the build menu. `need_gem`: gems take the place of what is missing in money.
    void CreateNewOffice(bool need_gem, bool no_cancel);
    void loadFromStorage(const std::string& id);
    // As the server says that it stands.
    virtual void Init(const std::string& id, const RoomRecord& record);

    // --- What it is.

    const std::string& GetOfficeID() const { return id_; }
    void SetRoomID(const std::string& id);
    int GetOfficeType() const { return type_; }
    int GetRoomLevel() const { return view_->look().level; }
    void SetRoomLevel(int level);
    int GetWallType() const { return view_->look().wallpaper; }
    const vexa_table_build& row() const { return row_; }
    RoomLook look() const { return view_->look(); }

    RoomStatus GetConstructionStatus() const { return status_; }
    // Out of service for a while: nobody is sent there. Others set it.
    bool GetAdditionalStatus() const { return additional_status_; }
    void SetAdditionalStatus(bool out_of_service) { additional_status_ = out_of_service; }

    // --- Where it is. Tiles of the map, but for the last two, which count from the room's own (0, 0), with
    // points on its floor.

    Tile GetOfficeTilePos() const { return begin_tile_; }
    TileRect footprint() const { return {begin_tile_, size_}; }
    Land GetLandblock() const;
    Side GetOfficeDoor() const { return info_->door; }
    bool IsPointInOffice(Tile tile) const { return footprint().contains(tile); }
    engine::Point TileToPos(Tile tile) const;
    Tile PosToTile(engine::Point position) const;

    const std::shared_ptr<RoomInfo>& GetRoomInfo() const { return info_; }
    RoomView& view() const { return *view_; }

    // --- What the player does with it.

    // Everybody has to leave first: the registry's IfPatientOut says when they have.
    void EnabledMoving();
    void ReadyToUpgrade();
    void IfPatientOut();
    void UpdateWalls(int wallpaper);
    void setOperationPanelVisible(bool visible);
    void setLevelInfoVisible(bool visible);
    // The tutorial points at a door, and takes it for the player after a while.
    void visibleGuideSelectDoor(bool visible);

    // --- Its countdown.

    int GetCDTime() const;
    void StartCDProgressing(CountdownKind kind, int seconds);
    void UpdateCD(int seconds);
    void setCDPanelVisible(bool visible);
    // Opens the window that ends it early, and pays for that.
    void OnKillCD();
    void KillCD();

    // --- What the server answered.

    void built();
    void upgraded(int level);
    // It works, or works again.
    void settle();
    // Back to where the player can do something with it.
    void refused();

    // --- What the simulation tells it.

    void IfStaffEnterOffice(bool entered);
    void showIcuStop(int bed, const std::string& patient_id, bool shown);

 protected:
    Room(const vexa_table_build& row, const RoomLook& look, Tile size);

    // --- Where the kinds differ.

    // A tap on a room that works.
    virtual void tapped() = 0;
    // The player, or the server, is content with its place: what follows before it stands there.
    virtual void chooseDoor() = 0;

 private:
    const vexa_table_build& row_;
    const int type_;
    const Tile size_;
    std::string id_;
    std::shared_ptr<RoomInfo> info_;
    engine::Handle<RoomView> view_;
    RoomStatus status_ = RoomStatus::loading;
    Tile begin_tile_;
    // Its floor on the map, and the tiles before its door: held as long as these last.
    engine::Registration footprint_, door_front_;
    bool need_gem_ = false, additional_status_ = false, staff_off_ = true;
    PlacingDrag drag_;
    engine::Handle<ConstructCD> countdown_;
};
