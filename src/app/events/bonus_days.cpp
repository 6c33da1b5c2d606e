#include "app/events/bonus_days.h"

#include <string>
#include <utility>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/life/on_show.h"
#include "app/server_link.h"
#include "app/views/greetings.h"
#include "app/views/refusals.h"
#include "app/views/windows.h"
#include "data/occasion_levels.h"
#include "data/visitors.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

// Whether this one hasn't been presented on this device.
bool isNew(const BonusDays::Activity& activity) {
    const std::string key = "active_" + std::to_string(activity.id);
    const std::string began = std::to_string(activity.start_time);
    if (engine::store().text(key) == began) return false;
    engine::store().setText(key, began);
    engine::store().flush();
    return true;
}

}  // namespace

void BonusDays::begin() {
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"get_carnival_list_resp", &BonusDays::onCarnivalList},
                                                     {"check_carnival_resp", &BonusDays::onCheckCarnival}});
    // The button was a moment behind.
    refusals_ = Refusals::getInstance().told.listen([this](int why) {
        constexpr int price_has_changed = 690300;
        if (why == price_has_changed) ask();
    });
    // Something may be of use now.
    levels_ = HospitalInfo::getInstance().listen(HospitalKey::level, [this](std::int64_t level, int) {
        for (const int from : {perk::activities_from_level, emergencies_from_level, swaps_from_level})
            if (level == from) ask();
    });
    conditions_ = OnShow::getInstance().asks.listen([this](hospital::Conditions& now) {
        for (const auto& [id, activity] : running_) now.buffs[id] = activity.rate;
    });
    ask();
}

void BonusDays::ask() {
    ServerLink::getInstance().send("get_carnival_list");
}

int BonusDays::rate(int id) const {
    const auto found = running_.find(id);
    return found == running_.end() ? 100 : found->second.rate;
}

void BonusDays::onCarnivalList(const Value& answer) {
    // What isn't known can't be shown, and the device needn't remember it.
    std::map<int, Activity> now;
    int presented = 0, number = 0;
    for (const auto& [key, record] : unserialize(answer["rs"])) {
        const Activity activity = {record["id"].whole(), record["start_time"].integer(),
                                   record["stop_time"].integer(), record["num"].whole()};
        if (activity.stop_time <= app().server_time || !BuffRow::get(activity.id)) continue;
        if (now.emplace(activity.id, activity).second && isNew(activity)) presented = activity.id, ++number;
    }
    running_ = std::move(now);
    // What went on before the player came is told by the sign on the calendar: a hospital greets its owner
    // with the day's presents.
    const bool has_just_begun = std::exchange(knows_, true);
    HospitalTime::getInstance().markActivity(!running_.empty());
    changed();
    auto& greetings = Greetings::getInstance();
    if (presented || running_.empty()) greetings.drop(Greeting::activity);
    if (!presented || !has_just_begun) return;
    greetings.add(Greeting::activity,
                  [window = number == 1 ? DialogId::events : DialogId::notices] { openWindow(window); });
}

// One has begun or ended.
void BonusDays::onCheckCarnival(const Value&) {
    ask();
}
