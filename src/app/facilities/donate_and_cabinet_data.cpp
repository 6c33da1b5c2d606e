/*
 * Keeps how full the player's two safes are and at which level, and carries the requests and
 * answers about them. A request to collect or upgrade changes nothing by itself: what the server
 * says of the player's own safes goes through take(), which writes it and signals. The box of a
 * player who is being visited is held apart, so a visit doesn't overwrite the player's own
 * numbers. Capacity and speed come from the table row of the level.
 */
#include "app/facilities/donate_and_cabinet_data.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/net_sock.h"
#include "app/records/other_player_data.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/protoagent.h"

namespace {

constexpr int has_collected = 603329, wait_minutes = 603328, empty = 603503, before = 603505;

// As the server answers when the player wants the money.
enum class Collected { money = 0, too_early, nothing, today_already };

}  // namespace

void DonateAndCabinetData::InitSocketListener() {
    using Data = DonateAndCabinetData;
    listening_ = protoagent::getInstance().listen(
        *this, {{"get_safe_over_resp", &Data::RecievedAllInfoResp},
                {"safe_over_update_resp", &Data::RecievedUpdateResp},
                {"safe_over_search_resp", &Data::RecievedCollectResp},
                {"safe_over_search_list_resp", &Data::RecievedCollectionListResp},
                {"get_target_filled_resp", &Data::get_target_filled_resp},
                {"distribute_exp_resp", &Data::RecievedDistributeExp}});
    // Each change of hospital begins or ends a visit: back in the player's own city the first
    // argument is false and the visited player is forgotten.
    travelling_ = app().hospital_changed.listen([this] { VisiteOthers(!app().isMyCity, playerOnShow()); });
    RequestAllInfo();
}

const vexa_table_produce& DonateAndCabinetData::row(Safe safe) const {
    // A level without a row falls back to the first one, so callers get a row in either case. Row
    // 1 must therefore be in the table.
    const auto* const found = vexa_table_produce::get_data(info(safe).Level);
    return found ? *found : *vexa_table_produce::get_data(1);
}

const vexa_table_produce* DonateAndCabinetData::next(Safe safe) const {
    // Null where the table has no row for the level above, as at the highest one; callers must
    // check for it.
    return vexa_table_produce::get_data(info(safe).Level + 1);
}

int DonateAndCabinetData::capacity(Safe safe, const vexa_table_produce& row) {
    return safe == Safe::box ? row.max_money : row.max_exp;
}

int DonateAndCabinetData::speed(Safe safe, const vexa_table_produce& row) {
    return safe == Safe::box ? row.money_speed : row.exp_speed;
}

float DonateAndCabinetData::share(Safe safe) const {
    // At least 1, so that a row without capacity doesn't divide by zero. 150 of 600 gives 0.25,
    // and 700 of 600 is held at 1.
    const float most = static_cast<float>(std::max(1, capacity(safe, row(safe))));
    return std::clamp(static_cast<float>(info(safe).Filled) / most, 0.f, 1.f);
}

// --- Requests

void DonateAndCabinetData::RequestAllInfo() {
    net_sock::getInstance().send("get_safe_over", {{"t", "0"}});
}

void DonateAndCabinetData::VisiteOthers(bool visiting, const std::string& pid) {
    visited_ = visiting ? pid : std::string();
    // Emptied before the new box is asked for, or the last player's would show until the answer
    // comes. Both safes are signalled at once, without waiting for it.
    visited_box_ = {};
    if (isVisiting()) net_sock::getInstance().send("get_target_filled", {{"t_pid", pid}});
    for (const Safe safe : {Safe::box, Safe::cabinet}) changed(safe);
}

void DonateAndCabinetData::RequestToCollectCoins() {
    // The same request serves both cases: on a visit it names the other player, at home the
    // player's own id.
    sendOnce("safe_over_search", {{"target_pid", isVisiting() ? visited_ : app().player_id}});
}

void DonateAndCabinetData::RequestToUpgradeLevel(Safe safe) {
    sendOnce("safe_over_update", {{"t", std::to_string(static_cast<int>(safe))}});
}

void DonateAndCabinetData::RequestCollectionList() {
    net_sock::getInstance().send("safe_over_search_list");
}

void DonateAndCabinetData::RequestDistributeExp(const std::string& member_id, std::int64_t amount) {
    net_sock::getInstance().send("distribute_exp", {{"t_id", member_id}, {"num", std::to_string(amount)}});
}

// --- Answers

void DonateAndCabinetData::take(Safe safe, const Value& filled, const Value& level) {
    Info& info = info_[place(safe)];
    if (filled.exists()) info.Filled = filled.integer();
    bool higher = false;
    if (level.exists()) {
        const int before = std::exchange(info.Level, level.whole());
        // The first level ever told is no upgrade, only news: if 5 comes first and then 6, only
        // the 6 counts as higher. The exchange stands left of the && so that known_ is set
        // whatever the comparison gives.
        higher = std::exchange(known_[place(safe)], true) && info.Level > before;
    }
    // Goes out first, so that views already show the new level when upgraded() follows.
    changed(safe);
    if (higher) upgraded(safe);
}

void DonateAndCabinetData::RecievedAllInfoResp(const Value& answer) {
    take(Safe::box, answer["jxx"], answer["jxx_l"]);
    take(Safe::cabinet, answer["bxg"], answer["bxg_l"]);
}

// A refusal names no level.
void DonateAndCabinetData::RecievedUpdateResp(const Value& answer) {
    const int which = answer["t"].whole();
    // The number is checked before it becomes a Safe, as it then picks the place in info_. Only 1
    // and 2 are taken.
    if (answer["result"].text() != "0" || !answer["l"].exists() || which < 1 || which > 2) return;
    take(Safe{which}, {}, answer["l"]);
}

void DonateAndCabinetData::RecievedCollectResp(const Value& answer) {
    if (!answer["result"].exists()) return;
    // What this number means depends on the result: coins when there is money, seconds when it is
    // too early. No case touches how full the safe is, and a result outside the four does nothing.
    const std::int64_t number = answer["num"].integer();
    switch (static_cast<Collected>(answer["result"].whole())) {
        case Collected::money:
            // A success without coins is told like an empty safe, with no animation and no signal.
            if (number <= 0) return toast(empty);
            toast(fillText(has_collected, number));
            RewardAnimate::getInstance().play_reward_ani(money_item, number);
            return collected(number);
        case Collected::too_early:
            // Rounded up to whole minutes, so that a short wait never reads as 0: 1 second gives
            // 1, 60 give 1, 61 give 2. Without a number nothing is shown.
            if (answer["num"].exists()) toast(fillText(wait_minutes, (number + 59) / 60));
            return;
        case Collected::nothing:
            return toast(empty);
        case Collected::today_already:
            return toast(before);
    }
}

void DonateAndCabinetData::RecievedCollectionListResp(const Value& answer) {
    std::vector<CollectionRecord> records;
    for (const auto& [place, text] : unserialize(answer["rs"])) {
        // Packed twice: the list as a whole, and each record in it as a text of its own.
        const Value record = unserialize(text);
        records.push_back({record["pid"].text(), record["name"].text(), record["money"].integer()});
    }
    // Signalled for an empty list too, so that listeners learn that there is nothing to show.
    recorded(records);
}

void DonateAndCabinetData::get_target_filled_resp(const Value& answer) {
    // An answer that comes after the visit has ended is dropped; it would fill a box that
    // VisiteOthers() has just emptied.
    if (!isVisiting()) return;
    visited_box_ = {answer["filled"].integer(), answer["level"].whole()};
    changed(Safe::box);
}

// What the member has learned stands in its own news, which has come before.
void DonateAndCabinetData::RecievedDistributeExp(const Value& answer) {
    // It is enough that "upgraded" is there; its value isn't looked at.
    if (answer["result"].exists()) distributed({answer["t_id"].text(), answer["upgraded"].exists()});
}
