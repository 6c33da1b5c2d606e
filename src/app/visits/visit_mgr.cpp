/*
 * Carries the player to another hospital and back, and keeps the likes given and received. A
 * journey sets whose hospital is on show, lets travel() empty the map and ask for the new tiles,
 * and then asks for rooms, devices and other belongings. Two timers run meanwhile: one looks once
 * a second whether the staff has come, the other limits the wait. The answer with the owner's data
 * completes the record, brings in the patients and announces the numbers, or sends the player home
 * when there is no such hospital.
 */
#include "app/visits/visit_mgr.h"

#include <algorithm>

#include "app/advisor/phone_calls.h"
#include "app/app.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_time.h"
#include "app/leaving.h"
#include "app/map/expansion_mgr.h"
#include "app/map/first_land.h"
#include "app/map/hospital_name.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/people/live_hospital.h"
#include "app/records/visited_player.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/vehicles/car_mgr.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int no_likes_left = 601153, liked = 601154, not_found = 609101;

}  // namespace

VisitMgr::VisitMgr() {
    using Self = VisitMgr;
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"get_person_like_resp", &Self::onPersonLike},
                                                     {"set_person_saygood_resp", &Self::onSetPersonLike},
                                                     {"get_person_info_resp", &Self::onPersonInfo}});
    const auto ask = [] { ServerLink::getInstance().send("get_person_like"); };
    // Each day brings new ones to give.
    new_day_ = HospitalTime::getInstance().day_began.listen(ask);
    // Asked once at the start too, since the signal comes only when a day begins.
    ask();
}

// --- The way

void VisitMgr::visitOtherPlayer(const std::string& player_id, const std::string& name) {
    Leaving::getInstance().begins();
    // Has to come before the flag is cleared. Going on from one visited hospital to another, the
    // flag is already false, so the view of the own hospital is kept.
    if (app().isMyCity) seen_at_home_ = MapMgr::getInstance().view();
    app().isMyCity = false;
    app().record<VisitedPlayer>() = {.player_id = player_id, .player_name = name};
    travel();
    // Whoever set out from the union's building, say, wouldn't see it from there.
    MapMgr::getInstance().moveToFocus(first_land);
    // Whoever named the player, a window say, may be gone by now.
    const std::string& owner = playerOnShow();
    Belongings::getInstance().forgetBoosters();
    RoomMgr::getInstance().requestOtherConstructsList(owner);
    DeviceMgr::getInstance().requestOthersDeviceList(owner);
    auto& server = ServerLink::getInstance();
    server.send("get_person_info", {{"ppid", owner}});
    server.send("visit_other");
}

void VisitMgr::goBackCity() {
    app().isMyCity = true;
    app().fromOtherCity = true;
    app().record<VisitedPlayer>() = {};
    travel();
    // After travel(), because the visit has moved the map to first_land; without a remembered view
    // the map stays as it is.
    if (seen_at_home_) MapMgr::getInstance().lookAgain(*seen_at_home_);
    ServerLink::getInstance().send("get_bag_list");
    Belongings::getInstance().askForBoosters();
    DeviceMgr::getInstance().begin();
    RoomMgr::getInstance().begin();
    // The empty optional stands for the own hospital, about which Numbers says nothing.
    numbers_told({});
}

// People leave first, then what they stand on; the other way round the other hospital comes: the staff once
// its rooms stand.
void VisitMgr::travel() {
    constexpr double glance = 1, longest_way = 60;
    // Set before moved() is called below, since isOnTheWay() is read from this registration.
    looking_ = engine::scheduler().every(glance, [this] { lookOut(); });
    // If no staff has come after sixty seconds, the link is told to give up; lookOut() cancels
    // this on arrival.
    patience_ = engine::scheduler().once(longest_way, [] { ServerLink::getInstance().giveUp(); });
    LiveHospital::getInstance().resetLocalData();
    patients_.leave();
    StaffRoster::getInstance().getMembers().clear();
    CarMgr::getInstance().reset();
    RoomMgr::getInstance().clean();
    DeviceMgr::getInstance().clean();
    TileMgr::getInstance().clean();
    // By this request the server knows whose hospital all others are about.
    TileMgr::getInstance().begin(MapMgr::getInstance().plan(), playerOnShow(), engine::random());

    app().hospital_changed();
    // Listeners hear this twice on each completed journey: here when the player sets out, and from
    // lookOut() on arrival. isOnTheWay() tells the two apart.
    moved();

    ExpansionMgr::getInstance().askFor(playerOnShow());
    CarMgr::getInstance().askFor(playerOnShow());
}

void VisitMgr::lookOut() {
    if (!LiveHospital::getInstance().isStaffThere()) return;
    // Both timers end before moved(), so that listeners find the journey over and the time limit
    // can't strike afterwards.
    looking_.end();
    patience_.end();
    moved();
}

// --- Likes

void VisitMgr::onPersonLike(const Value& answer) {
    likes_ = {answer["like"].whole(), answer["like_num"].whole()};
    if (app().isMyCity) numbers_told({});
    if (!answer["reward"].boolean()) return;
    constexpr double seconds_to_look_around = 3;
    // Captures the manager, not the number: the call uses the likes known when it is made, three
    // seconds later.
    calling_ = engine::scheduler().once(seconds_to_look_around,
                                        [this] { PhoneCalls::getInstance().thankForLikes(likes_.like); });
}

void VisitMgr::sayGood() const {
    if (likes_.like_num <= 0) return toast(no_likes_left);
    sendOnce("set_person_saygood", {{"o_pid", playerOnShow()}});
}

void VisitMgr::onSetPersonLike(const Value& answer) {
    if (!answer["result"].boolean()) return;
    // Counted down here without asking for the likes again: with 3 left, a confirmed like leaves
    // 2.
    --likes_.like_num;
    toast(liked);
    // One sees it counted.
    ServerLink::getInstance().send("get_person_info", {{"ppid", playerOnShow()}});
}

// The numbers at the top are those of the hospital on show.
void VisitMgr::onPersonInfo(const Value& answer) {
    // Needed before the next check as well: an empty answer that comes late would otherwise send a
    // player who is already home on another journey.
    if (app().isMyCity) return;
    if (!answer["rs"].exists()) {
        toast(not_found);
        // The journey had already begun, so going home runs travel() again and replaces both its
        // timers.
        return goBackCity();
    }
    const Value hospital = unserialize(answer["rs"]);
    const Value& head = hospital["head"];
    auto& owner = app().record<VisitedPlayer>();
    // The chat, say, may have led here by an older one.
    if (hospital["p_name"].exists()) owner.player_name = hospital["p_name"].text();
    // The sign is refreshed after the name is corrected, so it can show the name the server knows.
    HospitalNameSign::getInstance().refreshHospitalName();
    owner.union_id = hospital["union_id"].text();
    owner.union_badge = {hospital["icon"].whole(), hospital["icon_bg"].whole(),
                         hospital["icon_color"].whole()};
    // A level of 0 is raised to 1, while 4 stays 4.
    owner.union_level = std::max(1, hospital["union_level"].whole());
    // travel() has set the patients' level back to 0, and they don't begin before this call gives
    // them another.
    patients_.come(hospital["level"].whole());
    numbers_told(Numbers{.level = hospital["level"].whole(),
                         .prestige = hospital["score"].whole(),
                         .experience = hospital["exp"].integer(),
                         .likes = hospital["like"].whole(),
                         .head = head.exists() ? std::optional(head.whole()) : std::nullopt});
}
