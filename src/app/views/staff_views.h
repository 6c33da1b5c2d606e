// What the windows about staff ask of whoever looks after the people on the map, who never sees a window:
//
//     registered_ = Services::registerInterface<StaffActions>(*this);
//     openWindow(DialogId::member, member_id);
//     openWindow(DialogId::staff, member_id);
//     openWindow(DialogId::staff, member_id, PointAt::books);
#pragma once

#include <optional>
#include <string>

#include "data/studies.h"

// What a member of staff is doing, as far as it decides what the player can do. All else stands in its own
// record.
struct StaffState {
    bool rests = false;      // in a rest room, or waits for a place there
    int room_type = 0;       // of the room that it belongs to or waits before; 0 for none
    int own_room_type = 0;   // that it has left to help out here
    bool stays = false;      // everybody is to keep to one room, and this is its own
    bool studies = false;    // in the study room
    bool in_bed = false;     // in a dormitory, or on the way there or back
    bool in_coffin = false;  // for a nap that nobody may disturb
    bool tired = false;
    bool wants_raise = false;
    bool followed = false;  // by the camera
};

// Somebody in a study room, or before it: openWindow(DialogId::study, StudyPlace{member_id, room_id}).
struct StudyPlace {
    std::string member_id, room_id;
};
// What a course has come to, for DialogId::study_over.
struct StudyResult {
    StudyPlace place;
    int room_type = 0;
    int seconds = 0, speed = 0;
    SkillProgress before;
    bool stopped = false;
};

// What the window shows somebody who was sent there for it: how a member gets better.
enum class PointAt { books };

class StaffActions {
 public:
    virtual std::optional<StaffState> member(const std::string& id) = 0;

    // Brings the member, or the room that it is in, to the middle of the screen, and points at it.
    virtual void find(const std::string& id) = 0;
    // Opens the window about it. Who has just learned something shows that first.
    virtual void showMemberInfo(const std::string& id) = 0;
    // Takes the member out of whatever it does, to be put down elsewhere. Who can't be disturbed stays, and a
    // notice says why; so it is with rest.
    virtual void pickUp(const std::string& id) = 0;
    // Sends the member to work in another room, and shows that.
    virtual void sendTo(const std::string& id, const std::string& room_id) = 0;
    // Whoever is picked up stays in the hand while a window asks what becomes of it.
    virtual void keepInHand(const std::string& id) = 0;
    virtual void rest(const std::string& id) = 0;
    virtual void goToBed(const std::string& id) = 0;
    virtual void stopResting(const std::string& id) = 0;
    virtual void leaveStudyRoom(const std::string& id) = 0;
    virtual void follow(const std::string& id, bool follows) = 0;

 protected:
    ~StaffActions() = default;
};
