// The way of a patient in numbers: who comes, which rooms it needs, how long a step takes, how far it brings
// the patient, what it pays and what a cure can drop. The simulation, the windows and the server reckon with
// the same functions, in whole numbers, so that none of them is ever a coin or a second off. What chance
// decides gets its roll from the caller.
#pragma once

#include "data/patients.h"
#include "data/rate.h"
#include "data/staff_rules.h"

// --- Who comes.

// Seconds between two arrivals: what a row of a table says, changed by buffs, activities and the control
// desk.
int arrivalPeriod(int frequency, Rate rate);
// The kinds of patient from which an ordinary arrival is drawn when a roll from 1 to 100 comes out so, all
// with the same chance. With none, nobody comes.
std::vector<int> arrivingKinds(int hospital_level, const std::vector<OpenPatient>& open, int roll);
// Whom the first slots of the level's own list send: 25 when a new day's quota begins, 20 in a tournament. 0
// for nobody.
int drawKind(int hospital_level, int slots, int roll);

// --- Where a patient goes.

inline constexpr int treatment_step = 8;  // 1 to 7 are diagnosis, 9 is the end

// The room type for a step, or 0 when the disease has no such step.
int getTargetRoom(int disease, int step);
// Whether a room of this type can't treat the disease yet. `research` is what the hospital has reached for
// the room type, a row of ResearchRow, or 0.
bool isDiseaseLocked(int room_type, int disease, int research);
// How many patients a room of this type has a place for. A desk serves one, in front of it.
int patientPlaces(int room_type);

// --- A step: at the desk, in diagnosis, or the treatment.

struct CareStep {
    int room_type = 0;
    int room_level = 0;
    int disease = 0;
    int step = 1;
    int patient_kind = 0;
    PatientEvent event = PatientEvent::normal;
    bool has_affixes = false;
};

// What the patient pays for it. `cured`: this step was the treatment, and it succeeded. The `buffs` of this
// and of all that follows stand in data/perks.h.
long long fee(const CareStep& care, const StaffMember& staff, bool cured, Rate buffs = {});

// The hospital experience that a visit to such a room brings.
int visitExperience(int room_type, int room_level);

// The seconds that it takes.
struct WorkConditions {
    int from_equipment = 0;      // the work speed of what the member wears
    int research = 0;            // as for isDiseaseLocked()
    int hidden_illness = 0;      // seconds that an affix of the patient adds
    bool has_heal_mark = false;  // of the member
    Rate buffs = {};
};
int calculateCd(const CareStep& care, const StaffMember& staff, const WorkConditions& conditions = {});
// What the countdown over the patient starts from: some kinds take their time, and the tutorial hurries.
int careCountdown(const CareStep& care, int work_time, bool in_tutorial);

// --- The cure value, which grows with every step.

// The contest that is on, if any: at most one of them.
struct Contest {
    int stage = 0;            // the running challenge stage
    int union_quest = 0;      // the quest of the union, a row of UnionQuestRow
    int tournament_door = 0;  // 1 to 3 while a quest of the tournament runs
};
// What the patient needs for a full recovery. `added` is what affixes have put on top; `reduction` is 1 or 2
// when special staff have taken 5 or 10 percent off.
int neededCureValue(int disease, PatientEvent event, int hospital_level, const Contest& contest = {},
                    int added = 0, int reduction = 0);

struct CureConditions {
    int rate = 0;             // the cure value so far
    int needed = 0;           // neededCureValue()
    int from_equipment = 0;   // the cure ability of what the member wears
    int bonus = 0;            // an activity's
    Rate resistance = {};     // what an affix of the patient leaves of a treatment
    bool is_miracle = false;  // the member has a miracleChance(), and it came true
    Rate buffs = {};
};
struct CureProgress {
    int rate = 0;
    int percent = 0;  // of what is needed

    // Diagnosis is over at 100 percent. A treatment may succeed before: by a roll from 1 to 100.
    bool isComplete() const { return percent >= 100; }
    bool succeeds(int roll) const { return roll <= percent; }
    bool operator==(const CureProgress&) const = default;
};
CureProgress calculateRate(const CareStep& care, const StaffMember& staff, const CureConditions& conditions);
// In percent.
int miracleChance(const StaffMember& staff);

// --- What is left behind.

// The chance in ten thousandths that a cure drops the disease's item. `cards` is the activity for land cards,
// 89008.
int dropChance(int disease, bool in_stage, Rate cards = {});
// How much litter can lie about before patients stop leaving more.
int litterCap(int hospital_level);
