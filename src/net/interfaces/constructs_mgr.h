#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/map/tile.h"

namespace interfaces {

struct Nearest {
    std::string room_id;
    Tile start;
    double distance = 0;
};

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

 protected:
    ~ConstructsMgr() = default;
};

}  // namespace interfaces
