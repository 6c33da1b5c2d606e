#pragma once

#include <set>

#include "engine/node.h"
#include "hospital/happenings.h"
#include "hospital/hospital.h"

// While the player carries one of the staff: over each room where it can work, how much more an hour would
// bring if it worked there. And over a room that has just been improved, what that has brought: experience,
// and coins where these are soon as many as it took.
class WorthSigns {
 public:
    explicit WorthSigns(engine::Node& map) : map_(map) {}
    ~WorthSigns();

    // Once a frame, with whom the player carries, if anybody.
    void follow(const hospital::Hospital& hospital, hospital::Id carried);
    void tell(const hospital::RoomImproved& improved);
    hospital::Id carried() const { return carried_; }
    // A room says that whoever that is would bring no less there.
    bool isWanted(hospital::Id room) const { return wanted_in_.contains(room); }

 private:
    engine::Handle<> map_, signs_;
    hospital::Id carried_;
    std::set<hospital::Id> wanted_in_;
};
