/*
 * Ties each DialogId to the layout of its window and to the function that makes the screen inside
 * it, in one table that callers read through a span. A row gives that function as screen<T>()
 * where the window and the type are enough, and as makeSafe<...> where the screen's constructor
 * wants one more value. Code that opens a window, as books_sheet does, names only the DialogId and
 * needn't include the screen's header; the headers come together here instead. The table is built
 * on the first call and doesn't change afterwards.
 */
#include "ui/all_windows.h"

#include "app/config/dialog_id.h"
#include "ui/absence/away_mode_view.h"
#include "ui/account/account_list.h"
#include "ui/advisor/patient_log_view.h"
#include "ui/advisor/phone_view.h"
#include "ui/books/bill_view.h"
#include "ui/books/hospital_books.h"
#include "ui/chat/chat_view.h"
#include "ui/contests/arena_view.h"
#include "ui/daily/daily_login_view.h"
#include "ui/daily/daily_quest_view.h"
#include "ui/daily/lucky_wheel_view.h"
#include "ui/devices/repair_all.h"
#include "ui/dormitory/dorm_view.h"
#include "ui/events/event_shop.h"
#include "ui/events/events_view.h"
#include "ui/events/red_packet_view.h"
#include "ui/events/season_pass_reward.h"
#include "ui/events/season_pass_view.h"
#include "ui/events/summer_over.h"
#include "ui/events/summer_view.h"
#include "ui/facilities/distribute_view.h"
#include "ui/facilities/safe_view.h"
#include "ui/facilities/statue_view.h"
#include "ui/facilities/status_board.h"
#include "ui/films/film_shop_view.h"
#include "ui/friends/friends_view.h"
#include "ui/friends/invite_friends_view.h"
#include "ui/grounds/expansion_view.h"
#include "ui/grounds/unlock_land_view.h"
#include "ui/help/hospital_tips.h"
#include "ui/honours/achievement_book.h"
#include "ui/honours/achievement_head.h"
#include "ui/mail/mailbox_view.h"
#include "ui/notices/gifts_view.h"
#include "ui/notices/notice_link.h"
#include "ui/offers/offers_view.h"
#include "ui/patients/emergency_challenge_view.h"
#include "ui/patients/guide_tips_view.h"
#include "ui/patients/handbook_view.h"
#include "ui/patients/leaving_patient_view.h"
#include "ui/patients/patient_info_view.h"
#include "ui/patients/patient_limit_view.h"
#include "ui/progress/goal_view.h"
#include "ui/progress/hospital_name_view.h"
#include "ui/progress/quest_view.h"
#include "ui/progress/research_view.h"
#include "ui/rooms/accelerate.h"
#include "ui/rooms/build_menu.h"
#include "ui/rooms/buy_builder.h"
#include "ui/rooms/room_upgrade.h"
#include "ui/rooms/warehouse.h"
#include "ui/settings/language_view.h"
#include "ui/settings/settings_view.h"
#include "ui/staff/experience_trade_view.h"
#include "ui/staff/member_info_view.h"
#include "ui/staff/officer_view.h"
#include "ui/staff/recruit_view.h"
#include "ui/staff/staff_view.h"
#include "ui/staff/study_over_view.h"
#include "ui/staff/study_view.h"
#include "ui/things/bag.h"
#include "ui/things/coins_for_gems.h"
#include "ui/unions/union_quest_view.h"
#include "ui/unions/unions_window.h"
#include "ui/vehicles/car_view.h"
#include "ui/visitors/caught_view.h"
#include "ui/visitors/find_result_view.h"
#include "ui/visits/player_info_view.h"
#include "ui/visits/rank_view.h"
#include "ui/visits/visited_research_view.h"
#include "ui/windows/message_box.h"

namespace {

// Makes a SafeView for one kind of safe, with the kind fixed at compile time. SafeView wants a
// Safe besides the window; as a template argument it leaves each instantiation a plain function of
// the window alone, which can stand in a row without an object to carry the value. So
// makeSafe<Safe::box> serves donation_box and makeSafe<Safe::cabinet> serves experience_cabinet,
// both on donatebox_ui.layout. Another kind of safe needs a row with its own argument, but no new
// function.
template <Safe safe>
std::unique_ptr<DialogScreen> makeSafe(engine::Panel& window) {
    // The caller becomes the sole owner, through a pointer to the base class. SafeView must
    // therefore stay derived from DialogScreen, and DialogScreen must keep a virtual destructor,
    // or deleting the screen wouldn't reach SafeView's own members. The window goes in by
    // reference and isn't owned by the pointer returned here.
    return std::make_unique<SafeView>(window, safe);
}

}  // namespace

// Gives a view of the same rows on each call, not a copy, so the result is cheap to pass by value.
// The first call builds the table; the language lets one thread do that while others wait for it
// to finish. A new window needs its DialogId, a row here and the include of its screen's header
// above.
std::span<const WindowRow> allWindows() {
    using enum WindowPlace;
    // A row holds the DialogId, the layout, the maker of the screen and then, where needed, the
    // place and the flags. Fields go by position, so a row with flags must name its place too:
    // visited_research says centre before leaves_later. Flags join with |, as chat does with
    // at_once | uncounted. Rows that end sooner take the defaults of WindowRow. Find a row by its
    // DialogId, not by its layout: donatebox_ui.layout stands in two rows, and repair_all uses
    // onekey_ui.layout. EventShopWindow serves several rows, told apart by their Season.
    static const WindowRow windows[] = {
        {DialogId::staff, "employee_ui_1.layout", screen<StaffView>()},
        {DialogId::phone, "phone_ui.layout", screen<PhoneView>(), phone, leaves_later},
        {DialogId::settings, "setting.layout", screen<SettingsView>()},
        {DialogId::hospital_books, "hospitalinfo_ui_1.layout", screen<HospitalBooks>()},
        {DialogId::recruit, "recruit_ui.layout", screen<RecruitView>()},
        {DialogId::build_menu, "build_ui.layout", screen<BuildMenu>(), bottom},
        {DialogId::unlock_land, "unlockplot_ui.layout", screen<UnlockLandView>()},
        {DialogId::question, "common_tips_ui.layout", screen<MessageBox>(), veiled, leaves_later},
        {DialogId::bag, "bag_ui.layout", screen<Bag>()},
        {DialogId::hospital_name, "hospital_name_1.layout", screen<HospitalNameView>(), veiled, leaves_later},
        {DialogId::research, "research_ui_1.layout", screen<ResearchView>(), veiled, leaves_later},
        {DialogId::research_step, "research_ui_2.layout", screen<ResearchStepView>()},
        {DialogId::research_info, "research_ui_3.layout", screen<ResearchInfoView>()},
        {DialogId::out_of_money, "broke_ui.layout", screen<OutOfMoneyView>(), centre, uncounted},
        {DialogId::member, "doctor_ui.layout", screen<MemberInfoView>(), bottom},
        {DialogId::patient, "patient_ui.layout", screen<PatientInfoView>(), bottom},
        {DialogId::language, "language.layout", screen<LanguageView>()},
        {DialogId::help, "setting_help.layout", screen<HospitalTips>()},
        {DialogId::rankings, "leaderboard.layout", screen<RankView>()},
        {DialogId::bill, "bill_ui.layout", screen<BillView>()},
        {DialogId::daily_quests, "dailyquest_ui.layout", screen<DailyQuestView>()},
        {DialogId::events, "event_ui.layout", screen<EventsView>(), veiled, leaves_later},
        {DialogId::repair_all, "onekey_ui.layout", screen<RepairAll>()},
        {DialogId::visited_research, "visit_tech.layout", screen<VisitedResearchView>(), centre,
         leaves_later},
        {DialogId::friends, "friend.layout", screen<FriendsView>(), bottom, leaves_later},
        {DialogId::goals, "stage_ui.layout", screen<GoalsView>()},
        {DialogId::goal, "stageselected_ui.layout", screen<GoalView>()},
        {DialogId::lucky_wheel, "gamble_ui.layout", screen<LuckyWheelView>(), veiled, leaves_later},
        {DialogId::main_quest, "mainquest_ui.layout", screen<QuestView>()},
        {DialogId::status_board, "statusshow_ui.layout", screen<StatusBoardView>()},
        {DialogId::leaving_patients, "leavingpatient_ui.layout", screen<LeavingPatientView>(), bottom,
         leaves_later},
        {DialogId::coins_for_gems, "pay.layout", screen<CoinsForGems>()},
        {DialogId::emergency, "emergencyselect_ui.layout", screen<EmergencyChallengeView>(), veiled,
         leaves_later},
        {DialogId::donation_box, "donatebox_ui.layout", makeSafe<Safe::box>},
        {DialogId::experience_cabinet, "donatebox_ui.layout", makeSafe<Safe::cabinet>},
        {DialogId::give_experience, "archives_2_ui.layout", screen<DistributeView>()},
        {DialogId::officer, "officer.layout", screen<OfficerView>(), veiled, leaves_later},
        {DialogId::handbook, "handbook_ui.layout", screen<HandbookView>(), veiled, leaves_later},
        {DialogId::christmas_shop, "christmas_ui.layout", screen<EventShopWindow<Season::christmas>>()},
        {DialogId::warehouse, "warehouse_ui.layout", screen<WarehouseView>(), veiled, at_once},
        {DialogId::patient_limit, "limit_ui.layout", screen<PatientLimitView>()},
        {DialogId::room_upgrade, "construct_upgrade_ui.layout", screen<RoomUpgradeView>(), veiled, at_once},
        {DialogId::buy_builder, "common_spend_ui.layout", screen<BuyBuilder>()},
        {DialogId::room_info, "room_info_ui.layout", screen<RoomInfoView>(), veiled, at_once},
        {DialogId::patient_log, "patientresult_ui.layout", screen<PatientLogView>()},
        {DialogId::expansions, "expansion_ui.layout", screen<ExpansionView>()},
        {DialogId::verdict, "findings_ui.layout", screen<FindResultView>()},
        {DialogId::caught, "caught_ui.layout", screen<CaughtView>()},
        {DialogId::invite_friends, "fbinvite_ui.layout", screen<InviteFriendsView>()},
        {DialogId::away_mode, "offline_trigger_ui.layout", screen<AwayModeView>()},
        {DialogId::gifts, "system_reward_ui.layout", screen<GiftsView>()},
        {DialogId::study, "study_1_ui.layout", screen<StudyView>()},
        {DialogId::study_over, "study_2_ui.layout", screen<StudyOverView>()},
        {DialogId::unions, "grang_ui.layout", screen<UnionsWindow>()},
        {DialogId::chat, "layer_chat.layout", screen<ChatView>(), corner, at_once | uncounted},
        {DialogId::union_quests, "union_task_ui.layout", screen<UnionQuestView>()},
        {DialogId::player, "playerinfo_ui.layout", screen<PlayerInfoView>()},
        {DialogId::easter_shop, "easter_shop_ui.layout", screen<EventShopWindow<Season::easter>>()},
        {DialogId::achievements, "achievement_ui.layout", screen<AchievementBook>()},
        {DialogId::avatar, "avatar_ui.layout", screen<AchievementHead>()},
        {DialogId::accounts, "account_list.layout", screen<AccountListView>(), veiled, at_once},
        {DialogId::guide, "guideimg_ui.layout", screen<GuideTipsView>()},
        {DialogId::tournament, "jjc_ui.layout", screen<TournamentView>()},
        {DialogId::speed_up, "killcd_ui.layout", screen<AccelerateView>()},
        {DialogId::daily_login, "dailylogin_ui.layout", screen<DailyLoginView>()},
        {DialogId::trade_experience, "expchange_ui.layout", screen<ExperienceTradeView>()},
        {DialogId::notices, "NoticeLinkUI.layout", screen<NoticeLink>(), shaded},
        {DialogId::party_shop, "4th_ui.layout", screen<EventShopWindow<Season::party>>()},
        {DialogId::film_shop, "video_staff_ui.layout", screen<FilmShopView>()},
        {DialogId::statue, "statue_ui.layout", screen<StatueView>()},
        {DialogId::car_park, "vehicles_ui.layout", screen<CarView>()},
        {DialogId::offers, "sales_all_ui.layout", screen<OffersView>()},
        {DialogId::mid_autumn_shop, "midautumn_ui.layout", screen<EventShopWindow<Season::mid_autumn>>()},
        {DialogId::season_pass, "superpass_ui.layout", screen<SeasonPassView>()},
        {DialogId::dormitory, "restspace_ui.layout", screen<DormView>()},
        {DialogId::red_packet, "redpack_ui.layout", screen<RedPacketView>()},
        {DialogId::mail, "mailbox_ui.layout", screen<MailboxView>()},
        {DialogId::summer, "summer_2022_ui.layout", screen<SummerView>()},
        {DialogId::summer_over, "summertip_2022_ui.layout", screen<SummerOver>()},
        {DialogId::pass_reward, "superpass_pop_ui.layout", screen<SeasonPassReward>()},
    };
    // The span takes its length from the array, so adding a row means changing no count. It owns
    // nothing and points into the array, which is why that has to be static: with an ordinary
    // local the span would dangle as soon as this returns. The rows are const, so callers can read
    // them but not alter them for one another.
    return windows;
}
