#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "data/map/tile.h"
#include "data/staff_rules.h"

namespace interfaces {
class Belongings;
}

// What a member of staff has learned for one room type, or is learning now.
struct MemberSkillRecord {
    int room_type = 0;
    // Nothing before the first course is finished.
    std::optional<int> level;
    int cur_exp = 0;
    std::int64_t create_time = 0;
    // The course that runs: where, how fast, and how many seconds of how many have passed.
    struct Course {
        std::string room_id;
        double speed = 0;
        int time = 0;
        int pass_time = 0;
        std::int64_t ends = 0;  // by the clock of the game

        int left() const;
    };
    std::optional<Course> course;
};

// A member of staff. The simulation, the staff windows and the server's messages all change these fields.
struct RosterMember {
    std::string id;
    // Doctor or nurse, officer or not, name, looks and what it is born with: never null.
    const EmployeeRow* kind = nullptr;
    // The name that the player chose, and the number of its colour; empty and 0 without one.
    std::string rename;
    int color = 0;

    int star = 1;
    std::int64_t exp = 0;
    // Energy and morale.
    int hp = 0;
    int morale = 0;
    int salary = 0;

    // The level of the gear that only this kind can wear.
    int gear_level = 0;
    // Tool, clothes and shoes, by the id that each piece has of its own; empty where nothing is worn.
    std::array<std::string, 3> equip;
    // By room type.
    std::map<int, MemberSkillRecord> skill_data;
    // The statue in the hospital that honours the member, or nothing.
    std::string statue_id;
    // It sits in the bird cage.
    bool lock = false;
    // When the healing of the white coat ends, or 0.
    std::int64_t buffer_end_time = 0;

    // Where it is: a tile of the map, and the room that it belongs to, "0" outside.
    Tile tile;
    std::string room_id = "0";

    // What it looks like: whoever wears the best gear of its own may have a new look.
    int image() const;
    // The name that the player gave, or its own. Those who look alike have one name, and count: whoever looks
    // for work would be the last of them, or is by now.
    std::string name() const;
    // What the rules need to know of it.
    StaffMember abilities() const;
    int getMaxHp() const;
    int getMaxMorale() const;

    int getCureRate() const;
    int getMood() const;

    // What all that it wears adds to an attribute, as a number and as "+5" or "+12%"; nothing for 0.
    int getEquipBufferByMember(StaffAttribute attribute) const;
    std::string getEquipBufferDes(StaffAttribute attribute) const;

    // The level of the skill for a room type; nothing when it has none.
    std::optional<int> getMemberSkill(int room_type) const;

 private:
    using EquipmentValue = int (interfaces::Belongings::*)(const std::string& piece, int attribute);

    int equipment(StaffAttribute attribute, EquipmentValue value) const;
};
