/*
 * Ties columns of the progress tables, by name, to the fields of their row types, and works out
 * from the level table how far a hospital has come. Some entries have a third part: the name of
 * another table, such as "build" for room types or "tech" for research, or text_id or item_id.
 * levelShare relies on isTopLevel, and both on the order of the level rows.
 */
#include "data/progress.h"

// The names in quotes are those of the data, so a field may be called otherwise: unlock_disease is
// filled from "unlock_disease1".
Table<ResearchRow> ResearchRow::table = {
    "tech",
    {
        {"room_type", &Row::room_type, "build"},
        {"level", &Row::level},
        {"tech_name", &Row::tech_name, text_id},
        {"desc", &Row::desc, text_id},
        {"image", &Row::image},
        {"unlock_lv", &Row::unlock_lv},
        {"upgrade_money", &Row::upgrade_money},
        {"upgrade_cd", &Row::upgrade_cd},
        {"disease_all", &Row::disease_all, "disease"},
        {"unlock_disease1", &Row::unlock_disease, "disease"},
        {"cd_rate", &Row::cd_rate},
    },
};

Table<GuideRow> GuideRow::table = {
    "guide",
    {
        {"task", &Row::task},
        {"room", &Row::room, "build"},
        {"content", &Row::content, text_id},
    },
};

Table<GuideTriggerRow> GuideTriggerRow::table = {
    "trigger",
    {
        {"stepid", &Row::step, "guide"},
    },
};

// Equal places belong together: tp[1], target[1] and desc[1] make up the second thing to reach,
// reward[1] and num[1] the second reward.
Table<GoalRow> GoalRow::table = {
    "target",
    {
        {"tp1", &Row::tp},
        {"target1", &Row::target},
        {"desc1", &Row::desc, text_id},
        {"reward1", &Row::reward, item_id},
        {"num1", &Row::num},
    },
};

Table<HospitalLevelRow> HospitalLevelRow::table = {
    "experience",
    {
        {"exp", &Row::exp},
        {"unlock1", &Row::unlock_room, "build"},
        {"unlock4", &Row::unlock4, "tech"},
        {"unlock5", &Row::unlock5, item_id},
        {"num5", &Row::num5},
        {"unlock6", &Row::unlock6, item_id},
        {"num6", &Row::num6},
    },
};

Table<MissionPayRow> MissionPayRow::table = {
    "reward",
    {
        {"thank_exp", &Row::thank_exp},
        {"thank_money", &Row::thank_money},
        {"exp_level", &Row::exp_level},
        {"quest_exp", &Row::quest_exp},
        {"quest_money", &Row::quest_money},
        {"minute_exp", &Row::minute_exp},
        {"minute_money", &Row::minute_money},
    },
};

// The last row has to be the highest level, and there must be at least one row, as back() needs
// one.
bool isTopLevel(int level) {
    return level == HospitalLevelRow::all().back().id;
}

// The top level counts as full before its row is looked at, whatever the experience. Below it, 50
// of 200 gives 25, exactly 200 gives 100, and 201 gives nothing.
std::optional<float> levelShare(int level, std::int64_t experience) {
    if (isTopLevel(level)) return 100.f;
    const auto* const row = HospitalLevelRow::get(level);
    if (!row || experience > row->exp) return {};
    return 100 * static_cast<float>(experience) / static_cast<float>(row->exp);
}
