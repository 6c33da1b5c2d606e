// The staff: who can be hired, what sixty stars, books and beds make of them, and their own gear.
//
// Five attributes carry the same codes here, in the equipment and in a member's record: 63001 cure ability,
// 63002 work speed in hundredths of a percent, 63003 charm, 63004 energy, 63005 morale.
#pragma once

#include "data/table.h"

// What some members of staff can do that nobody else can, by the names that players know.
enum class StaffSkill {
    none,
    never_tired,
    teleport,
    golden_room,
    one_second,
    winning_smile,
    odd_cases,
    night_nurse,
    miracle_brew,
    next_please,
    at_any_price,
    white_coat,
    sharp_eye,
    power_pack,
    big_hug,
    silver_needles,
    rosy_charm,
    guardian_light,
    tailwind,
    firefly_glow,
    ribbon_blink,
    share_the_cure,
    group_beam,
    demon_drain,
    clean_flight,
    same_for_you,
    full_charge,
    candy_for_two
};

// A kind of staff: below 40000 for coins, below 50000 officers, from there on guests of events.
struct EmployeeRow : TableRow<EmployeeRow> {
    int id;
    int tp;  // 1 doctor, 2 nurse, 3 cleaner
    int star;
    int name;
    int desc;
    int image_id;      // the model and the portrait
    int care_rate;     // cure ability
    int speed_rate;    // work speed
    int mood;          // charm
    int hp;            // energy
    int salary;        // the price of hiring, in coins
    int skill;         // 0, or a room x 100 + the level of the skill for it
    int type1;         // 1 officer
    int special_type;  // a StaffSkill, and the number of that skill's picture
    int special_name;
    int special_desc;
    int gem;          // an officer's price
    int elite_order;  // an officer's place in the gallery
    static Table<EmployeeRow> table;

    bool isOfficer() const { return type1 == 1; }
    StaffSkill special() const { return static_cast<StaffSkill>(special_type); }
};

// What a star adds to a member of staff, and the experience that it takes to leave it behind.
struct StarRow : TableRow<StarRow> {
    int id;
    int exp;
    int star_rate;        // cure ability
    int work_speed_rate;  // work speed
    int energy;
    int mood;  // morale
    static Table<StarRow> table;
};

// The gear that only this kind of staff can wear: two attributes, and what each of its ten levels adds.
struct ExclusiveGearRow : TableRow<ExclusiveGearRow> {
    int id;
    int ex1_type;
    int ex1_num;
    int ex2_type;
    int ex2_num;
    int ex_name;
    int ex_des;  // what it does at level 10
    static Table<ExclusiveGearRow> table;
};

// A level of the skill for one room. The id is the room x 100 + the level.
struct SkillLevelRow : TableRow<SkillLevelRow> {
    int id;
    int exp_need;       // from the level below
    int skill_chance;   // percent of the treatments
    int extra_ability;  // percent of the member's cure ability on top
    std::string_view skill_look;
    static Table<SkillLevelRow> table;
};

// What the five experience books are worth, for ten hospital levels at a time. Levels 1 to 10 are row 1000.
struct ExperienceBookRow : TableRow<ExperienceBookRow> {
    int id;
    int hospital_levels;
    std::array<int, 5> exp;
    static Table<ExperienceBookRow> table;
};

// The experience that a minute in the dormitory gives at a hospital level.
struct DormitoryRow : TableRow<DormitoryRow> {
    int id;
    int exp;
    static Table<DormitoryRow> table;
};
