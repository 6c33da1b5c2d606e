#pragma once

#include <map>
#include <string>

#include "hospital/places.h"

class Room;

// Which room of the map is which room of the simulation. The rooms know nothing of it: it looks at them.
class RoomLinks {
 public:
    // Tells the simulation which rooms have begun to work, which have another door or level, and which have
    // gone.
    void follow(hospital::Hospital& hospital);
    void clear() { rooms_.clear(); }

    hospital::Id idOf(const std::string& room_id) const;
    // Empty for one that has gone.
    std::string textOf(hospital::Id room) const;
    // Null for one that has gone.
    Room* find(hospital::Id room) const;

 private:
    struct Linked {
        hospital::Id id;
        TileRect footprint;
        Side door = Side::none;
        int level = 0;
    };
    std::map<std::string, Linked> rooms_;
};
