// What happened in the hospital, for everybody who reports, shows, counts or plays it.
#pragma once

#include <map>
#include <variant>
#include <vector>

#include "hospital/person.h"
#include "hospital/room.h"
#include "hospital/shown.h"

namespace hospital {

// --- Patients come and go.

// A patient with affixes asks to come; the player decides on the phone.
struct Offer {
    int model;
    std::map<int, int> affixes;
};
// Somebody came through the gate.
struct Arrived {
    Id who;
    int model, m;
    Event event;
    bool new_disease;
};
// What is kept of a patient has changed.
struct RowChanged {
    Id who;
    enum class What { added, changed, removed } what;
};
// Somebody has decided to leave, or has died. Its record is gone with the end of the step.
struct Left {
    Id who;
    int model, m;
    Event event;
    Ending ending;
    LeaveReason why;
    int needed;  // the type of the room for which it waited
    bool possessed;
    int seconds;  // spent in the hospital
    std::map<int, int> affixes;
    int car;     // is driven home from this parking place; 0 on foot
    bool saved;  // a machine has it: nobody is dead
};
// Somebody gets into the car that takes it home.
struct AtCar {
    Id who;
    int car, model;
    bool cured;
};
// Somebody is off the map, staff as well.
struct Gone {
    Id who;
};

// --- Treatment, and what comes of it.

// A step of somebody's treatment ended. The fee is the game's own reckoning; the server books its own.
struct StepDone {
    Id who, staff, room;
    int m;
    Event event;
    int p1;        // the step it was; 0 at the desk
    bool success;  // the cure value is reached
    int gain;      // what it gained
    int fee;
    bool cured;
    bool failed;  // the treatment itself came to nothing
};
struct Drop {
    Id staff;
    int item;
};
struct Praise {
    int m, model;
};

// --- Staff.

// A member of staff entered or left a room, or was put down on a tile of the map.
struct StaffPlaced {
    Id who, room;
    Tile tile;
    bool entered;
};
// A member of staff has lain down in a dormitory, or got up again.
struct InBed {
    Id who;
    Bed bed;
    bool begins;
};
struct StaffValues {
    std::vector<Id> who;
};
// A member of staff did what only its kind can do; the server counts some of it.
struct SkillUsed {
    Id who;
    StaffSkill skill;
};
// The mark of a skill is over: the server may know of a new one.
struct SkillOver {
    Id who;
};
// A member of staff has been dismissed.
struct StaffLeft {
    Id who;
};

// --- Rooms.

// The last of those who had to leave a room is out.
struct RoomEmpty {
    Id room;
};
struct RoomShut {
    Id room;
    Room::Shut why;
    int seconds;    // 0 when it is open again
    int model = 0;  // whom a rescue machine has
};
struct DoorOpened {
    Id room;
};
// It has a higher level than before.
struct RoomImproved {
    Id room;
    int level_before;
};
// What moves in a room while somebody is treated on this place.
struct DeviceRuns {
    Id room;
    int place;
    bool on;
};
// Somebody's clothes hang in the cabin of the witch doctor's room, or no longer.
struct CabinUsed {
    Id room;
    bool used;
};

// --- Devices.

// A device has done somebody good, who may have paid for it.
struct Served {
    Id who, device;
    int fee;
};
// Somebody takes a balance car to its room.
struct Rode {
    Id who;
};
// Somebody breaks a device nearby.
struct DeviceBroken {
    Id device, who;
};

// --- Litter.

struct LitterWanted {
    struct Piece {
        int t;
        Tile tile;
        Land land;
    };
    std::vector<Piece> pieces;
};
struct Cleaned {
    Id litter, cleaner;
};
// A cleaner has swept up everything that lay on a land.
struct LandSwept {
    Land land;
};
// A piece went without a broom: the pet ate it, or somebody got entangled in it and carries it away.
struct LitterTaken {
    Id litter, who;
};
// Something stands where it lay: it lies beside that now.
struct LitterMoved {
    Id litter;
};

// --- Trouble.

// Something befell somebody, or is over.
struct Trouble {
    enum class What { asleep, slipped, scared, possessed, bitten } what;
    Id who, by;
    bool begins;
};
struct HazardChanged {
    Id hazard, by;
    bool begins;
    bool burns = false;  // or smells
    Tile tile{};
};

// --- For the eye alone.

struct Effect {
    Id who;
    Shown shown = Shown::nothing;
    int parameter = 0;
};
// Something that the player is told.
struct Notice {
    enum Text : int {
        not_itself = 603282,
        dung = 603286,
        asleep = 603287,
        fire = 603288,
        cloud = 603290,
        possessed = 607017,
        in_coffin = 607019,
        no_bed = 630716
    } text;
};

using Happening = std::variant<Offer, Arrived, RowChanged, Left, AtCar, Gone,                     // patients
                               StepDone, Drop, Praise,                                            // treatment
                               StaffPlaced, InBed, StaffValues, SkillUsed, SkillOver, StaffLeft,  // staff
                               RoomEmpty, RoomShut, DoorOpened, RoomImproved,                     // rooms
                               DeviceRuns, CabinUsed,                                             // in them
                               Served, Rode, DeviceBroken,                                        // devices
                               LitterWanted, Cleaned, LandSwept, LitterTaken, LitterMoved,        // litter
                               Trouble, HazardChanged,                                            // trouble
                               Effect, Notice>;

}  // namespace hospital
