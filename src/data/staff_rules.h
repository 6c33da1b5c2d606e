// What a member of staff is able to do and what the staff cost, for the screens, the simulation and the
// server alike. All of it is counted in whole numbers: no rounding can tell two players apart.
#pragma once

#include <optional>

#include "data/prices.h"
#include "data/staff.h"

inline constexpr int top_star = 60;
inline constexpr int top_gear_level = 10;
// So many steps in the tournament earn a white coat: in it, every step takes a second.
inline constexpr int steps_for_coat = 10;

// The five attributes of staff and equipment, by their codes.
enum class StaffAttribute { cure = 63001, work_speed, charm, energy, morale };

// What the abilities of a member follow from. Equipment comes on top, where a rule asks for it.
struct StaffMember {
    const EmployeeRow& kind;
    int star = 1;
    int gear_level = 0;       // of the gear that only this kind can wear
    bool has_statue = false;  // a statue in the hospital honours the member
    int union_bonus = 0;      // percent of cure ability from the union's level

    bool isInFullGear() const { return gear_level >= top_gear_level; }
};

// Stars from 1 to 60: whatever a message holds, its nearest.
const StarRow& starRow(int star);

// A cure ability and what it is made of, for the bonuses that the staff window lists.
struct CureAbility {
    int own = 0;
    int from_statue = 0;
    int from_union = 0;
    int from_gear = 0;

    int total() const { return own + from_statue + from_union + from_gear; }
    bool operator==(const CureAbility&) const = default;
};
CureAbility cureAbility(const StaffMember& member);

// Hundredths of a percent that a member saves of every work time.
struct WorkSpeed {
    int own = 0;
    int bonus = 0;  // from the statue and the gear

    int total() const { return own + bonus; }
    bool operator==(const WorkSpeed&) const = default;
};
WorkSpeed workSpeed(const StaffMember& member);

int maxEnergy(const StaffMember& member, int from_equipment);
int maxMorale(const StaffMember& member, int from_equipment);

// Where a member stands after more experience. The bar starts from 0 at each star; the last star has none.
struct StarProgress {
    int star = 1;
    long long exp = 0;

    bool operator==(const StarProgress&) const = default;
};
StarProgress withExperience(StarProgress progress, long long gained);

// What an experience book is worth at a hospital level, and what a time in bed is.
inline constexpr int first_book = 60011, last_book = 60015;
int bookExperience(int book, int hospital_level);
long long restExperience(long long seconds, int hospital_level);

// How many stars most have in a hospital of this level that is looked after.
double usualStars(int hospital_level);
// How many times as much as a room teaches a hospital learns there from somebody with so many stars.
double learnedWith(int star, int hospital_level);

// Hiring: coins for the staff of the lists, gems for officers, who may be on offer at a rate in percent.
Price hiringPrice(const EmployeeRow& kind, int officer_rate = 100);
// Whether the officers' gallery has this kind; the others come with events.
bool isInGallery(const EmployeeRow& kind);
// Whether one of the kind may look for work: the ordinary ones, and guests of events with five stars.
bool looksForWork(const EmployeeRow& kind);
int raisePrice(int hospital_level);
// What wakes the gear of a member, in gems, and the crystals that lead from one of its levels to the next:
// null before it is awake and at the top.
inline constexpr int gear_activation_price = 40;
std::optional<int> gearPrice(const ExclusiveGearRow& gear, int level);

// The values that polishing can give an attribute of equipment; null for grade 1, which can't be polished.
struct PolishRange {
    int min = 0;
    int max = 0;

    bool operator==(const PolishRange&) const = default;
};
std::optional<PolishRange> polishRange(int grade, StaffAttribute attribute);
