#include "ui/session/loading_steps.h"

#include "app/advisor/strategy_mgr.h"
#include "app/app.h"
#include "app/chat/chat_mgr.h"
#include "app/config/layers.h"
#include "app/contests/competion_mgr.h"
#include "app/contests/emergencies.h"
#include "app/daily/daily_login.h"
#include "app/daily/daily_quests.h"
#include "app/daily/lucky_wheel.h"
#include "app/dataModel/hospital_info.h"
#include "app/devices/device_mgr.h"
#include "app/events/actives_mgr.h"
#include "app/events/event_purse.h"
#include "app/events/festival_patients.h"
#include "app/events/gift_pile.h"
#include "app/events/seasons.h"
#include "app/facilities/donate_and_cabinet_data.h"
#include "app/films/ad_to_sundry.h"
#include "app/friends/friends.h"
#include "app/mail/system_gifts.h"
#include "app/mail/system_reward.h"
#include "app/map/expansion_mgr.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/map/path_manager.h"
#include "app/map/tile_mgr.h"
#include "app/net_sock.h"
#include "app/people/role_manger.h"
#include "app/placing/warehouse.h"
#include "app/progress/achievement_view.h"
#include "app/progress/daily_bill.h"
#include "app/progress/disease_record.h"
#include "app/progress/guide_mgr.h"
#include "app/progress/hospital_info_statistics.h"
#include "app/progress/ranking.h"
#include "app/progress/sought_patients.h"
#include "app/progress/stage_target.h"
#include "app/progress/system_quest.h"
#include "app/progress/system_tech_logic.h"
#include "app/rooms/accelerate.h"
#include "app/rooms/constructs_mgr.h"
#include "app/rooms/new_room_types.h"
#include "app/rooms/worker.h"
#include "app/unions/union_gifts.h"
#include "app/unions/union_mgr.h"
#include "app/vehicles/car_mgr.h"
#include "app/views/reward_animate.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/visitors/ai_ext.h"
#include "app/visitors/invited.h"
#include "engine/engine.h"
#include "net/interfaces.h"
#include "net/interfaces/login_data.h"
#include "shell/shell.h"
#include "ui/absence/offline_reward_view.h"
#include "ui/account/account_list.h"
#include "ui/advisor/message_view.h"
#include "ui/contests/arena_news.h"
#include "ui/contests/arena_signs.h"
#include "ui/contests/stage_screens.h"
#include "ui/contests/trouble_sign.h"
#include "ui/daily/day_signs.h"
#include "ui/dormitory/dorm_item.h"
#include "ui/editor/editor_pannel.h"
#include "ui/events/caught_rabbit.h"
#include "ui/events/season_place.h"
#include "ui/events/summer_signs.h"
#include "ui/events/super_pass_news.h"
#include "ui/events/whats_on.h"
#include "ui/facilities/safe_buildings.h"
#include "ui/facilities/status_board.h"
#include "ui/films/film_signs.h"
#include "ui/films/house_films.h"
#include "ui/honours/achievement_news.h"
#include "ui/hud/booster_clocks.h"
#include "ui/hud/menu_manager.h"
#include "ui/mail/mailbox.h"
#include "ui/mail/recall.h"
#include "ui/notices/gift_sign.h"
#include "ui/offers/card_building.h"
#include "ui/progress/goal_sign.h"
#include "ui/progress/guide_view.h"
#include "ui/progress/level_up_view.h"
#include "ui/progress/quest_view.h"
#include "ui/progress/research_building.h"
#include "ui/rooms/change_wallpaper.h"
#include "ui/staff/new_colleague.h"
#include "ui/unions/key_boxes.h"
#include "ui/unions/quest_signs.h"
#include "ui/unions/union_building.h"
#include "ui/visits/visit_view.h"
#include "ui/windows/dialog_manager.h"

namespace {

net_sock& server() {
    return net_sock::getInstance();
}

void layGround() {
    TileMgr::getInstance().Init(MapMgr::getInstance().plan(), app().player_id, engine::random());
}

void askForRanking() {
    if (!reportForRanking()) server().send("get_leardboard_list");
}

// The server list shows the hospital by its name and level.
void rememberOnServerList() {
    if (!shell().isPhone()) return;
    auto& hospital = HospitalInfo::getInstance();
    if (auto* list = EventDelegate::get<interfaces::LoginData>()) {
        list->updateRecordList({app().server_ip, hospital.GetLevel(), hospital.GetName()});
    }
}

void initToasts() {
    if (auto* tips = UILayerInit::getInstance().GetUILayer(tips_layer)) ToastTips::getInstance().Init(*tips);
}

// A device without an advertiser shows those of the house.
void initFilms() {
    auto* const advertiser = dynamic_cast<AdBridge*>(&shell());
    adToSundry::getInstance().initAdToSundry(advertiser ? *advertiser : HouseFilms::getInstance());
}

void findWays() {
    PathManager::getInstance().Init(MapMgr::getInstance().plan());
}

}  // namespace

std::span<const LoadingGate> loadingGates() {
    static const LoadingGate gates[] = {
        {3, [] { return MapMgr::getInstance().getIsMapInitFinish(); }},
        {4, [] { return ExpansionMgr::getInstance().getIsLoadFinish(); }},
        {5, [] { return HospitalInfo::getInstance().isLoadLevel(); }},
        {37, [] { return ConstructsMgr::getInstance().IsAllConstructionsCreated(); }},
        {44, [] { return RoleManger::getInstance().isStaffThere(); }},
        {45, [] { return AchievementView::getInstance().isLoaded(); }},
    };
    return gates;
}

std::span<const LoadingAction> loadingActions() {
    static const LoadingAction actions[] = {
        {1, initToasts},
        {2, layGround},
        {3, [] { server().reportAgain(); }},
        {3, [] { server().send("heartbeat"); }},
        {3, [] { LuckyWheel::getInstance().initEvent(); }},
        {3, [] { HospitalInfo::getInstance().InitSocketListener(); }},
        {3, [] { StageTarget::getInstance().Init(); }},
        {3, [] { DiseaseRecord::getInstance().init(); }},
        {3, [] { ExpansionMgr::getInstance(); }},
        {3, [] { Invited::getInstance(); }},
        {4, [] { ObjectsLoader::getInstance().Init(); }},
        {4, [] { HospitalInfo::getInstance().send(); }},
        {6, [] { MenuManager::getInstance().InitAllItems(); }},
        {7, [] { worker::getInstance().init(); }},
        {7, findWays},
        {8, [] { DeviceMgr::getInstance().Init(); }},
        {9, [] { RewardAnimate::getInstance().init(); }},
        {9, [] { Accelerate::getInstance().init(); }},
        {9, [] { system_tech_logic::getInstance().init(); }},
        {10, [] { DiseaseRecord::getInstance().refresh(); }},
        {11, [] { DialogManager::getInstance(); }},
        {11, [] { BoosterClocks::getInstance().init(); }},
        {11, [] { EditorPannel::getInstance(); }},
        {11, [] { Emergencies::getInstance(); }},
        {11, [] { GoalSign::getInstance().init(); }},
        {11, [] { DaySigns::getInstance().init(); }},
        {11, [] { DailyQuests::getInstance().initEvent(); }},
        {11, [] { Mailbox::getInstance().init(); }},
        {11, [] { System_reward::getInstance().initEvent(); }},
        {11, [] { GiftSign::getInstance().init(); }},
        {11, [] { SystemGifts::getInstance().initEvent(); }},
        {11, [] { VisitView::getInstance().init(); }},
        {11, [] { system_tech_main::getInstance().init(); }},
        {11, [] { DonatedCase::getInstance().init(); }},
        {11, [] { ExpCabinet::getInstance().init(); }},
        {11, [] { DormItems::getInstance().init(); }},
        {11, [] { status_board::getInstance().init(); }},
        {11, [] { NewRoomTypes::getInstance(); }},
        {11, [] { ChangeWallpaper::getInstance(); }},
        {36, [] { GuideMgr::getInstance(); }},
        {36, [] { HospitalInfoStatistics::getInstance().initHospitalInfoFunc(); }},
        {36, [] { ConstructsMgr::getInstance().Init(); }},
        {37, [] { RoleManger::getInstance().init(); }},
        {37, [] { ActivesMgr::getInstance().init(); }},
        {37, [] { Seasons::getInstance().init(); }},
        {37, [] { SeasonPlace::getInstance().init(); }},
        {37, [] { SummerSigns::getInstance().init(); }},
        {37, [] { SuperPassNews::getInstance().init(); }},
        {37, [] { BoxMgr::getInstance().init(); }},
        {37, [] { RedPack::getInstance().init(); }},
        {37, [] { VideoRewardMgr::getInstance().init(); }},
        {37, initFilms},
        {37, [] { AiExt::getInstance(); }},
        {37, [] { CaughtRabbit::getInstance().init(); }},
        {37, [] { StageTarget::getInstance().RequestCurrentTargetInfo(); }},
        {37,
         [] {
             StageScreens::getInstance();
             TroubleSign::getInstance();
         }},
        {39, [] { CarMgr::getInstance().init(); }},
        {39, [] { QuestNews::getInstance().init(); }},
        {39, [] { system_quest::getInstance().InitListener(); }},
        {39, [] { SoughtPatients::getInstance().init(); }},
        {41, [] { DonateAndCabinetData::getInstance().InitSocketListener(); }},
        {43, [] { EventPurse::getInstance().init(); }},
        {43, [] { FestivalPatients::getInstance().init(); }},
        {44, [] { ArenaSigns::getInstance().init(); }},
        {44, [] { ArenaNews::getInstance(); }},
        {44, [] { CompetionMgr::getInstance().initEvent(); }},
        {44, [] { UnionQuestSigns::getInstance().init(); }},
        {44, [] { UnionBuilding::getInstance().init(); }},
        {44, [] { UnionKeyReward::getInstance().listen(); }},
        {44, [] { Friends::getInstance().init(); }},
        {44, [] { ChatMgr::getInstance().init(); }},
        {44, [] { UnionMgr::getInstance().init(); }},
        {44, [] { CardBuilding::getInstance().init(); }},
        {44, [] { OfflineRewardView::getInstance().initEvent(); }},
        {44, [] { AchievementView::getInstance().initEvent(); }},
        {44, [] { warehouse::getInstance().init_socket_listener(); }},
        {45, [] { AchievementNews::getInstance().init(); }},
        {45, [] { WhatsOn::getInstance().init(); }},
        {45, [] { StrategyMgr::getInstance(); }},
        {45, [] { DailyBill::getInstance().init(); }},
        {45, [] { GuideView::getInstance(); }},
        {45, [] { HospitalUpgradeLogic::getInstance(); }},
        {45, [] { NewColleague::getInstance(); }},
        {45, [] { MessageView::getInstance(); }},
        {45, [] { Rankings::getInstance().init(); }},
        {45, askForRanking},
        {45, [] { worker::getInstance().updateNum(); }},
        {45, rememberOnServerList},
        {45, [] { accountList::getInstance().requestInfo(); }},
        {100, [] { LuckyWheel::getInstance().collect(); }},
        {100, [] { recall::getInstance().init(); }},
        {100, [] { DailyLogin::getInstance().initEvent(); }},
        {100, [] { UnionGifts::getInstance().collectKeys(); }},
    };
    return actions;
}
