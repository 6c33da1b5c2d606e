#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/map/tile.h"
#include "net/interfaces/packed_items.h"

namespace interfaces {

struct Nearest {
    std::string room_id;
    Tile start;
    double distance = 0;
};

// Busy: something is being built or upgraded. Unsettled: a room is being created or moved.
enum class Readiness { ready, busy, unsettled };

// The rooms of the hospital on show, by their ids.
class ConstructsMgr {
 public:
    virtual int getType(const std::string& room_id) = 0;
    virtual int getLevel(const std::string& room_id) = 0;
    // The seconds until a room is built or upgraded.
    virtual int getCD(const std::string& room_id) = 0;
    virtual void updateCD(const std::string& room_id, int seconds) = 0;
    // Pays gems to end an upgrade (kind 1) or a build (kind 2) now.
    virtual void killCD(int kind, const std::string& room_id) = 0;
    // What was to follow once a builder is free is no longer wanted.
    virtual void forgetBuilder() = 0;
    virtual std::optional<Nearest> getNearest(const std::string& room_id) = 0;
    virtual void IfStaffEnterOffice(const std::string& room_id, bool inside) = 0;
    // Nobody is left in a room that was to be emptied: moving, upgrading or pulling it down goes on.
    virtual void IfPatientOut(const std::string& room_id) = 0;
    virtual std::vector<int> getWallpapers() = 0;

    // What the layout editor needs: may it open, is anything still moving or waiting for its door.
    virtual Readiness isready() = 0;
    virtual bool ismoving() = 0;
    virtual bool isWaitingDoor() = 0;
    virtual void visibleLevelInfo(bool visible) = 0;
    // Takes a room off the map into the editor's tray; without an id every room, one a frame.
    virtual void pack(const std::string& room_id) = 0;
    virtual void pack() = 0;
    // Hands the editor a room's place before it moves; false when the editor refuses it.
    virtual bool packinfo(const std::string& room_id) = 0;
    virtual void preplace(const PackedRoom& room) = 0;
    virtual void placed(const std::string& room_id) = 0;
    virtual void clearPreplaced(const PackedRooms& rooms) = 0;
    virtual void rebuild(const PackedRooms& rooms) = 0;
    virtual void towarehouse(const PackedRoom& room) = 0;

 protected:
    ~ConstructsMgr() = default;
};

}  // namespace interfaces
