#pragma once

#include <map>
#include <vector>

namespace hospital {

// What the hospital must know of everything around it. Its owner keeps it up to date between two steps.
struct Conditions {
    bool own = true;       // not another player's
    bool editing = false;  // in the layout editor nothing moves
    int level = 1;         // the hospital's

    // The tutorial lets patients in when it is ready for them, and makes everything quicker.
    bool tutorial = false;
    bool patients_may_come = true;

    int resetHp = 30;  // with less energy than this, staff want to rest
    double flow = 1;   // how many patients the player wants; -1 for none
    int quota = -1;    // patients left today, -1 before the server has said so
    bool links = false;

    // How green and how warm it is, in percent of what it should be.
    int plants = 0, heaters = 0;

    // What research has reached, by room type; without it a room treats nothing.
    std::map<int, int> research;
    int researchOf(int room_type) const {
        const auto found = research.find(room_type);
        return found == research.end() ? 0 : found->second;
    }
    // Buffs that run, in percent, by the number of the rune or the activity.
    std::map<int, int> buffs;
    int buff(int id) const {
        const auto found = buffs.find(id);
        return found == buffs.end() ? 100 : found->second;
    }

    int stage = -1;                  // the challenge stage under way
    bool tournament = false;         // a tournament's quest is under way
    std::vector<int> home_patients;  // only these kinds come, when there are any
};

}  // namespace hospital
