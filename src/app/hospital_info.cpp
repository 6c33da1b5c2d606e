/*
 * Takes in the server's home_main_info messages, keeps the figures of the player's hospital and
 * tells whoever listens. A message is gone through twice: store() writes the values and remembers
 * the numbers before them, then tell() announces them, so a listener that reads another figure
 * finds it up to date. The slots picked by listenersOf() are passed over for an empty currency
 * text and for salaries that can be paid; observers added with listen() hear of their key each
 * time a message is told. begin() has to run before send(), or nobody is there for the answer.
 */
#include "app/hospital_info.h"

#include <algorithm>
#include <iterator>
#include <sstream>

#include "app/app.h"
#include "app/application.h"
#include "app/currency_report.h"
#include "app/records/union_lead.h"
#include "app/server_link.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

// Pointers to members rather than to objects, so one static table serves the class. `second` stays
// null where a key has a single listener.
struct HospitalInfo::Listeners {
    HospitalKey key;
    FirstListener<HospitalKey> HospitalInfo::*first;
    FirstListener<HospitalKey> HospitalInfo::*second = nullptr;
};

namespace {

constexpr int top_level = 200;
constexpr int text_of_new_leader = 632389;
constexpr int text_of_refused_lead = 632390;

// An empty text in place of coins, gems or crystals says that there are as many as before.
bool staysAsItIs(HospitalKey key, const Value& value) {
    const bool currency =
        key == HospitalKey::money || key == HospitalKey::gems || key == HospitalKey::crystals;
    // For other keys an empty text is handled like any other value.
    return currency && value.text().empty();
}

// A part that reads as 0 is dropped: "3,0,7" gives 3 and 7.
std::vector<int> numbersIn(const std::string& text) {
    std::vector<int> numbers;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, ',');) {
        if (const int number = Value(part).whole()) numbers.push_back(number);
    }
    return numbers;
}

}  // namespace

// Gives null for a key that has no row. Prestige has none, because setPrestige() calls the
// counters itself.
const HospitalInfo::Listeners* HospitalInfo::listenersOf(HospitalKey key) {
    using enum HospitalKey;
    constexpr auto counters = &HospitalInfo::on_gold_;
    constexpr auto statistics = &HospitalInfo::on_info_;
    static constexpr Listeners all[] = {
        {level, counters, statistics},
        {experience, statistics},
        {money, counters, statistics},
        {gems, counters},
        {crystals, counters, statistics},
        {honour, statistics},
        {name, &HospitalInfo::on_name_},
        {description, statistics},
        {supports_used, &HospitalInfo::on_support_},
        {salary_state, counters},
        {patients, statistics},
        {patients_cured, statistics},
        {patients_died, statistics},
        {patients_unserved, statistics},
        {patients_sent_away, statistics},
        {hospital_value, statistics},
        {deaths, statistics},
        {income, statistics},
        {salaries, statistics},
    };
    const auto found =
        std::find_if(std::begin(all), std::end(all), [key](const auto& l) { return l.key == key; });
    return found == std::end(all) ? nullptr : found;
}

HospitalInfo::HospitalInfo() {
    // Nobody is in debt before the server says so.
    at(numbers_, HospitalKey::salary_state) = true;
}

void HospitalInfo::begin() {
    listening_ = ServerMessages::getInstance().listen(*this, {{"home_main_info", &HospitalInfo::onMainInfo}});
}

void HospitalInfo::send() {
    ServerLink::getInstance().send("home_main", {{"hr", 1}});
}

int HospitalInfo::getExpBookByType(int grade) const {
    if (grade < 1 || grade > 5) return 0;
    // Needs the five grades to follow each other in HospitalKey: grade 3 is experience_books_1 +
    // 2.
    return count(static_cast<HospitalKey>(static_cast<int>(HospitalKey::experience_books_1) + grade - 1));
}

int HospitalInfo::getSpeedUpBook(int size) const {
    if (size < 1 || size > 3) return 0;
    // The three sizes have to be neighbours in HospitalKey as well: size 2 is small_speed_ups + 1.
    return count(static_cast<HospitalKey>(static_cast<int>(HospitalKey::small_speed_ups) + size - 1));
}

int HospitalInfo::getBoxes(int kind) const {
    const auto found = boxes_.find(kind);
    return found == boxes_.end() ? 0 : found->second;
}

std::array<int, 3> HospitalInfo::getUnionKey() const {
    using enum HospitalKey;
    return {count(union_keys_1), count(union_keys_2), count(union_keys_3)};
}

engine::Registration HospitalInfo::listen(HospitalKey key, Observer observer) {
    return observers_[key].listen(std::move(observer));
}

void HospitalInfo::onMainInfo(const Value& message) {
    // store() leaves prestige alone, so its earlier value is kept here, even if the message is
    // then refused for its level.
    at(previous_, HospitalKey::prestige) = getPrestige();
    const Value record = unserialize(message["rt"]);
    const Value& level = record["hl"];
    // A message without a level passes. One with level 0 or 201 is dropped before store() sees any
    // of it.
    if (level.exists() && (level.integer() < 1 || level.integer() > top_level)) {
        logError("home_main_info: no hospital has level " + level.text());
        return;
    }
    // All of it is stored before anybody hears of it.
    std::vector<std::pair<HospitalKey, const Value*>> changes;
    for (const auto& [key, value] : record) {
        if (const auto known = hospitalKey(key.bytes())) {
            store(*known, value);
            // The pointer leads into `record`, which therefore has to live until the last tell().
            changes.emplace_back(*known, &value);
        } else if (key.bytes() != "event") {
            logInfo("home_main_info: nobody knows " + key.text());
        }
    }
    for (const auto& [key, value] : changes) tell(key, *value, record["event"].whole());

    // Comes last, when the new values are stored and told, so the new scene starts from them.
    if (record["action"].text() == "bust" && record["salary_state"].boolean()) {
        // The server has founded the hospital anew.
        app().is_open_network_tips = false;
        application().replaceScene();
    }
}

void HospitalInfo::store(HospitalKey key, const Value& value) {
    // Only the game itself knows how well the hospital is doing.
    if (key == HospitalKey::prestige) return;
    // Done before the check for an empty currency text: with 500 coins and an empty text, previous
    // and present are both 500, and a counter has nothing to roll.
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
            // The message brings the whole stock. A kind that it leaves out is gone, and
            // getBoxes() gives 0 for it.
            boxes_.clear();
            for (const auto& [kind, held] : unserialize(value)) {
                boxes_[kind.whole()] = held.whole();
            }
            return;
        case HospitalKey::union_lead:
            // Nothing goes into numbers_ here: the answer becomes the number of a text, and the
            // record notes when it was seen.
            app().ts_tips = value.text() == "1" ? text_of_new_leader : text_of_refused_lead;
            app().record<UnionLead>().seen = ServerMessages::getInstance().whenSeen();
            return;
        case HospitalKey::salary_state:
            at(numbers_, key) = value.boolean();
            return;
        default:
            at(numbers_, key) = value.integer();
    }
}

void HospitalInfo::tell(HospitalKey key, const Value& value, int event) {
    if (key == HospitalKey::level) levelArrived();
    // The counters hear of salaries when they can't be paid. Observers further down hear of both
    // cases.
    const bool can_pay = key == HospitalKey::salary_state && value.boolean();
    if (!staysAsItIs(key, value) && !can_pay) {
        reportChange(key, at(previous_, key), number(key), event);
        if (const Listeners* listeners = listenersOf(key)) {
            (this->*listeners->first)(key);
            if (listeners->second) (this->*listeners->second)(key);
        }
    }
    const auto observers = observers_.find(key);
    if (observers != observers_.end()) observers->second(value.integer(), event);
}

// The highest level never falls. A first level of 5 tells (0, 5) and makes isLoadLevel() true; a 7
// after a 9 tells (9, 7), and 9 stays.
void HospitalInfo::levelArrived() {
    const int now = getLevel(), before = std::exchange(highest_level_, std::max(highest_level_, now));
    level_told(before, now);
}
