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
    {DialogId::DOCTOR, "employee_ui_1.json"},
    {DialogId::PHONE, "phone_ui.json"},
    {DialogId::SETTING, "setting.json"},
    {DialogId::HOSPITAL, "hospitalinfo_ui_1.json"},
    {DialogId::RECRUIT, "recruit_ui.json"},
    {DialogId::CONSTRUCTION, "build_ui.json"},
    {DialogId::UNLOCK_LAND, "unlockplot_ui.json"},
    {DialogId::MESSAGEBOX, "common_tips_ui.json"},
    {DialogId::SHAREBOX, "system_tips.json"},
    {DialogId::BAG, "bag_ui.json"},
    {DialogId::HOSPITALNAME, "hospital_name_1.json"},
    {DialogId::tech_ui_main, "research_ui_1.json"},
    {DialogId::tech_ui_update, "research_ui_2.json"},
    {DialogId::tech_ui_info, "research_ui_3.json"},
    {DialogId::HOSPITALBROKE, "broke_ui.json"},
    {DialogId::MemberInfo, "doctor_ui.json"},
    {DialogId::PatientInfo, "patient_ui.json"},
    {DialogId::LANGUAGE, "language.json"},
    {DialogId::HOSPITALTIPS, "setting_help.json"},
    {DialogId::RANK, "leaderboard.json"},
    {DialogId::BILL, "bill_ui.json"},
    {DialogId::QUEST, "dailyquest_ui.json"},
    {DialogId::ACTIVES, "event_ui.json"},
    {DialogId::REPAIR_ALL, "onekey_ui.json"},
    {DialogId::OTHER_TECH, "visit_tech.json"},
    {DialogId::FRIEND, "friend.json"},
    {DialogId::STAGE_TARGET, "stage_ui.json"},
    {DialogId::TARGET_INFO, "stageselected_ui.json"},
    {DialogId::GAMBLE, "gamble_ui.json"},
    {DialogId::QUEST_SYSTEM, "mainquest_ui.json"},
    {DialogId::STATUS_BOARD, "statusshow_ui.json"},
    {DialogId::LEAVEPATIENT, "leavingpatient_ui.json"},
    {DialogId::DIAMOND_TO_COIN, "pay.json"},
    {DialogId::EMERGENCY, "emergencyselect_ui.json"},
    {DialogId::DONATED_CASE, "donatebox_ui.json"},
    {DialogId::EXP_CABINET, "donatebox_ui.json"},
    {DialogId::EXP_DISTRIBUTE, "archives_2_ui.json"},
    {DialogId::OFFICER, "officer.json"},
    {DialogId::HANDBOOK, "handbook_ui.json"},
    {DialogId::CHRISTMAS, "christmas_ui.json"},
    {DialogId::WAREHOUSE, "warehouse_ui.json"},
    {DialogId::LIMIT, "limit_ui.json"},
    {DialogId::BUILDING_UPGRADE, "construct_upgrade_ui.json"},
    {DialogId::BUY_WORKER, "common_spend_ui.json"},
    {DialogId::BUILDING_TIPS, "room_info_ui.json"},
    {DialogId::PATIENT_RESULT, "patientresult_ui.json"},
    {DialogId::EXPANSION, "expansion_ui.json"},
    {DialogId::FINDRESULT, "findings_ui.json"},
    {DialogId::CAUGHT, "caught_ui.json"},
    {DialogId::FB_INVITE, "fbinvite_ui.json"},
    {DialogId::OffLineView, "offline_trigger_ui.json"},
    {DialogId::SystemReward, "system_reward_ui.json"},
    {DialogId::STUDY, "study_1_ui.json"},
    {DialogId::STUDYFINISH, "study_2_ui.json"},
    {DialogId::GRANG_UNION, "grang_ui.json"},
    {DialogId::CHAT_VIEW, "layer_chat.csb"},
    {DialogId::UNION_QUEST, "union_task_ui.json"},
    {DialogId::PLAYER_INFO, "playerinfo_ui.json"},
    {DialogId::EASTER_SHOP, "easter_shop_ui.json"},
    {DialogId::Achievement, "achievement_ui.json"},
    {DialogId::Avatar, "avatar_ui.json"},
    {DialogId::ACCOUNTLIST, "account_list.json"},
    {DialogId::GUIDE, "guideimg_ui.json"},
    {DialogId::COMPETION, "jjc_ui.json"},
    {DialogId::ACCELERATE, "killcd_ui.json"},
    {DialogId::DAILYLOGIN, "dailylogin_ui.json"},
    {DialogId::expChange, "expchange_ui.json"},
    {DialogId::NOTICE, "NoticeLinkUI.json"},
    {DialogId::PARTH4TH, "4th_ui.json"},
    {DialogId::VIDEOSTAFF, "video_staff_ui.json"},
    {DialogId::STATUE, "statue_ui.json"},
    {DialogId::CARVIEW, "vehicles_ui.json"},
    {DialogId::SALL_ALL, "sales_all_ui.json"},
    {DialogId::ZHONGQIU, "midautumn_ui.json"},
    {DialogId::SUPERPASS, "superpass_ui.json"},
    {DialogId::RESETSPACE, "restspace_ui.json"},
    {DialogId::REDPACK, "redpack_ui.json"},
    {DialogId::MAIL, "mailbox_ui.json"},
    {DialogId::SUMMBER, "summer_2022_ui.json"},
    {DialogId::SUMMBEROVER, "summertip_2022_ui.json"},
    {DialogId::SUMMBEROVERPOPO, "superpass_pop_ui.json"},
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
    {ButtonId::CRYSTAL, 302, 300, "ui_window_upright4.json"},
};

constexpr ConstructionModel constructions[] = {
    {94, "keshi_reception_8th.json"}, {95, "keshi_reception_7th.json"},  {96, "keshi_reception_6th.json"},
    {97, "keshi_reception_5th.json"}, {98, "keshi_reception_4th.json"},  {99, "keshi_reception.json"},
    {100, "keshi_diagnosis.json"},    {101, "keshi_gaojizhenduan.json"}, {102, "keshi_xray.json"},
    {103, "keshi_ward.json"},         {104, "keshi_jingshen.json"},      {105, "keshi_lab.json"},
    {106, "keshi_ultrasound.json"},   {107, "keshi_mri.json"},           {108, "keshi_sleep.json"},
    {109, "keshi_gene.json"},         {200, "keshi_pharmacy.json"},      {201, "keshi_zhushe.json"},
    {202, "keshi_zhengrong.json"},    {203, "keshi_dianji.json"},        {204, "keshi_shoushu.json"},
    {205, "keshi_wushu.json"},        {206, "keshi_acupuncture.json"},   {207, "keshi_shenghua.json"},
    {208, "keshi_chuansong.json"},    {209, "keshi_wishing.json"},       {210, "keshi_clone.json"},
    {300, "keshi_lounge.json"},       {302, "keshi_toilet.json"},        {304, "keshi_study.json"},
    {305, "keshi_icu.json"},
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
