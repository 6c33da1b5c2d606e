#include "data/quests.h"

#include <algorithm>

#include "data/lang.h"

Table<vexa_table_questsystem> vexa_table_questsystem::table = {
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

Table<vexa_table_dailyquest> vexa_table_dailyquest::table = {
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

Table<vexa_table_dailylogin> vexa_table_dailylogin::table = {
    "dailylogin",
    {
        {"jiangli_type", &Row::jiangli_type},
        {"jiangli_num", &Row::jiangli_num},
        {"jiangli_img", &Row::jiangli_img},
        {"jiangli_name", &Row::jiangli_name, text_id},
        {"jiangli_des", &Row::jiangli_des, text_id},
    },
};

Table<vexa_table_chengjiu> vexa_table_chengjiu::table = {
    "chengjiu",
    {
        {"big_type", &Row::big_type},
        {"small_type", &Row::small_type},
        {"target_1", &Row::target_1},
        {"point_reward", &Row::point_reward},
        {"avatar_reward", &Row::avatar_reward},
        {"avatar_img", &Row::avatar_img},
        {"chengjiu_img", &Row::chengjiu_img},
        {"chengjiu_name", &Row::chengjiu_name, text_id},
        {"chengjiu_des", &Row::chengjiu_des, text_id},
    },
};

Table<vexa_table_xunzhang> vexa_table_xunzhang::table = {
    "xunzhang",
    {
        {"chengjiu_point", &Row::chengjiu_point},
        {"xunzhang_img", &Row::xunzhang_img},
        {"effect", &Row::effect},
        {"xunzhang_name", &Row::xunzhang_name, text_id},
    },
};

std::string vexa_table_chengjiu::description() const {
    return fillText(chengjiu_des, target_1);
}

const vexa_table_xunzhang& vexa_table_xunzhang::of(int points) {
    const auto medals = get_all_data();
    const auto medal =
        std::ranges::find_if(medals, [&](const Row& medal) { return points <= medal.chengjiu_point; });
    return medal != medals.end() ? *medal : medals.back();
}

int vexa_table_xunzhang::pointsToNext(int points) const {
    return std::max(0, chengjiu_point - points + 1);
}
