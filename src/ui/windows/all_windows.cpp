/*
 * Pairs the number of each window with a function that makes the screen for it. allWindows() gives
 * the whole table to its caller, and no screen is built until one of those functions is called
 * with the panel it is to fill. Most entries get their function from screen<T>(), where T is the
 * class of the screen; the two safes get theirs from makeSafe, because their class needs to know
 * which safe it shows.
 */
#include "ui/windows/all_windows.h"

#include "app/config/game_config.h"
#include "ui/account/account_list.h"
#include "ui/advisor/patient_log_view.h"
#include "ui/advisor/phone_view.h"
#include "ui/books/bill_ui.h"
#include "ui/books/hospital_statistics_ui.h"
#include "ui/daily/daily_login_view.h"
#include "ui/daily/daily_quest_view.h"
#include "ui/daily/gamble_view.h"
#include "ui/devices/repair_all.h"
#include "ui/dormitory/dorm_view.h"
#include "ui/facilities/distribute_view.h"
#include "ui/facilities/safe_view.h"
#include "ui/facilities/statue_view.h"
#include "ui/facilities/status_board.h"
#include "ui/grounds/expansion_view.h"
#include "ui/grounds/unlock_land_dialog.h"
#include "ui/help/hospital_tips.h"
#include "ui/honours/achievement_book.h"
#include "ui/honours/achievement_head.h"
#include "ui/mail/mailbox_view.h"
#include "ui/notices/notice_link.h"
#include "ui/notices/system_reward_view.h"
#include "ui/patients/emergency_challenge_view.h"
#include "ui/patients/guide_tips_view.h"
#include "ui/patients/hand_book_view.h"
#include "ui/patients/leave_patient_view.h"
#include "ui/patients/limit_ui_view.h"
#include "ui/patients/patient_info_view.h"
#include "ui/progress/goal_view.h"
#include "ui/progress/hospital_name_view.h"
#include "ui/progress/quest_view.h"
#include "ui/progress/research_view.h"
#include "ui/rooms/accelerate.h"
#include "ui/rooms/buy_worker.h"
#include "ui/rooms/construction_upgrade.h"
#include "ui/rooms/constructs_dialog.h"
#include "ui/rooms/warehouse.h"
#include "ui/settings/language_ui_logic.h"
#include "ui/settings/setting_ui_logic.h"
#include "ui/staff/exp_change_view.h"
#include "ui/staff/member_info_view.h"
#include "ui/staff/member_mgr.h"
#include "ui/staff/officer_view.h"
#include "ui/staff/recruit_view.h"
#include "ui/staff/study_over_view.h"
#include "ui/staff/study_view.h"
#include "ui/things/bag.h"
#include "ui/things/diamond_to_coin.h"
#include "ui/unions/grang_union_view.h"
#include "ui/unions/union_quest_view.h"
#include "ui/vehicles/car_view.h"
#include "ui/visitors/caught_view.h"
#include "ui/visitors/find_result_view.h"
#include "ui/visits/other_tech_view.h"
#include "ui/visits/player_info_view.h"
#include "ui/visits/rank_view.h"
#include "ui/windows/message_box.h"

namespace {

// One class, SafeView, serves two windows. A maker is given the panel and nothing else, so the
// kind of safe can't come in as an argument. As a template parameter it yields two separate
// functions, each with its kind fixed: makeSafe<Safe::box> for DONATED_CASE and
// makeSafe<Safe::cabinet> for EXP_CABINET.
template <Safe safe>
std::unique_ptr<DialogScreen> makeSafe(engine::Panel& window) {
    // The view leaves here as its base class and is later destroyed through it, so DialogScreen
    // needs a virtual destructor.
    return std::make_unique<SafeView>(window, safe);
}

}  // namespace

// Builds a new map at each call and returns it by value, so a caller may change its own without
// touching another's. The map sorts by number, and the order of the entries below has no effect. A
// number may stand here only once: of two entries with the same number one would be dropped
// without a word. A new window needs its entry here as well as its class.
std::map<int, MakeScreen> allWindows() {
    // The two sides don't always share a name, so go by the pair: QUEST opens DailyQuestView while
    // QUEST_SYSTEM opens QuestView, RESETSPACE opens DormView, and PATIENT_RESULT opens
    // PatientLogView. Note also that screen<T>() is called here and its result is stored, whereas
    // makeSafe<...> is itself the maker and goes in without a call. The entries are copied from
    // the braces into the map, so a maker has to be copyable.
    return {
        {DialogId::ACCELERATE, screen<AccelerateView>()},
        {DialogId::ACCOUNTLIST, screen<AccountListView>()},
        {DialogId::Avatar, screen<AchievementHead>()},
        {DialogId::BAG, screen<Bag>()},
        {DialogId::BILL, screen<BillUI>()},
        {DialogId::Achievement, screen<AchievementBook>()},
        {DialogId::BUILDING_TIPS, screen<OfficeInfo>()},
        {DialogId::BUILDING_UPGRADE, screen<ConstructionUpgradeView>()},
        {DialogId::BUY_WORKER, screen<BuyWorker>()},
        {DialogId::CARVIEW, screen<CarView>()},
        {DialogId::CAUGHT, screen<CaughtView>()},
        {DialogId::CONSTRUCTION, screen<ConstructsDialog>()},
        {DialogId::DIAMOND_TO_COIN, screen<DiamondToCoin>()},
        {DialogId::DAILYLOGIN, screen<DailyLoginView>()},
        {DialogId::DOCTOR, screen<MemberMgr>()},
        {DialogId::DONATED_CASE, makeSafe<Safe::box>},
        {DialogId::EMERGENCY, screen<EmergencyChallengeView>()},
        {DialogId::EXPANSION, screen<ExpansionView>()},
        {DialogId::EXP_CABINET, makeSafe<Safe::cabinet>},
        {DialogId::EXP_DISTRIBUTE, screen<DistributeView>()},
        {DialogId::expChange, screen<expChangeUi>()},
        {DialogId::FINDRESULT, screen<FindResultView>()},
        {DialogId::GAMBLE, screen<GambleView>()},
        {DialogId::GRANG_UNION, screen<GrangUnionView>()},
        {DialogId::GUIDE, screen<GuideTipsView>()},
        {DialogId::HANDBOOK, screen<HandBookView>()},
        {DialogId::HOSPITAL, screen<HospitalStatisticsUI>()},
        {DialogId::HOSPITALBROKE, screen<HospitalBrokeLogic>()},
        {DialogId::HOSPITALNAME, screen<HospitalNameView>()},
        {DialogId::HOSPITALTIPS, screen<HospitalTips>()},
        {DialogId::LANGUAGE, screen<LanguageUILogic>()},
        {DialogId::LEAVEPATIENT, screen<LeavePatientView>()},
        {DialogId::LIMIT, screen<LimitUiView>()},
        {DialogId::MemberInfo, screen<MemberInfoView>()},
        {DialogId::MAIL, screen<MailboxView>()},
        {DialogId::MESSAGEBOX, screen<MessageBox>()},
        {DialogId::NOTICE, screen<NoticeLink>()},
        {DialogId::OFFICER, screen<OfficerView>()},
        {DialogId::PATIENT_RESULT, screen<PatientLogView>()},
        {DialogId::OTHER_TECH, screen<Other_TechView>()},
        {DialogId::PHONE, screen<PhoneView>()},
        {DialogId::PLAYER_INFO, screen<PlayerInfoView>()},
        {DialogId::PatientInfo, screen<PatientInfoView>()},
        {DialogId::QUEST, screen<DailyQuestView>()},
        {DialogId::QUEST_SYSTEM, screen<QuestView>()},
        {DialogId::RANK, screen<RankView>()},
        {DialogId::RECRUIT, screen<RecruitView>()},
        {DialogId::REPAIR_ALL, screen<RepairAll>()},
        {DialogId::RESETSPACE, screen<DormView>()},
        {DialogId::SETTING, screen<SettingUILogic>()},
        {DialogId::SHAREBOX, screen<ShareBox>()},
        {DialogId::SystemReward, screen<System_reward_view>()},
        {DialogId::STATUE, screen<StatueView>()},
        {DialogId::STATUS_BOARD, screen<StatusBoardView>()},
        {DialogId::UNION_QUEST, screen<UnionQuestView>()},
        {DialogId::UNLOCK_LAND, screen<UnlockLand>()},
        {DialogId::STUDY, screen<StudyView>()},
        {DialogId::STUDYFINISH, screen<StudyOverView>()},
        {DialogId::STAGE_TARGET, screen<StageTargetGrid>()},
        {DialogId::TARGET_INFO, screen<StageTargetInfo>()},
        {DialogId::tech_ui_info, screen<TechInfoView>()},
        {DialogId::tech_ui_main, screen<TechMainView>()},
        {DialogId::tech_ui_update, screen<TechUpdateView>()},
        {DialogId::WAREHOUSE, screen<WarehouseView>()},
    };
}
