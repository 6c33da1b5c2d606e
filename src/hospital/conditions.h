#pragma once

#include <array>
#include <map>
#include <set>
#include <vector>

#include "data/map/car_ways.h"
#include "data/perks.h"
#include "data/vehicles.h"

namespace hospital {

// What the hospital must know of everything around it. Its owner keeps it up to date between two steps.
struct Conditions {
    bool own = true;       // not another player's
    bool editing = false;  // in the layout editor nothing moves
    int level = 1;         // the hospital's

    // The tutorial lets patients in when it is ready for them, and makes everything quicker.
    bool tutorial = false;
    // Somebody still tells the player what to do, though nothing is quicker any more.
    bool guided = false;
    bool patients_may_come = true;

    int resetHp = 30;         // with less energy than this, staff want to rest
    double flow = 1;          // how many patients the player wants; -1 for none
    double counted_flow = 1;  // by which those pay who are here (data/crowd.h)
    int quota = -1;           // patients left today, -1 before the server has said so
    bool links = false;

    // How green and how warm it is, in percent of what it should be.
    int plants = 0, heaters = 0;

    // What research has reached, by room type; without it a room treats nothing.
    std::map<int, int> research;
    int researchOf(int room_type) const {
        const auto found = research.find(room_type);
        return found == research.end() ? 0 : found->second;
    }
    // Types of rooms that open, or have their research done, within minutes.
    std::set<int> opening;
    // Boosters and activities that run, by their numbers: in percent, or the points that they add.
    std::map<int, int> buffs;
    Rate rate(const Perk& perk) const {
        return perk.rate([this](int number) { return buff(number, 100); });
    }
    int points(const Perk& perk) const {
        return buff(perk.booster, 0) + buff(perk.other_booster, 0) + buff(perk.activity, 0);
    }
    int buff(int number, int otherwise) const {
        const auto found = buffs.find(number);
        return found == buffs.end() ? otherwise : found->second;
    }

    // Whom the cars take that stand ready, by their parking places.
    std::array<Duty, CarWays::places> cars{};

    int stage = 0;            // the challenge stage under way
    int union_quest = 0;      // the union's, a row of its table
    bool tournament = false;  // a tournament's quest is under way
    int tournament_door = 0;  // and which of its three doors it is
    bool festival = false;    // cures leave socks
    bool moon_cakes = false;  // who is cured of too many brings some
    // A closed hospital takes nobody, and some contests only their own patients.
    bool isOpen() const { return !editing && patients_may_come && flow >= 0; }
    bool isTakenUp() const { return stage || tournament; }
    bool takesAnybody() const { return isOpen() && !isTakenUp(); }
    // Patients with traits: how many came today or ask to come, and the level of the player's union.
    int affix_patients = 0, union_level = 1;
    int praises = 0;                 // today's
    std::vector<int> home_patients;  // only these kinds come, when there are any
};

}  // namespace hospital
