#pragma once

#include <map>
#include <string>

#include "engine/registration.h"
#include "framework/value.h"
#include "hospital/happenings.h"

namespace hospital {
struct Hospital;
}

// Who always works where, while the player wants it so: a room keeps whoever works in it, until the player
// puts somebody else there.
class StaffLinks {
 public:
    StaffLinks();

    // Who works in this room for good, or nobody.
    std::string memberIn(const std::string& room) const;
    // As the server remembers them: members by their rooms.
    void take(const Value& links);
    // Tells the hospital of them.
    void follow(hospital::Hospital& hospital) const;
    // Somebody begins to work in a room, is carried out of it, or lies down in a dormitory.
    void hear(const hospital::Happening& happening);
    // A room is moved, upgraded or pulled down: whoever worked there is free for others meanwhile.
    void endOf(const std::string& room);

 private:
    void switched(bool on);
    // Its room is free for others.
    void end(const std::string& member);
    void placed(const hospital::StaffPlaced& member);
    void link(const std::string& room, const std::string& member);
    // The room that the member had, or nothing.
    std::string forget(const std::string& member);

    std::map<std::string, std::string> member_in_, room_of_;
    engine::Registration listening_;
};
