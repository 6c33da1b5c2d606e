/*
 * Receives the server's records about the hospital, keeps their values and tells the rest of the
 * game what changed. A static table ties each key of a record to a HospitalKey and to at most two
 * listeners. home_main_info looks up each key there, first passes all known values through store
 * and only then calls tell for each of them. store notes the earlier number in previous_, so that
 * tell can report a change from one to the other. Nothing arrives before InitSocketListener has
 * registered the callback.
 */
#include "app/dataModel/hospital_info.h"

#include <algorithm>
#include <iterator>
#include <sstream>

#include "app/app.h"
#include "app/application.h"
#include "app/dataModel/currency_report.h"
#include "app/logic/level_up.h"
#include "app/net_sock.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/events.h"
#include "net/interfaces.h"
#include "net/interfaces/ad_to_sundry.h"
#include "net/interfaces/stage_target.h"
#include "net/protoagent.h"

// A value as it travels, and the listeners who hear of it.
struct HospitalInfo::Row {
    std::string_view key;
    HospitalKey value;
    // Pointers to members, since one table serves the class and tell applies them to its own
    // object. Null means that nobody is told.
    FirstListener<HospitalKey> HospitalInfo::*listener = nullptr;
    FirstListener<HospitalKey> HospitalInfo::*second_listener = nullptr;
};

namespace {

// A record with a level outside 1 to 200 is turned away as a whole.
constexpr int top_level = 200;
constexpr int text_of_new_leader = 632389;
constexpr int text_of_refused_lead = 632390;

// An empty text in place of coins, gems or crystals says that there are as many as before.
bool staysAsItIs(HospitalKey key, const Value& value) {
    const bool currency =
        key == HospitalKey::money || key == HospitalKey::gems || key == HospitalKey::crystals;
    return currency && value.text().empty();
}

std::vector<int> numbersIn(const std::string& text) {
    std::vector<int> numbers;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, ',');) {
        // "12,0,7" gives 12 and 7, because a part that reads as 0 is left out. An empty text gives
        // an empty list.
        if (const int number = static_cast<int>(Value(part).integer())) numbers.push_back(number);
    }
    return numbers;
}

}  // namespace

const HospitalInfo::Row* HospitalInfo::rowOf(std::string_view key) {
    using enum HospitalKey;
    constexpr auto counters = &HospitalInfo::on_gold_;
    constexpr auto statistics = &HospitalInfo::on_info_;
    constexpr auto cards = &HospitalInfo::on_card_;
    static constexpr Row rows[] = {
        {"hl", level, counters, statistics},
        {"h_exp", experience, statistics},
        {"hm", money, counters, statistics},
        {"hg", gems, counters},
        {"home_crystal", crystals, counters, statistics},
        {"hp", prestige},
        {"h_ww", honour, statistics},
        {"hn", name, &HospitalInfo::on_name_},
        {"hd", description, statistics},
        {"b_card", blue_cards, cards},
        {"y_card", yellow_cards, cards},
        {"p_card", purple_cards, cards},
        {"home_jysm", experience_books_1},
        {"home_jysx", experience_books_2},
        {"home_jysz", experience_books_3},
        {"home_jysd", experience_books_4},
        {"home_jysc", experience_books_5},
        {"home_cdx", small_speed_ups},
        {"home_cdz", medium_speed_ups},
        {"home_cdd", large_speed_ups},
        {"home_cjj", spin_tickets},
        {"home_tzj", stage_tickets},
        {"adtickets", ad_tickets},
        {"home_jjjy", emergency_tickets},
        {"home_jjjy_restart", emergency_restarts},
        {"home_revivecard", revive_cards},
        {"buy_revivecard", revive_cards_bought},
        {"carbox", balance_car_boxes},
        {"christmas_giftbox", christmas_boxes},
        {"box_lst", boxes},
        {"zq_num", moon_cakes},
        {"party_score", party_score},
        {"key_1", union_keys_1},
        {"key_2", union_keys_2},
        {"key_3", union_keys_3},
        {"uncontribution", union_contribution},
        {"transform_leader", union_lead},
        {"party_help", supports_used, &HospitalInfo::on_support_},
        {"salary_state", salary_state, counters},
        {"action", bankruptcy},
        {"home_patient_ids", patient_ids},
        {"hpn", patients, statistics},
        {"hpsn", patients_cured, statistics},
        {"hpdn", patients_died, statistics},
        {"hpen", patients_unserved, statistics},
        {"hpgn", patients_sent_away, statistics},
        {"hdn", doctors},
        {"hnn", nurses},
        {"hcn", cleaners},
        {"h_e_d_e_num", doctors_left},
        {"h_e_d_g_num", doctors_dismissed},
        {"h_e_d_d_num", doctors_died},
        {"h_e_n_e_num", nurses_left},
        {"h_e_n_g_num", nurses_dismissed},
        {"h_e_n_d_num", nurses_died},
        {"h_e_c_e_num", cleaners_left},
        {"h_e_c_g_num", cleaners_dismissed},
        {"h_e_c_d_num", cleaners_died},
        {"h_val", hospital_value, statistics},
        {"d_val", departments},
        {"d_num", deaths, statistics},
        {"m_val", income, statistics},
        {"s_val", salaries, statistics},
        {"logind_num", logins},
    };
    // Rows and number_of_keys have to grow together, or the build stops here. Only their count is
    // compared, not which keys the rows name.
    static_assert(std::size(rows) == static_cast<std::size_t>(number_of_keys));
    const auto row =
        std::find_if(std::begin(rows), std::end(rows), [&](const Row& r) { return r.key == key; });
    return row == std::end(rows) ? nullptr : row;
}

HospitalInfo::HospitalInfo()
    : interface_(EventDelegate::registerInterface<interfaces::HospitalInfo>(*this)) {}

void HospitalInfo::InitSocketListener() {
    listening_ = protoagent::getInstance().RegisterCallbackByName(
        "home_main_info", [this](const Value& message) { home_main_info(message); });
}

void HospitalInfo::send() {
    net_sock::getInstance().send("home_main", {{"hr", 1}});
}

int HospitalInfo::GetExpBookByType(int grade) const {
    if (grade < 1 || grade > 5) return 0;
    // Grade 3 is experience_books_1 plus 2, thus experience_books_3: the five keys must stay side
    // by side and in this order in HospitalKey.
    return count(static_cast<HospitalKey>(static_cast<int>(HospitalKey::experience_books_1) + grade - 1));
}

int HospitalInfo::GetCDBookByType(int size) const {
    if (size < 1 || size > 3) return 0;
    // The same reckoning: size 2 is small_speed_ups plus 1, which has to be medium_speed_ups.
    return count(static_cast<HospitalKey>(static_cast<int>(HospitalKey::small_speed_ups) + size - 1));
}

int HospitalInfo::getBoxLst(int kind) const {
    const auto found = boxes_.find(kind);
    return found == boxes_.end() ? 0 : found->second;
}

std::array<int, 3> HospitalInfo::getUnionKey() const {
    using enum HospitalKey;
    return {count(union_keys_1), count(union_keys_2), count(union_keys_3)};
}

engine::Registration HospitalInfo::GetCallbackToNoticeOtherModule(HospitalKey key, Observer observer) {
    return observers_[key].listen(std::move(observer));
}

void HospitalInfo::home_main_info(const Value& message) {
    // store passes over prestige, so its earlier number is noted here with each message. Without
    // this, tell would report a change from an outdated number.
    at(previous_, HospitalKey::prestige) = GetPrestige();
    const Value record = unserialize(message["rt"]);
    const Value& level = record["hl"];
    // Checked before any value of the record is stored, so a bad record leaves the old ones alone.
    // One without a level passes.
    if (level.exists() && (level.integer() < 1 || level.integer() > top_level)) {
        logError("home_main_info: no hospital has level " + level.text());
        return;
    }
    // All of it is stored before anybody hears of it.
    std::vector<std::pair<const Row*, const Value*>> changes;
    for (const auto& [key, value] : record) {
        if (const Row* row = rowOf(key.bytes())) {
            store(row->value, value);
            // Both pointers stay good for the loop below: the row is static, and record lives
            // until the method ends.
            changes.emplace_back(row, &value);
        } else if (key.bytes() != "event") {
            logInfo("home_main_info: nobody knows " + key.text());
        }
    }
    for (const auto& [row, value] : changes) tell(*row, *value, static_cast<int>(record["event"].integer()));

    // Both keys have to come in the same record. The new values are stored by now, before the
    // scene is replaced.
    if (record["action"].text() == "bust" && record["salary_state"].boolean()) {
        // The server has founded the hospital anew.
        app().is_open_network_tips = false;
        application().replaceScene();
    }
    if (auto* goals = EventDelegate::get<interfaces::StageTarget>()) {
        // They get the stored amount and not the text of the message, which may be empty when the
        // money stays as it is.
        if (record["hm"].exists()) goals->HospitalCashChanged(GetMoney());
        if (level.exists()) goals->HospitalLevelChanged(GetLevel());
    }
}

void HospitalInfo::store(HospitalKey key, const Value& value) {
    // Only the game itself knows how well the hospital is doing.
    if (key == HospitalKey::prestige) return;
    // Noted before the value is overwritten, and also for a currency that stays: its earlier and
    // present numbers are then equal.
    at(previous_, key) = number(key);
    if (staysAsItIs(key, value)) return;
    switch (key) {
        case HospitalKey::name:
            name_ = value.text();
            return;
        case HospitalKey::patient_ids:
            patient_ids_ = numbersIn(value.text());
            return;
        case HospitalKey::boxes:
            // The list replaces the old one, so a kind that it leaves out counts 0 in getBoxLst.
            boxes_.clear();
            for (const auto& [kind, held] : unserialize(value)) {
                boxes_[static_cast<int>(kind.integer())] = static_cast<int>(held.integer());
            }
            return;
        case HospitalKey::union_lead:
            // Only the text to show is chosen here; no number is kept for this key.
            app().ts_tips = value.text() == "1" ? text_of_new_leader : text_of_refused_lead;
            return;
        case HospitalKey::salary_state:
            at(numbers_, key) = value.boolean();
            return;
        default:
            at(numbers_, key) = value.integer();
    }
}

void HospitalInfo::tell(const Row& row, const Value& value, int event) {
    // A level-up starts before the listeners in the row hear of the new level.
    if (row.value == HospitalKey::level) levelArrived();
    const bool can_pay = row.value == HospitalKey::salary_state && value.boolean();
    // A salary state that is true is neither reported nor told to the row's listener; the
    // observers below still hear of it.
    if (!staysAsItIs(row.value, value) && !can_pay) {
        reportChange(row.value, at(previous_, row.value), number(row.value), event);
        for (const auto listener : {row.listener, row.second_listener}) {
            if (listener) (this->*listener)(row.value);
        }
    }
    if (row.value == HospitalKey::ad_tickets) {
        if (auto* videos = EventDelegate::get<interfaces::adToSundry>()) videos->update();
    }
    const auto observers = observers_.find(row.value);
    // Observers get the number as it was sent, also for a currency whose empty text changed
    // nothing.
    if (observers != observers_.end()) observers->second(value.integer(), event);
}

void HospitalInfo::levelArrived() {
    const int now = GetLevel();
    startLevelTimer(now);
    // The first level after the start is only remembered. If it is 12, a later 13 calls levelUp
    // from 12 to 13, while another 12 ends before that.
    if (!level_) {
        level_ = now;
        return;
    }
    MessageHandler::getInstance().sendMsg(g_c2c_tech_icon_dengpao{});
    if (now <= *level_) return;
    // level_ already holds the new level when levelUp runs, and the old one is handed over.
    levelUp(std::exchange(*level_, now), now, [this] { on_caption_(); });
}
