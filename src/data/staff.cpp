/*
 * Binds the columns of the staff tables to the fields of their rows, which the staff rules then
 * find by kind of staff, star or hospital level.
 */
#include "data/staff.h"

Table<EmployeeRow> EmployeeRow::table = {
    "employee",
    {
        {"tp", &Row::tp},
        {"star", &Row::star, "employeestar"},
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"image_id", &Row::image_id, "model"},
        {"care_rate", &Row::care_rate},
        {"hardcd_rate", &Row::speed_rate},
        {"mood", &Row::mood},
        {"hp", &Row::hp},
        {"salary", &Row::salary},
        {"skill", &Row::skill, "study"},
        {"type1", &Row::type1},
        {"special_type", &Row::special_type},
        {"special_name", &Row::special_name, text_id},
        {"special_desc", &Row::special_desc, text_id},
        {"gem", &Row::gem},
        {"elite_order", &Row::elite_order},
    },
};

// starRow clamps to 1 to 60 and dereferences what it finds, so each of these stars needs its row.
Table<StarRow> StarRow::table = {
    "employeestar",
    {
        {"exp", &Row::exp},
        {"star_rate", &Row::star_rate},
        {"workcd_rate", &Row::work_speed_rate},
        {"energy", &Row::energy},
        {"mood", &Row::mood},
    },
};

// The id is that of the EmployeeRow. Should both types name the same attribute, fromGear counts
// only the first.
Table<ExclusiveGearRow> ExclusiveGearRow::table = {
    "exclusive",
    {
        {"ex1_type", &Row::ex1_type, "polish"},
        {"ex1_num", &Row::ex1_num},
        {"ex2_type", &Row::ex2_type, "polish"},
        {"ex2_num", &Row::ex2_num},
        {"ex_name", &Row::ex_name, text_id},
        {"ex_des", &Row::ex_des, text_id},
    },
};

Table<SkillLevelRow> SkillLevelRow::table = {
    "study",
    {
        {"exp_need", &Row::exp_need},
        {"skill_chance", &Row::skill_chance},
        {"extra_ability", &Row::extra_ability},
        {"skill_look", &Row::skill_look},
    },
};

// exp1 fills all five values, which bookExperience indexes by the book's id less 60011. Levels 11
// to 20 are row 1001.
Table<ExperienceBookRow> ExperienceBookRow::table = {
    "expreward",
    {
        {"lvl", &Row::hospital_levels},
        {"exp1", &Row::exp},
    },
};

// One row for each hospital level. restExperience pays whole minutes only: 119 seconds count as
// one.
Table<DormitoryRow> DormitoryRow::table = {
    "restexp",
    {
        {"exp", &Row::exp},
    },
};
