/*
 * Ties the tables of quests, login days, achievements and medals to their row types, and answers
 * the few questions that take more than reading a field. A quest's pay also depends on the
 * hospital level, through MissionPayRow. For medals, of() finds the one that some points hold, and
 * pointsToNext() then counts from that medal's bound.
 */
#include "data/quests.h"

#include <algorithm>

#include "data/items.h"
#include "data/lang.h"
#include "data/progress.h"

// "target" names no other table, because its meaning changes with tp: a room type for have_rooms,
// a disease for cure_rate.
Table<MainQuestRow> MainQuestRow::table = {
    "questsystem",
    {
        {"name", &Row::name, text_id},
        {"desc", &Row::desc, text_id},
        {"tp", &Row::tp},
        {"number", &Row::number},
        {"target", &Row::target},
        {"reward", &Row::reward, item_id},
        {"num", &Row::num},
        {"reward_equip", &Row::reward_equip, "equip"},
        {"reward_rune", &Row::reward_rune, "rune"},
        {"direct_me", &Row::direct_me},
    },
};

// With num 50 and minute_exp 120 it pays 120, with num 300 it stays 300. Other rewards, and levels
// without a row, pay num as it stands.
int MainQuestRow::pays(int hospital_level) const {
    const auto* const level = MissionPayRow::get(hospital_level);
    return reward == experience_item && level ? std::max(num, level->minute_exp) : num;
}

Table<DailyQuestRow> DailyQuestRow::table = {
    "dailyquest",
    {
        {"quest_type", &Row::quest_type},
        {"quest_img", &Row::quest_img},
        {"quest_name", &Row::quest_name, text_id},
        {"quest_des", &Row::quest_des, text_id},
        {"require_num", &Row::require_num},
        {"reward1_type", &Row::reward_type, item_id},
        {"reward1_num", &Row::reward_num},
        {"trigger_lv", &Row::trigger_lv},
    },
};

Table<LoginDayRow> LoginDayRow::table = {
    "dailylogin",
    {
        {"jiangli_type", &Row::reward_type},
        {"jiangli_num", &Row::reward_count},
        {"jiangli_img", &Row::reward_image},
        {"jiangli_name", &Row::reward_name, text_id},
        {"jiangli_des", &Row::reward_text, text_id},
    },
};

Table<AchievementRow> AchievementRow::table = {
    "chengjiu",
    {
        {"big_type", &Row::big_type},
        {"small_type", &Row::small_type},
        {"target_1", &Row::target_1},
        {"point_reward", &Row::point_reward},
        {"avatar_reward", &Row::avatar_reward},
        {"avatar_img", &Row::avatar_img},
        {"chengjiu_img", &Row::image},
        {"chengjiu_name", &Row::name, text_id},
        {"chengjiu_des", &Row::text, text_id},
    },
};

Table<MedalRow> MedalRow::table = {
    "xunzhang",
    {
        {"chengjiu_point", &Row::up_to},
        {"xunzhang_img", &Row::image},
        {"effect", &Row::effect},
        {"xunzhang_name", &Row::name, text_id},
    },
};

std::string AchievementRow::description() const {
    return fillText(text, target_1);
}

// Takes the first medal whose bound isn't passed, so the rows must ascend by up_to. With bounds
// 100 and 250, 100 points still hold the first medal and 101 the second. Points beyond every bound
// keep the last.
const MedalRow& MedalRow::of(int points) {
    const auto medals = all();
    const auto medal = std::ranges::find_if(medals, [&](const Row& medal) { return points <= medal.up_to; });
    return medal != medals.end() ? *medal : medals.back();
}

// The bound itself still belongs to this medal, hence the one more: up to 100, a player with 40
// points lacks 61.
int MedalRow::pointsToNext(int points) const {
    return std::max(0, up_to - points + 1);
}
