#pragma once

#include <map>
#include <string>

#include "engine/registration.h"
#include "framework/value.h"
#include "hospital/happenings.h"

namespace hospital {
struct Hospital;
}

// Who belongs to which room, and comes back after each rest: whom the player has put there, or who had to
// leave it for the builders or to help out. Where somebody stands in, whoever of the two has more stars keeps
// the room, unless that one has another. While everybody is to stay, that is whoever works there, and nobody
// else does.
class StaffLinks {
 public:
    StaffLinks();

    // Who belongs to this room, or nobody.
    std::string memberIn(const std::string& room) const;
    // As the server remembers them: members by their rooms.
    void take(const Value& links);
    // Tells the hospital of them.
    void follow(hospital::Hospital& hospital) const;
    // Somebody begins to work in a room, is carried out of it, or lies down in a dormitory.
    void hear(const hospital::Happening& happening);
    // It belongs to this room from now on; outside, to none.
    void keep(hospital::Id member, hospital::Id room);
    // A room is about to be emptied, to be moved, upgraded or pulled down. Whoever works there comes back,
    // but while everybody is to stay where they are, it is free for others meanwhile.
    void clears(const std::string& room);

 private:
    void switched(bool on);
    // It belongs to the room that it leaves, unless one of the two has another link.
    void comesBack(hospital::Id member);
    // Of whoever mostly works there and who takes the place. Where both are alike, nothing changes.
    void keepTheBetter(hospital::Id stand_in, hospital::Id room);
    // Its room is free for others.
    void end(const std::string& member);
    void link(const std::string& room, const std::string& member);
    // The room that the member had, or nothing.
    std::string forget(const std::string& member);

    std::map<std::string, std::string> member_in_, room_of_;
    engine::Registration listening_;
};
