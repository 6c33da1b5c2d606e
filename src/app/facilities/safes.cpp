/*
 * Holds the fill and level of the player's two safes, and of one foreign box, as the server tells
 * them. A wish to collect or to upgrade changes neither here: it's sent off, and the numbers move
 * when an answer comes in. Answers about the player's own safes meet in take(), which stores first
 * and signals afterwards, so that a listener reads the new state. While visited_ holds an id,
 * info() gives the foreign box in place of the player's own, which goes on being updated behind
 * it. begin() has to come first, as it binds the handlers to their messages.
 */
#include "app/facilities/safes.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/records/visited_player.h"
#include "app/server_link.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int wait_minutes = 603328, empty = 603503, before = 603505;

// As the server answers when the player wants the money.
enum class Collection { money = 0, too_early, nothing, today_already };

// Members whose lesson the server hasn't answered yet; while one stands here, no second lesson is
// sent for that member.
struct Taught {
    static constexpr Reset reset = Reset::session;
    std::set<std::string> members;
};

}  // namespace

void Safes::begin() {
    using Data = Safes;
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_safe_over_resp", &Data::receivedAllInfoResp},
                {"safe_over_update_resp", &Data::receivedUpdateResp},
                {"safe_over_search_resp", &Data::receivedCollectResp},
                {"safe_over_search_list_resp", &Data::receivedCollectionListResp},
                {"get_target_filled_resp", &Data::onTargetFilled},
                {"distribute_exp_resp", &Data::receivedDistributeExp}});
    // Both arguments are read when the hospital changes, not when begin() runs.
    travelling_ = app().hospital_changed.listen([this] { visitOthers(!app().isMyCity, playerOnShow()); });
    requestAllInfo();
}

// A level without a row is read as level 1, so the table must have that row; callers then need no
// check.
const SafeLevelRow& Safes::row(Safe safe) const {
    const auto* const found = SafeLevelRow::get(info(safe).Level);
    return found ? *found : *SafeLevelRow::get(1);
}

const SafeLevelRow* Safes::next(Safe safe) const {
    return SafeLevelRow::get(info(safe).Level + 1);
}

int Safes::capacity(Safe safe, const SafeLevelRow& row) {
    return safe == Safe::box ? row.max_money : row.max_exp;
}

int Safes::speed(Safe safe, const SafeLevelRow& row) {
    return safe == Safe::box ? row.money_speed : row.exp_speed;
}

// A capacity of 0 counts as 1, which keeps the division valid. With room for 200, a fill of 50
// gives 0.25, and 250 still gives 1.
float Safes::share(Safe safe) const {
    const float most = static_cast<float>(std::max(1, capacity(safe, row(safe))));
    return std::clamp(static_cast<float>(info(safe).Filled) / most, 0.f, 1.f);
}

// --- Requests

void Safes::requestAllInfo() {
    ServerLink::getInstance().send("get_safe_over", {{"t", "0"}});
}

void Safes::visitOthers(bool visiting, const std::string& pid) {
    // Comes first, because isVisiting() and info() go by it. An empty id counts as being at home.
    visited_ = visiting ? pid : std::string();
    // Until the answer is there, the box reads as level 1 with nothing in it, and not as that of
    // the last host.
    visited_box_ = {};
    if (isVisiting()) ServerLink::getInstance().send("get_target_filled", {{"t_pid", pid}});
    for (const Safe safe : {Safe::box, Safe::cabinet}) changed(safe);
}

void Safes::requestToCollectCoins() {
    sendOnce("safe_over_search", {{"target_pid", isVisiting() ? visited_ : app().player_id}});
}

void Safes::requestToUpgradeLevel(Safe safe) {
    sendOnce("safe_over_update", {{"t", std::to_string(static_cast<int>(safe))}});
}

void Safes::requestCollectionList() {
    ServerLink::getInstance().send("safe_over_search_list");
}

// Until the answer is there, nobody sees that it was given.
void Safes::requestDistributeExp(const std::string& member_id, std::int64_t amount) {
    if (!app().record<Taught>().members.insert(member_id).second) return;
    auto& server = ServerLink::getInstance();
    server.send("distribute_exp", {{"t_id", member_id}, {"num", std::to_string(amount)}});
    // The lesson may be repeated after an answer of whatever kind, since the result isn't looked
    // at. The id is captured by value, as the reference may be gone by then.
    server.whenAnswered([member_id] { app().record<Taught>().members.erase(member_id); });
}

// --- Answers

void Safes::take(Safe safe, const Value& filled, const Value& level) {
    // A value that is missing leaves its part as it was.
    Info& info = info_[place(safe)];
    if (filled.exists()) info.Filled = filled.integer();
    bool higher = false;
    if (level.exists()) {
        const int before = std::exchange(info.Level, level.whole());
        // known_ must be set before the levels are compared. The other way round, a first level of
        // 1 would leave it unset, and the rise to 2 would pass without a signal. A first level of
        // 4 is no rise, but 5 after it is one.
        higher = std::exchange(known_[place(safe)], true) && info.Level > before;
    }
    changed(safe);
    if (higher) upgraded(safe);
}

void Safes::receivedAllInfoResp(const Value& answer) {
    take(Safe::box, answer["jxx"], answer["jxx_l"]);
    take(Safe::cabinet, answer["bxg"], answer["bxg_l"]);
}

// A refusal names no level.
void Safes::receivedUpdateResp(const Value& answer) {
    const int which = answer["t"].whole();
    // The number becomes an index into arrays of two, so it's checked before the cast.
    if (answer["result"].text() != "0" || !answer["l"].exists() || which < 1 || which > 2) return;
    take(Safe{which}, {}, answer["l"]);
}

void Safes::receivedCollectResp(const Value& answer) {
    if (!answer["result"].exists()) return;
    const std::int64_t number = answer["num"].integer();
    switch (static_cast<Collection>(answer["result"].whole())) {
        case Collection::money:
            if (number <= 0) return toast(empty);
            // Filled isn't lowered here; the new fill comes with a message that goes through
            // take().
            collected(number);
            return RewardAnimate::getInstance().showReward(money_item, number);
        case Collection::too_early:
            // Rounds up to whole minutes: 60 gives 1, and 61 gives 2.
            if (answer["num"].exists()) toast(fillText(wait_minutes, (number + 59) / 60));
            return;
        case Collection::nothing:
            return toast(empty);
        case Collection::today_already:
            return toast(before);
    }
}

void Safes::receivedCollectionListResp(const Value& answer) {
    std::vector<CollectionRecord> records;
    // Two layers: the list is serialized, and so is each record in it.
    for (const auto& [place, text] : unserialize(answer["rs"])) {
        const Value record = unserialize(text);
        records.push_back({record["pid"].text(), record["name"].text(), record["money"].integer()});
    }
    recorded(records);
}

void Safes::onTargetFilled(const Value& answer) {
    // An answer that arrives after the player has come home is dropped.
    if (!isVisiting()) return;
    visited_box_ = {answer["filled"].integer(), answer["level"].whole()};
    changed(Safe::box);
}

// What the member has learned stands in its own news, which has come before.
void Safes::receivedDistributeExp(const Value& answer) {
    if (answer["result"].exists()) distributed({answer["t_id"].text(), answer["upgraded"].exists()});
}
