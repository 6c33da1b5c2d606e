#include "data/staff.h"

Table<vexa_table_employee> vexa_table_employee::table = {
    "employee",
    {
        {"tp", &Row::tp},
        {"star", &Row::star, "employeestar"},
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"image_id", &Row::image_id, "model"},
        {"care_rate", &Row::care_rate},
        {"hardcd_rate", &Row::hardcd_rate},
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

Table<vexa_table_employeestar> vexa_table_employeestar::table = {
    "employeestar",
    {
        {"exp", &Row::exp},
        {"star_rate", &Row::star_rate},
        {"workcd_rate", &Row::workcd_rate},
        {"energy", &Row::energy},
        {"mood", &Row::mood},
    },
};

Table<vexa_table_exclusive> vexa_table_exclusive::table = {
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

Table<vexa_table_study> vexa_table_study::table = {
    "study",
    {
        {"exp_need", &Row::exp_need},
        {"skill_chance", &Row::skill_chance},
        {"extra_ability", &Row::extra_ability},
        {"skill_look", &Row::skill_look},
    },
};

Table<vexa_table_expreward> vexa_table_expreward::table = {
    "expreward",
    {
        {"lvl", &Row::lvl},
        {"exp1", &Row::exp},
    },
};

Table<vexa_table_restexp> vexa_table_restexp::table = {
    "restexp",
    {
        {"exp", &Row::exp},
    },
};
