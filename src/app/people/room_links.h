#pragma once

#include <map>
#include <string>

#include "hospital/hospital.h"

class Room;

// Brings the rooms of the map into the hospital on show. The rooms know nothing of it: it looks at them.
class RoomLinks {
 public:
    // Tells the simulation which rooms have begun to work, which have another door or level, and which have
    // gone.
    void follow(hospital::Hospital& hospital);
    // Which rooms lack somebody who works there.
    void showVacancies(const hospital::Hospital& hospital) const;
    void clear() { rooms_.clear(); }

    // Null for one that has gone.
    static Room* find(hospital::Id room);

 private:
    struct Linked {
        hospital::Id id;
        TileRect footprint;
        Side door = Side::none;
        int level = 0;
    };
    std::map<std::string, Linked> rooms_;
};
