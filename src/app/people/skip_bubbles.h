#pragma once

#include <map>
#include <string>

#include "engine/node.h"
#include "engine/registration.h"
#include "hospital/hospital.h"

class Role;
class Room;

// The bubbles by which the player ends a wait for gems: over rescue machines at work, over rooms that are
// shut after a failed treatment, and over a patient who is being treated.
class SkipBubbles {
 public:
    // A room is shut for a while, or open again. Both show in its picture, too.
    void hear(const hospital::Happening& happening);
    // The player taps a patient. Nothing happens while no treatment runs.
    void showPatientCd(const hospital::Hospital& hospital, Role& patient);
    // Another hospital comes on show.
    void clear();

 private:
    void show(Room& room, const hospital::RoomShut& shut);

    std::map<std::string, engine::Handle<>> over_rooms_;
    engine::Registration opening_;
};
