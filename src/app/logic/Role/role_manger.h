#pragma once

#include <string>
#include <vector>

#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

// Everybody who is in the hospital. So far it knows the staff, but nobody walks about yet: every room is
// empty.
class RoleManger : public SessionModule<RoleManger> {
 public:
    // The rooms of the own hospital stand: asks for the time and for the staff. app().loadMember says when
    // they are there.
    void init();
    // Sends everybody out of a room that is to be moved, upgraded or pulled down. The rooms' IfPatientOut
    // hears when it is empty, which may be before this returns.
    void removeRoom(const std::string& room_id);

 private:
    void get_time_resp(const Value& message);
    void get_memberlist_resp(const Value& message);
    void get_recruit_resp(const Value& message);
    void get_newbie_progress_resp(const Value& message);

    std::vector<engine::Registration> listening_;
};
