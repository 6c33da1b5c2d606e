/*
 * Holds the loading of the hospital as two tables. The actions start the game's modules stage by
 * stage, and the gates hold a stage back until data or objects that it builds on are there.
 * Modules that start without arguments go through the begin template; the small functions beside
 * it serve those that need a plan, a layer or a decision first. Nothing is run by asking for the
 * tables: the caller gets plain function pointers and calls them in its own time. The modules are
 * shared instances, so one begun early can be told to go on in a much later stage.
 */
#include "ui/session/loading_steps.h"

#include "app/advisor/phone_calls.h"
#include "app/app.h"
#include "app/chat/chat_mgr.h"
#include "app/config/layers.h"
#include "app/contests/emergencies.h"
#include "app/contests/stage_mgr.h"
#include "app/contests/tournament_mgr.h"
#include "app/daily/daily_login.h"
#include "app/daily/daily_quests.h"
#include "app/daily/lucky_wheel.h"
#include "app/devices/device_mgr.h"
#include "app/events/bonus_days.h"
#include "app/events/event_purse.h"
#include "app/events/festival_patients.h"
#include "app/events/gift_pile.h"
#include "app/events/seasons.h"
#include "app/facilities/safes.h"
#include "app/films/film_rewards.h"
#include "app/friends/friends.h"
#include "app/hospital_info.h"
#include "app/life/atmosphere.h"
#include "app/mail/letters.h"
#include "app/mail/system_gifts.h"
#include "app/map/expansion_mgr.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/map/path_manager.h"
#include "app/map/tile_mgr.h"
#include "app/people/live_hospital.h"
#include "app/placing/warehouse.h"
#include "app/progress/accelerate.h"
#include "app/progress/achievements.h"
#include "app/progress/daily_bill.h"
#include "app/progress/disease_record.h"
#include "app/progress/foresight.h"
#include "app/progress/goals.h"
#include "app/progress/hospital_score.h"
#include "app/progress/level_up.h"
#include "app/progress/main_quests.h"
#include "app/progress/ranking.h"
#include "app/progress/research.h"
#include "app/progress/sought_patients.h"
#include "app/progress/tutorial.h"
#include "app/progress/usual_staff.h"
#include "app/rooms/builders.h"
#include "app/rooms/floor_plans.h"
#include "app/rooms/new_room_types.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/unions/union_gifts.h"
#include "app/unions/union_mgr.h"
#include "app/vehicles/car_mgr.h"
#include "app/vehicles/traffic.h"
#include "app/views/attention.h"
#include "app/views/refusals.h"
#include "app/views/reward_animate.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/visitors/death_visits.h"
#include "app/visitors/invited.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "net/interfaces.h"
#include "net/interfaces/login_data.h"
#include "net/interfaces/tutorial.h"
#include "shell/shell.h"
#include "ui/absence/offline_reward_view.h"
#include "ui/account/account_list.h"
#include "ui/advisor/advisor_view.h"
#include "ui/all_windows.h"
#include "ui/contests/arena_news.h"
#include "ui/contests/arena_signs.h"
#include "ui/contests/stage_screens.h"
#include "ui/contests/trouble_sign.h"
#include "ui/daily/day_signs.h"
#include "ui/dormitory/dorm_item.h"
#include "ui/editor/layout_editor.h"
#include "ui/events/caught_rabbit.h"
#include "ui/events/season_pass_news.h"
#include "ui/events/season_place.h"
#include "ui/events/summer_signs.h"
#include "ui/events/whats_on.h"
#include "ui/facilities/safe_buildings.h"
#include "ui/facilities/status_board.h"
#include "ui/films/film_signs.h"
#include "ui/films/house_films.h"
#include "ui/honours/achievement_news.h"
#include "ui/hud/booster_clocks.h"
#include "ui/hud/menu_manager.h"
#include "ui/mail/mailbox.h"
#include "ui/mail/welcome_back.h"
#include "ui/menu/menu_view.h"
#include "ui/notices/gift_sign.h"
#include "ui/offers/card_building.h"
#include "ui/progress/first_day.h"
#include "ui/progress/goal_sign.h"
#include "ui/progress/level_up_view.h"
#include "ui/progress/quest_view.h"
#include "ui/progress/research_building.h"
#include "ui/progress/tutorial_view.h"
#include "ui/rooms/change_wallpaper.h"
#include "ui/rooms/room_worth.h"
#include "ui/session/windows_at_hand.h"
#include "ui/staff/graduates.h"
#include "ui/staff/new_colleague.h"
#include "ui/unions/key_boxes.h"
#include "ui/unions/quest_signs.h"
#include "ui/unions/union_building.h"
#include "ui/visits/visit_view.h"
#include "ui/windows/dialog_manager.h"

namespace {

ServerLink& server() {
    return ServerLink::getInstance();
}

// Fits a module into the table as begin<Module>, which is an ordinary function without arguments.
// A module is fetched through getInstance() even when it has no begin() of its own.
template <class Module>
void begin() {
    auto& module = Module::getInstance();
    // The test is made while compiling, for each module by itself. A begin() that takes arguments
    // fails it silently: the row still compiles, but nothing is begun. Such a module needs a
    // function of its own, as TileMgr, PathManager and ToastTips have here.
    if constexpr (requires { module.begin(); }) module.begin();
}

// The player's number goes into the laying of the tiles, so app().player_id must have been set
// from the login answer before this stage is reached.
void layGround() {
    TileMgr::getInstance().begin(MapMgr::getInstance().plan(), app().player_id, engine::random());
}

// Sends the request for the list only if reportForRanking() returns false; otherwise nothing more
// is sent from here.
void askForRanking() {
    if (!reportForRanking()) server().send("get_leardboard_list");
}

// The server list shows the hospital by its name and level.
void rememberOnServerList() {
    // Runs at news (45), behind the gate at level (5), so the level written down is the loaded
    // one. Off a phone nothing is recorded.
    if (!shell().isPhone()) return;
    auto& hospital = HospitalInfo::getInstance();
    // The list is an optional service: where none is registered, the entry is skipped and the
    // loading goes on.
    if (auto* list = Services::get<interfaces::LoginData>()) {
        list->updateRecordList({app().server_ip, hospital.getLevel(), hospital.getName()});
    }
}

// Without a tips layer ToastTips is not begun, and the loading goes on all the same.
void initToasts() {
    if (auto* tips = UILayers::getInstance().getLayer(tips_layer)) ToastTips::getInstance().begin(*tips);
}

// A device without an advertiser shows those of the house.
void initFilms() {
    // The shell is asked at run time whether it is an AdBridge too; if not, the cast gives null
    // and the house films step in. Both choices are handed on by reference, so what is chosen has
    // to outlive this call.
    auto* const advertiser = dynamic_cast<AdBridge*>(&shell());
    FilmRewards::getInstance().showOn(advertiser ? *advertiser : HouseFilms::getInstance());
}

// The first look is at all that there is, wherever it was built. A hospital on its first day has its own
// (ui/progress/first_day.h).
void showRooms() {
    engine::Node* const map = MapMgr::getInstance().getMap();
    // Gives up for good when there is no map, or when the tutorial runs in the player's own city.
    // In a city that isn't the player's, a running tutorial doesn't matter.
    if (!map || (app().isMyCity && interfaces::tutorialRuns())) return;
    // While the stage is touched, the function puts itself off through the map node and then
    // starts from the top. The map and the tutorial are therefore looked at afresh each time, and
    // showAll() is reached only by a pass that finds no touch.
    if (engine::stage().isTouched()) return map->once(1, showRooms);
    RoomMgr::getInstance().showAll();
}

// Takes the plan from MapMgr as layGround does, but at ways (7). The gate at record (3) has by
// then confirmed that the map is initialised.
void findWays() {
    PathManager::getInstance().begin(MapMgr::getInstance().plan());
}

}  // namespace

// Five of the six gates ask a module that an earlier stage has begun: RoomMgr begins at rooms (36)
// and is asked at people (37), LiveHospital begins at people and is asked at society (44). Keep
// that distance when moving a row. A closed gate holds back all of its stage, so a module begun in
// the very stage that waits for it would never get its turn. The gate at level (5) has no actions
// beside it; it keeps the buttons and everything later waiting for the hospital's level.
std::span<const LoadingGate> loadingGates() {
    using enum LoadingStage;
    // Static, because the span that is returned only points at the rows and they must outlive the
    // call. The lambdas have to stay without captures, or they no longer convert to function
    // pointers.
    static const LoadingGate gates[] = {
        {record, [] { return MapMgr::getInstance().getIsMapInitFinish(); }},
        {grounds, [] { return ExpansionMgr::getInstance().getIsLoadFinish(); }},
        {level, [] { return HospitalInfo::getInstance().isLoadLevel(); }},
        {people, [] { return RoomMgr::getInstance().isAllConstructionsCreated(); }},
        {society, [] { return LiveHospital::getInstance().isStaffThere(); }},
        {news, [] { return Achievements::getInstance().isLoaded(); }},
    };
    return gates;
}

// The rows stand in rising order of stage, and within a stage their order counts too:
// askForRanking follows begin<Rankings>, and the note before reportAgain() asks for it to come
// first. A new row belongs inside the block of its stage.
std::span<const LoadingAction> loadingActions() {
    using enum LoadingStage;
    // Several modules have two rows, one to begin and one to go on when more is there. LuckyWheel,
    // LevelUps and RewardAnimate begin at 3, 3 and 9 and catch up or collect at settled (100);
    // LayoutEditor begins at windows (11) and goes on at society (44), when the rooms are built
    // and the staff is there. The first row of such a pair must stay ahead of the second. Between
    // windows and rooms lie the steps 12 to 35, so 24 frames pass without an action; between news
    // and settled it is 54.
    static const LoadingAction actions[] = {
        {toasts, initToasts},
        {toasts, begin<Refusals>},
        // Before anything else is asked: it may belong to the day before.
        {ground, [] { server().reportAgain(); }},
        {ground, layGround},
        {record, [] { server().send("heartbeat"); }},
        {record, begin<Attention>},
        {record, begin<LuckyWheel>},
        {record, begin<HospitalInfo>},
        {record, begin<LevelUps>},
        {record, begin<Goals>},
        {record, begin<DiseaseRecord>},
        {record, begin<UsualStaff>},
        {record, begin<Foresight>},
        {record, begin<ExpansionMgr>},
        {record, begin<Invited>},
        {grounds, begin<ObjectsLoader>},
        {grounds, [] { HospitalInfo::getInstance().send(); }},
        {buttons, [] { MenuManager::getInstance().initAllItems(); }},
        {ways, begin<Builders>},
        {ways, findWays},
        {devices, begin<DeviceMgr>},
        {countdowns, begin<RewardAnimate>},
        {countdowns, begin<Accelerate>},
        {countdowns, begin<Research>},
        {diseases, [] { DiseaseRecord::getInstance().refresh(); }},
        {windows, [] { DialogManager::getInstance().begin(allWindows()); }},
        {windows, begin<Atmosphere>},
        {windows, begin<BoosterClocks>},
        {windows, begin<LayoutEditor>},
        {windows, begin<Emergencies>},
        {windows, begin<FirstDay>},
        {windows, begin<GoalSign>},
        {windows, begin<DaySigns>},
        {windows, begin<DailyQuests>},
        {windows, begin<Mailbox>},
        {windows, begin<Letters>},
        {windows, begin<GiftSign>},
        {windows, begin<SystemGifts>},
        {windows, begin<VisitView>},
        {windows, begin<ResearchBuilding>},
        {windows, begin<DonatedCase>},
        {windows, begin<ExpCabinet>},
        {windows, begin<DormItems>},
        {windows, begin<StatusBoard>},
        {windows, begin<NewRoomTypes>},
        {windows, begin<ChangeWallpaper>},
        {windows, begin<RoomWorth>},
        {rooms, begin<Tutorial>},
        {rooms, begin<HospitalScore>},
        {rooms, begin<RoomMgr>},
        {rooms, begin<FloorPlans>},
        {people, begin<LiveHospital>},
        {people, begin<BonusDays>},
        {people, begin<Seasons>},
        {people, begin<SeasonPlace>},
        {people, begin<SummerSigns>},
        {people, begin<SeasonPassNews>},
        {people, begin<TraitBoxes>},
        {people, begin<RedPackets>},
        {people, begin<FilmCars>},
        {people, initFilms},
        {people, begin<DeathVisits>},
        {people, begin<CaughtRabbit>},
        {people, [] { Goals::getInstance().requestCurrentTargetInfo(); }},
        {people, begin<StageMgr>},
        {people, begin<StageScreens>},
        {people, begin<TroubleSign>},
        {quests, begin<CarMgr>},
        {quests, begin<Traffic>},
        {quests, begin<QuestNews>},
        {quests, begin<MainQuests>},
        {quests, begin<SoughtPatients>},
        {safes, begin<Safes>},
        {events, begin<EventPurse>},
        {events, begin<FestivalPatients>},
        // Before anything greets the player: that waits until the hospital opens.
        {society, [] { LayoutEditor::getInstance().goOn(); }},
        {society, begin<ArenaSigns>},
        {society, begin<ArenaNews>},
        {society, begin<TournamentMgr>},
        {society, begin<UnionQuestSigns>},
        {society, begin<UnionBuilding>},
        {society, [] { UnionKeyReward::getInstance().listen(); }},
        {society, begin<Friends>},
        {society, begin<ChatMgr>},
        {society, begin<UnionMgr>},
        {society, begin<CardBuilding>},
        {society, begin<OfflineRewardView>},
        {society, begin<Achievements>},
        {society, begin<Warehouse>},
        {news, begin<AchievementNews>},
        {news, begin<WhatsOn>},
        {news, begin<PhoneCalls>},
        {news, begin<DailyBill>},
        {news, begin<TutorialView>},
        {news, begin<LevelUpView>},
        {news, begin<NewColleague>},
        {news, begin<Graduates>},
        {news, begin<AdvisorView>},
        {news, begin<Rankings>},
        {news, askForRanking},
        {news, [] { Builders::getInstance().updateNum(); }},
        {news, rememberOnServerList},
        {news, [] { AccountList::getInstance().requestInfo(); }},
        // What the player sees of it can be tapped: nothing lies over the hospital any more.
        {settled, showRooms},
        {settled, begin<MenuView>},
        {settled, [] { LuckyWheel::getInstance().collect(); }},
        {settled, begin<WelcomeBack>},
        {settled, begin<DailyLogin>},
        {settled, [] { UnionGifts::getInstance().collectKeys(); }},
        {settled, [] { LevelUps::getInstance().catchUp(); }},
        {settled, [] { RewardAnimate::getInstance().catchUp(); }},
        {settled, begin<WindowsAtHand>},
    };
    return actions;
}
