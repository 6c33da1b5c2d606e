#include "app/config/game_config.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <string>
#include <utility>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/tilemap.h"
#include "framework/log.h"

namespace {

constexpr DialogType dialogs[] = {
    {DialogId::DOCTOR, "employee_ui_1.json", 799},
    {DialogId::PHONE, "phone_ui.json", 1800},
    {DialogId::SETTING, "setting.json", 1721},
    {DialogId::HOSPITAL, "hospitalinfo_ui_1.json", 1300},
    {DialogId::MONEY, "", 333},
    {DialogId::JEM, "", 3},
    {DialogId::RECRUIT, "recruit_ui.json", 699},
    {DialogId::CONSTRUCTION, "build_ui.json", 900},
    {DialogId::UNLOCK_LAND, "unlockplot_ui.json", 1500},
    {DialogId::MESSAGEBOX, "common_tips_ui.json", 7300},
    {DialogId::SHAREBOX, "system_tips.json", 2110},
    {DialogId::BAG, "bag_ui.json", 4800},
    {DialogId::HOSPITALNAME, "hospital_name_1.json", 2600},
    {DialogId::tech_ui_main, "research_ui_1.json", 1800},
    {DialogId::tech_ui_update, "research_ui_2.json", 1845},
    {DialogId::tech_ui_info, "research_ui_3.json", 1877},
    {DialogId::HOSPITALBROKE, "broke_ui.json", 2200},
    {DialogId::MemberInfo, "doctor_ui.json", 1400},
    {DialogId::PatientInfo, "patient_ui.json", 800},
    {DialogId::LANGUAGE, "language.json", 1730},
    {DialogId::HOSPITALTIPS, "setting_help.json", 2400},
    {DialogId::CHANGE_ACCOUNT, "change_account.json", 2500},
    {DialogId::RANK, "leaderboard.json", 2700},
    {DialogId::BILL, "bill_ui.json", 3200},
    {DialogId::QUEST, "dailyquest_ui.json", 12100},
    {DialogId::ACTIVES, "event_ui.json", 4000},
    {DialogId::REPAIR_ALL, "onekey_ui.json", 3800},
    {DialogId::OTHER_TECH, "visit_tech.json", 4300},
    {DialogId::FRIEND, "friend.json", 4400},
    {DialogId::STAGE_TARGET, "stage_ui.json", 4500},
    {DialogId::TARGET_INFO, "stageselected_ui.json", 4550},
    {DialogId::GAMBLE, "gamble_ui.json", 4600},
    {DialogId::TEST, "control_ui.json", 4700},
    {DialogId::QUEST_SYSTEM, "mainquest_ui.json", 5200},
    {DialogId::STATUS_BOARD, "statusshow_ui.json", 5600},
    {DialogId::PRAISE, "praise.json", 5800},
    {DialogId::SALARYTIPS, "salary.json", 5900},
    {DialogId::LEAVEPATIENT, "leavingpatient_ui.json", 6100},
    {DialogId::DIAMOND_TO_COIN, "pay.json", 2300},
    {DialogId::EMERGENCY, "emergencyselect_ui.json", 6300},
    {DialogId::DONATED_CASE, "donatebox_ui.json", 6500},
    {DialogId::EXP_CABINET, "donatebox_ui.json", 6500},
    {DialogId::EXP_DISTRIBUTE, "archives_2_ui.json", 6625},
    {DialogId::OFFICER, "officer.json", 6700},
    {DialogId::CARD, ""},
    {DialogId::HANDBOOK, "handbook_ui.json", 7020},
    {DialogId::CHRISTMAS, "christmas_ui.json", 7200},
    {DialogId::WAREHOUSE, "warehouse_ui.json", 7900},
    {DialogId::LIMIT, "limit_ui.json", 8000},
    {DialogId::BUILDING_UPGRADE, "construct_upgrade_ui.json"},
    {DialogId::BUY_WORKER, "common_spend_ui.json", 7700},
    {DialogId::BUILDING_TIPS, "room_info_ui.json"},
    {DialogId::PATIENT_RESULT, "patientresult_ui.json", 10000},
    {DialogId::EXPANSION, "expansion_ui.json", 8500},
    {DialogId::FINDRESULT, "findings_ui.json", 8600},
    {DialogId::CAUGHT, "caught_ui.json", 8700},
    {DialogId::FB_INVITE, "fbinvite_ui.json", 10100},
    {DialogId::OffLineView, "offline_trigger_ui.json", 10300},
    {DialogId::SystemReward, "system_reward_ui.json", 10600},
    {DialogId::STUDY, "study_1_ui.json", 10400},
    {DialogId::STUDYFINISH, "study_2_ui.json", 10500},
    {DialogId::SKILL_COMFIRM, ""},
    {DialogId::SKILL_CANCLE_CD, ""},
    {DialogId::GRANG_UNION, "grang_ui.json", 11000},
    {DialogId::CHAT_VIEW, "layer_chat.csb", 99100},
    {DialogId::UNION_QUEST, "union_task_ui.json", 11400},
    {DialogId::PLAYER_INFO, "playerinfo_ui.json", 11800},
    {DialogId::EASTER_SHOP, "easter_shop_ui.json", 11900},
    {DialogId::Achievement, "achievement_ui.json", 12300},
    {DialogId::Avatar, "avatar_ui.json", 12400},
    {DialogId::Christmas2017, "christmas_2017_ui.json", 12700},
    {DialogId::ACCOUNTLIST, "account_list.json"},
    {DialogId::GUIDE, "guideimg_ui.json", 12900},
    {DialogId::COMPETION, "jjc_ui.json", 12700},
    {DialogId::ACCELERATE, "killcd_ui.json", 13300},
    {DialogId::DAILYLOGIN, "dailylogin_ui.json", 13400},
    {DialogId::expChange, "expchange_ui.json", 9512354},
    {DialogId::NOTICE, "NoticeLinkUI.json", 46649},
    {DialogId::PARTH4TH, "4th_ui.json", 11900},
    {DialogId::VIDEOSTAFF, "video_staff_ui.json", 3114},
    {DialogId::STATUE, "statue_ui.json", 9512354},
    {DialogId::CARVIEW, "vehicles_ui.json", 11400},
    {DialogId::SALL_ALL, "sales_all_ui.json", 5100},
    {DialogId::ZHONGQIU, "midautumn_ui.json", 11400},
    {DialogId::SUPERPASS, "superpass_ui.json", 12400},
    {DialogId::RESETSPACE, "restspace_ui.json", 3},
    {DialogId::REDPACK, "redpack_ui.json", 12400},
    {DialogId::MAIL, "mailbox_ui.json", 11400},
    {DialogId::SUMMBER, "summer_2022_ui.json", 3},
    {DialogId::SUMMBEROVER, "summertip_2022_ui.json", 3},
    {DialogId::SUMMBEROVERPOPO, "superpass_pop_ui.json", 14400},
};

constexpr ButtonType buttons[] = {
    {ButtonId::DOCTOR, 203, 233, "ui_window_downleft1.json"},
    {ButtonId::PHONE, 214, 234, "ui_window_downleft2.json"},
    {ButtonId::SETTING, 205, 237, "ui_window_upleft_2.json"},
    {ButtonId::HOSPITAL, 230, 230, "ui_window_upleft_1.json"},
    {ButtonId::JEM, 213, 232, "ui_window_upright2.json"},
    {ButtonId::MONEY, 260, 231, "ui_window_upright1.json"},
    {ButtonId::RECRUIT, 202, 236, "ui_window_downright2.json"},
    {ButtonId::CONSTRUCTION, 201, 5099, "ui_window_downright1.json"},
    {ButtonId::BAG, 238, 261, "ui_window_upright3.json"},
    {ButtonId::COMMUNITY, 2900, 240, "ui_window_upleft_3.json"},
    {ButtonId::REPAIR_ALL, 3831, 3830, "ui_window_downright3.json"},
    {ButtonId::FRIEND, 211113, 211113, ""},
    {ButtonId::QUEST, 5097, 5098, "ui_window_downleft3.json"},
    {ButtonId::SALES, 211114, 211114, ""},
    {ButtonId::WAREHOUSE, 99999, 99999, ""},
    {ButtonId::PATIENT_RESULT_ICON, 211115, 211115, ""},
    {ButtonId::MENU, 10200, 10200, "menu_functions_ui.json"},
    {ButtonId::CHAT, 211116, 0, ""},
    {ButtonId::SUGGESTED, 211117, 0, ""},
    {ButtonId::CRYSTAL, 302, 300, "ui_window_upright4.json"},
};

constexpr ConstructionModel constructions[] = {
    {94, "keshi_reception_8th.json", 3}, {95, "keshi_reception_7th.json", 3},
    {96, "keshi_reception_6th.json", 3}, {97, "keshi_reception_5th.json", 3},
    {98, "keshi_reception_4th.json", 3}, {99, "keshi_reception.json", 3},
    {100, "keshi_diagnosis.json", 1800}, {101, "keshi_gaojizhenduan.json", 1800},
    {102, "keshi_xray.json", 3},         {103, "keshi_ward.json", 3},
    {104, "keshi_jingshen.json", 3},     {105, "keshi_lab.json", 3},
    {106, "keshi_ultrasound.json", 3},   {107, "keshi_mri.json", 3},
    {108, "keshi_sleep.json", 3},        {109, "keshi_gene.json", 3},
    {200, "keshi_pharmacy.json", 3},     {201, "keshi_zhushe.json", 3},
    {202, "keshi_zhengrong.json", 3},    {203, "keshi_dianji.json", 3},
    {204, "keshi_shoushu.json", 3},      {205, "keshi_wushu.json", 3},
    {206, "keshi_acupuncture.json", 3},  {207, "keshi_shenghua.json", 3},
    {208, "keshi_chuansong.json", 3},    {209, "keshi_wishing.json", 3},
    {210, "keshi_clone.json", 3},        {300, "keshi_lounge.json", 3},
    {302, "keshi_toilet.json", 3},       {304, "keshi_study.json", 3},
    {305, "keshi_icu.json", 3},
};

constexpr SceneObject scene_objects[] = {
    {"spring", "1", "spring"},    {"pillar", "1", "pillar_1"},  {"pillar", "2", "pillar_2"},
    {"pillar", "3", "pillar_1"},  {"pillar", "4", "pillar_4"},  {"pillar", "5", "pillar_3"},
    {"flower", "1", "flowers_1"}, {"flower", "2", "flowers_2"}, {"stone", "1", "stone_1"},
    {"stone", "2", "stone_2"},    {"stone", "3", "stone_3"},    {"chair", "2", "chair_2"},
    {"chair", "3", "chair_1"},    {"chair", "4", "chair_2"},    {"grass", "1", "grass_1"},
    {"tree", "1", "tree_1"},      {"tree", "2", "tree_2"},      {"tree", "3", "tree_3"},
    {"tree", "4", "tree_4"},
};

template <class Rows>
auto find(const Rows& rows, int id) {
    const auto row =
        std::find_if(std::begin(rows), std::end(rows), [&](const auto& r) { return r.id == id; });
    return row == std::end(rows) ? nullptr : row;
}

}  // namespace

const DialogType* GameConfig::Get_UI_DIALOG_TYPE(int dialog) {
    return find(dialogs, dialog);
}
const ButtonType* GameConfig::Get_UI_BTN_TYPE(int button) {
    return find(buttons, button);
}
const ConstructionModel* GameConfig::Get_CONSTRUCTION_MODEL(int room_type) {
    return find(constructions, room_type);
}
const ObjectType* GameConfig::Get_OBJECTS_TYPE(int device_type) {
    return ObjectType::get(device_type);
}
std::span<const ButtonType> GameConfig::Get_UI_BTN_TYPE() {
    return buttons;
}
std::span<const SceneObject> GameConfig::Get_OBJECTS_IN_SCENE() {
    return scene_objects;
}

void GameConfig::Init() {
    for (const ConstructionModel& model : constructions) {
        const auto file =
            std::filesystem::path("ui/ui_building").append(model.file).replace_extension("tmx").string();
        const auto text = engine::files().read(file);
        if (!text) {
            logError("no room can be of type " + std::to_string(model.id) + ": " + file + " is missing");
            continue;
        }
        const auto map = engine::readTileMap(*text, file);
        if (!map) continue;
        if (auto room = readRoomTemplate(*map, file)) templates_[model.id] = std::move(*room);
    }
}

const RoomTemplate* GameConfig::GetOfficeInfoByType(int room_type) const {
    const auto found = templates_.find(room_type);
    return found == templates_.end() ? nullptr : &found->second;
}
