// How people feel, and how long they take for what isn't care: rests, seats, toilets, sweeping and every step
// that they walk. Pure rules, in whole numbers, for the simulation and the windows that explain it.
#pragma once

#include "data/care_rules.h"
#include "data/leave_reason.h"

// With no more morale than that, staff want a raise; and whoever is dismissed then has left of their own
// accord.
inline constexpr int unhappy_morale = 20;

// --- How patients feel.

// 0 to 100 each; low is unhappy, cold, thirsty.
struct Needs {
    int mood = 0;
    int warmth = 0;
    int drink = 0;

    bool operator==(const Needs&) const = default;
};

// What took how much of a patient's mood, to tell why somebody left.
struct Complaints {
    int litter = 0;
    int plants = 0;
    int thirst = 0;
    int cold = 0;
    int waiting = 0;
    int treatment = 0;  // the time that it took
    int irritation = 0;

    bool operator==(const Complaints&) const = default;
};

// What everybody in the hospital shares.
struct Surroundings {
    int patients = 0;
    int plants = 0;  // the points that the devices make together
    int heating = 0;
    int litter = 0;  // pieces
    int droppings = 0;
    // How much more of each a running challenge stage asks for, or forgives.
    int stage_plants = 0;
    int stage_heating = 0;
    int stage_droppings = 0;
};

// What only one patient has.
struct Temper {
    int disease = 0;
    int kind = 0;
    int irritation = 0;     // mood that an affix takes
    int cheer = 0;          // mood that an activity gives
    int comfort = 0;        // and laughing gas
    bool is_cared = false;  // by the member of staff who cares for everybody
    bool is_treated = false;
};

// What twenty seconds outside intensive care do to a patient. The complaints go on top of the earlier ones.
void applySurroundings(Needs& needs, Complaints& complaints, const Temper& temper,
                       const Surroundings& around);

// How good they are, as the environment board grades them.
enum class Comforts { plants = 9001, heating = 9005 };
struct ComfortGrade {
    int grade = 1;    // 1 to 4
    int missing = 0;  // points to the next one, 0 at the top
    float share = 0;  // of the way to the top, from 0 to 1
};
ComfortGrade gradeOf(Comforts what, int points, int patients);

// What the first band that holds a value changes, in a row of SurroundingsRow; 0 when none does. So
// row 9006 tells how much litter so many patients drop.
int bandOf(int row, int value);

// What a patient that leaves in anger has minded most.
LeaveReason leaveReason(const Complaints& complaints);

// What else changes people, once each time: rows of LifeValueRow. Waiting takes mood, drink,
// energy and morale; of all others the first number counts.
enum class Cause { waiting = 9100, work = 9103, raise = 9104, failure = 9107, sitting = 9110, cure = 9112 };
const std::array<int, 4>& changesBy(Cause cause);

// --- How long it takes, in seconds.

// In a rest room of this level, until energy and morale are full.
struct Stamina {
    int energy = 0;
    int morale = 0;
};
int restTime(Stamina now, Stamina full, int room_level);
// In intensive care, until the slowest need is full.
int icuTime(const Needs& needs, int room_level);
// On a seat, until the mood is full.
int sitTime(int mood);
// For a piece of litter. `from_equipment` is the work speed of what the cleaner wears.
int cleaningTime(const StaffMember& cleaner, int from_equipment = 0);
// Until a new patient needs the toilet, and until it does so again. One of the challenge stages is in a
// hurry.
int firstToiletPause(int hospital_level, bool in_hurried_stage = false);
int toiletPause(int hospital_level);

// --- How fast people walk.

struct Pace {
    // Of the whole hospital: the tutorial, boosters, a challenge stage.
    Rate hospital = {};
    // Of one person, in percent of the usual time: 30 in a hurry, 50 to bed, 200 in wool. It goes ahead of
    // the hospital's.
    int own = 100;
    int disease = 0;
    // Percent that an activity takes off for patients, but not for those of a challenge stage.
    int saved = 0;
};
// How many steps of the hospital, sixtieths of a second, a tile takes.
int stepTime(const Pace& pace);
