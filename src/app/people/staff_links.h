#pragma once

#include <string>

#include "engine/registration.h"
#include "hospital/happenings.h"

class RoleManger;
namespace hospital {
struct Hospital;
}

// Who always works where, while the player wants it so: a room keeps whoever works in it, until the player
// puts somebody else there. The links stand in app().relationLst and app().relationLstRole.
class StaffLinks {
 public:
    explicit StaffLinks(RoleManger& people);

    // Tells the hospital of them.
    void follow(hospital::Hospital& hospital) const;
    // Somebody begins to work in a room, or is carried out of it.
    void hear(const hospital::Happening& happening) const;
    // A member is off to the dormitory: its room is free for others.
    void end(const std::string& member) const;
    // A room is moved, upgraded or pulled down: whoever worked there is free for others meanwhile.
    void endOf(const std::string& room) const;

 private:
    void switched(bool on) const;
    void placed(const hospital::StaffPlaced& member) const;

    RoleManger& people_;
    engine::Registration listening_;
};
