/*
 * Moves the player between the own hospital and another player's, and keeps count of the likes.
 * Either direction first sets whose hospital is on show, then calls travel(), which empties the
 * map and asks for the new tiles, and only afterwards asks for rooms, devices and the rest. A
 * check once a second notices when the staff has come and ends the journey. The server's answers
 * arrive in the handlers that the constructor registers; they update the likes and the record of
 * the visited player and pass the numbers on as messages.
 */
#include "app/visits/visit_control_mgr.h"

#include "app/advisor/strategy_mgr.h"
#include "app/app.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_time.h"
#include "app/map/expansion_mgr.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/net_sock.h"
#include "app/people/role_manger.h"
#include "app/records/other_player_data.h"
#include "app/rooms/constructs_mgr.h"
#include "app/things/tool_mgr.h"
#include "app/vehicles/car_mgr.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/serialize.h"
#include "net/events.h"
#include "net/protoagent.h"

namespace {

constexpr int no_likes_left = 601153, liked = 601154;

template <class Event>
void tell(Event event) {
    MessageHandler::getInstance().sendMsg(std::move(event));
}

}  // namespace

VisitControlMgr::VisitControlMgr() {
    using Self = VisitControlMgr;
    listening_ =
        protoagent::getInstance().listen(*this, {{"get_person_like_resp", &Self::get_person_like_resp},
                                                 {"set_person_saygood_resp", &Self::set_person_saygood_resp},
                                                 {"get_person_info_resp", &Self::get_person_info_resp}});
    const auto ask = [] { net_sock::getInstance().send("get_person_like"); };
    // Each day brings new ones to give.
    new_day_ = HospitalTime::getInstance().day_began.listen(ask);
    // The first counts are wanted now, not only when the next day begins; the listeners are
    // already in place for the answer.
    ask();
}

// --- The way

void VisitControlMgr::visitOtherPlayer(const std::string& player_id, const std::string& name,
                                       const std::string& social_id) {
    // Flag and record change before travel(), which reads them to tell the views where the player
    // is and to ask for the right hospital.
    app().isMyCity = false;
    app().record<other_player_data>() = {
        .player_id = player_id, .player_name = name, .player_kid = social_id};
    travel();
    // Whoever named the player, a window say, may be gone by now.
    const std::string& owner = playerOnShow();
    ToolMgr::getInstance().removeAllTool();
    // Asked only after travel(), which has cleaned both managers; in the other order it would
    // clear away what these requests begin.
    ConstructsMgr::getInstance().RequestOtherConstructsList(owner);
    DeviceMgr::getInstance().RequestOthersDeviceList(owner);
    auto& server = net_sock::getInstance();
    server.send("get_person_info", {{"ppid", owner}});
    server.send("visit_other");
}

void VisitControlMgr::goBackCity() {
    app().isMyCity = true;
    app().fromOtherCity = true;
    // The empty record also drops the union and badge that get_person_info_resp has filled in for
    // the visited player.
    app().record<other_player_data>() = {};
    travel();
    net_sock::getInstance().send("get_bag_list");
    ToolMgr::getInstance().askForBoosters();
    DeviceMgr::getInstance().Init();
    ConstructsMgr::getInstance().Init();
    // Sent without numbers, unlike the message in get_person_info_resp, which carries those of a
    // visited hospital.
    tell(g_c_2_c_set_memuLb_when_visit{});
}

// People leave first, then what they stand on; the other way round the other hospital comes: the staff once
// its rooms stand.
void VisitControlMgr::travel() {
    constexpr double glance = 1;
    looking_ = engine::scheduler().every(glance, [this] { lookOut(); });
    RoleManger::getInstance().resetLocalData();
    patients_.leave();
    ModelPlayerMemberInfo::getInstance().getMembers().clear();
    CarMgr::getInstance().reset();
    ConstructsMgr::getInstance().Clean();
    DeviceMgr::getInstance().Clean();
    TileMgr::getInstance().Clean();
    // By this request the server knows whose hospital all others are about.
    TileMgr::getInstance().Init(MapMgr::getInstance().plan(), playerOnShow(), engine::random());

    const bool home = app().isMyCity;
    // All four messages carry the same flag: true on the way home, false on the way to somebody
    // else, also from one visited hospital to the next.
    tell(g_c2c_show_menu{home});
    tell(g_c2c_show_left_menu_btn{home});
    tell(g_c_2_c_show_memu_when_visit{home});
    tell(g_c2c_show_tech_cd{home});
    app().hospital_changed();
    moved();

    ExpansionMgr::getInstance().askFor(playerOnShow());
    CarMgr::getInstance().askFor(playerOnShow());
}

// Runs once a second after travel(). The staff comes after its rooms, so its presence is taken as
// the arrival; moved() is then called for the second time on this journey.
void VisitControlMgr::lookOut() {
    if (!RoleManger::getInstance().isStaffThere()) return;
    looking_.end();
    moved();
}

// --- Likes

void VisitControlMgr::get_person_like_resp(const Value& answer) {
    likes_ = {answer["like"].whole(), answer["like_num"].whole()};
    // During a visit the message is left out, as the numbers at the top belong to the other
    // hospital then.
    if (app().isMyCity) tell(g_c_2_c_set_memuLb_when_visit{});
    if (!answer["reward"].boolean()) return;
    constexpr double seconds_to_look_around = 3;
    // The count is read when the timer fires, so an answer that arrives within the three seconds
    // is already included.
    calling_ = engine::scheduler().once(seconds_to_look_around,
                                        [this] { StrategyMgr::getInstance().thankForLikes(likes_.like); });
}

// Nothing is deducted here: the count goes down only when the server confirms the like.
void VisitControlMgr::sayGood() const {
    if (likes_.like_num <= 0) return toast(no_likes_left);
    sendOnce("set_person_saygood", {{"o_pid", playerOnShow()}});
}

void VisitControlMgr::set_person_saygood_resp(const Value& answer) {
    if (!answer["result"].boolean()) return;
    --likes_.like_num;
    toast(liked);
    // One sees it counted.
    net_sock::getInstance().send("get_person_info", {{"ppid", playerOnShow()}});
}

// The numbers at the top are those of the hospital on show.
void VisitControlMgr::get_person_info_resp(const Value& answer) {
    // An answer can arrive after the player has gone home; it must not fill the emptied record
    // again.
    if (app().isMyCity || !answer["rs"].exists()) return;
    const Value hospital = unserialize(answer["rs"]);
    const Value& head = hospital["head"];
    auto& owner = app().record<other_player_data>();
    owner.union_id = hospital["union_id"].text();
    owner.union_badge = {hospital["icon"].whole(), hospital["icon_bg"].whole(),
                         hospital["icon_color"].whole()};
    patients_.come(hospital["level"].whole());
    // A hospital without a head passes on an empty optional, so that it can be told from a head
    // numbered 0.
    tell(g_c_2_c_set_memuLb_when_visit{
        {{.level = hospital["level"].whole(),
          .prestige = hospital["score"].whole(),
          .experience = hospital["exp"].whole(),
          .likes = hospital["like"].whole(),
          .head = head.exists() ? std::optional(head.whole()) : std::nullopt}}});
}
