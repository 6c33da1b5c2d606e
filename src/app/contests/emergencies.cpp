/*
 * Keeps the player's one emergency in step with the server, from the offer to the reward. After
 * create, the server's list sets present_ and lets the patients in; left counts them, and second
 * notices when time or patients have run out. end then asks for the final count, whose answer
 * raises `ended`, and claim fetches the reward. over_ marks the time from that question on: exits
 * no longer count, and the patients aren't let in again. Beside this, the day's batches are
 * fetched, or dealt when the server has none.
 */
#include "app/contests/emergencies.h"

#include <algorithm>
#include <array>

#include "app/app.h"
#include "app/contests/busy.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/life/on_show.h"
#include "app/life/rate_now.h"
#include "app/records/house_rules.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/patient_views.h"
#include "app/views/send_once.h"
#include "data/day.h"
#include "data/patients.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/serialize.h"
#include "hospital/departures.h"
#include "net/interfaces.h"
#include "net/server_messages.h"

namespace {

void ask() {
    ServerLink::getInstance().send("urgent_help_list");
}

bool isCurable(int patient_kind) {
    auto* const people = Services::get<PatientActions>();
    const auto* const kind = PatientRow::get(patient_kind);
    // Curable means that nothing is lacking for the disease. Without the service or the row the
    // answer is no.
    return people && kind && people->lacking(kind->disease).empty();
}

}  // namespace

const EmergencyRow& Emergency::row() const {
    // Read unchecked: h_id must have a row. onUrgentHelpList passes over entries without one.
    return *EmergencyRow::get(h_id);
}

int Emergency::secondsLeft() const {
    // Of 3600 seconds, 600 after the start leave 3000. The clamp gives 0 once the time is up, and
    // never more than the full time should create_time lie ahead of the server's clock.
    return static_cast<int>(
        std::clamp<std::int64_t>(create_time + row().time - app().server_time, 0, row().time));
}

bool Emergency::isPerfect() const {
    return num >= row().num;
}

EmergencyReward rewardOf(const Emergency& emergency) {
    constexpr Perk better_rewards{.activity = perk::emergency_rewards};
    const auto& row = emergency.row();
    // A rate that came with the emergency holds even if the day has changed since; without one,
    // today's applies.
    const Rate rate = emergency.rate ? Rate(*emergency.rate) : rateNow(better_rewards);
    // The rate is applied to the whole sum, not to each patient: 3 items for each of 5 cured make
    // 15 before it. 1LL keeps the product from overflowing an int.
    return {row.item, rate.down(1LL * row.item_num * emergency.num),
            rate.down(row.experienceFor(emergency.num))};
}

Emergencies::Emergencies() : BringsPatients(PatientEvent::emergency) {
    using Self = Emergencies;
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"urgent_help_list_resp", &Self::onUrgentHelpList},
                                                     {"urgent_help_create_resp", &Self::onUrgentHelpCreate},
                                                     {"get_urgetn_num_resp", &Self::onUrgentCount},
                                                     {"urgent_help_reward_resp", &Self::onUrgentHelpReward},
                                                     {"get_urgent_help_resp", &Self::onUrgentHelp}}));
    listening_.push_back(HospitalTime::getInstance().day_began.listen([this] {
        if (conditions()) askForBatches();
    }));
    // One may run, or may have ended meanwhile.
    listening_.push_back(OnShow::getInstance().opened.listen([] {
        if (OnShow::getInstance().own()) ask();
    }));
}

void Emergencies::onUrgentHelpList(const Value& message) {
    const bool first_heard = !present_;
    // Noted before present_ is cleared, to recognise an emergency that has already ended here. -1
    // stands for none.
    const std::int64_t ended = present_ && over_ ? present_->id : -1;
    present_.reset();
    const Value list = unserialize(message["rs"]);
    for (const auto& [id, one] : list) {
        // The first entry with a start time and a known row is taken; the rest of the list is
        // ignored.
        if (!one["create_time"].exists() || !EmergencyRow::get(one["h_id"].whole())) continue;
        present_ = Emergency{.id = id.integer(),
                             .h_id = one["h_id"].whole(),
                             .d_id = one["d_id"].whole(),
                             .num = one["num"].whole(),
                             .f_num = one["f_num"].whole(),
                             .create_time = one["create_time"].integer()};
        if (one["rate"].exists()) present_->rate = one["rate"].whole();
        break;
    }
    // Its reward waits already.
    over_ = present_ && present_->id == ended;
    if (over_) return changed();
    if (present_) {
        const auto& row = present_->row();
        // When it has ended before the game was back, nobody dies of that before the player's eyes.
        if (first_heard && !present_->secondsLeft()) noneIsOn();
        // Once its time is up, nobody comes any more.
        letIn({.kind = present_->d_id,
               .most = row.num,
               .sent = present_->secondsLeft() ? present_->f_num : row.num,
               .frequency = row.frequency,
               .running = row.time - present_->secondsLeft()},
              std::to_string(present_->id));
    } else {
        noneIsOn();
    }
    changed();
    // One that is already over ends now, not with the next tick.
    if (present_ && app().isMyCity) second();
}

void Emergencies::left(const Visit& visit) {
    if (over_) return;
    // Everybody who goes raises f_num, but only the cured raise num: one saved by a machine is
    // gone and not cured. The server is told of one more exit, not of the total.
    if (visit.end == Visit::End::cured) ++present_->num;
    ++present_->f_num;
    ServerLink::getInstance().report("urgent_help_progress", {{"f_num", 1}, {"id", present_->id}});
    changed();
}

void Emergencies::second() {
    if (!over_ && (present_->secondsLeft() == 0 || present_->f_num >= present_->row().num)) end();
}

// The last word on who was cured is the server's.
void Emergencies::end() {
    // Set before the question is sent, so that the next tick doesn't ask again.
    over_ = true;
    changed();
    ServerLink::getInstance().send("get_urgetn_num", {{"h_id", present_->id}});
}

void Emergencies::onUrgentCount(const Value& message) {
    if (!present_ || !over_) return;
    // The player has set out meanwhile, and is told at home.
    if (!app().isMyCity) {
        // With this off again, second finds the end once more when the player is home, and asks
        // anew.
        over_ = false;
        return;
    }
    present_->num = message["num"].whole();
    // With everybody seen to, whoever is still here was treated on another device: nobody dies of that.
    hospital::Hospital* const hospital = OnShow::getInstance().own();
    if (hospital && present_->f_num >= present_->row().num)
        getOutPatientsOf(*hospital, PatientEvent::emergency);
    sendHome();
    ended();
}

// --- The batches on offer

const EmergencyRow* Emergencies::conditions(int place) {
    return EmergencyRow::at(HospitalInfo::getInstance().getLevel(), place);
}

const EmergencyRow* Emergencies::conditionsFor(int kind) const {
    const auto batch = std::ranges::find(batches_, kind, &EmergencyBatch::kind);
    // Places count from 1: the batch at index 2 has the conditions of place 3.
    return batch == batches_.end() ? nullptr : conditions(1 + static_cast<int>(batch - batches_.begin()));
}

void Emergencies::askForBatches() {
    // The number of the day, by which calling sees that the batches are from an earlier one.
    asked_on_ = app().server_time / seconds_a_day;
    ServerLink::getInstance().send("get_urgent_help");
}

void Emergencies::onUrgentHelp(const Value& message) {
    const Value stored = unserialize(message["rs"]);
    std::vector<int> usual;
    for (int place = 1; place <= static_cast<int>(batches_.size()); ++place) {
        // The stored number is one more than how often the batch was taken: 1 means not yet, 3
        // means twice. An absent entry reads as 0, and max keeps that from becoming -1.
        batches_[static_cast<std::size_t>(place - 1)] = {stored[place]["model"].whole(),
                                                         std::max(0, stored[place]["num"].whole() - 1)};
        if (const auto* const row = conditions(place)) usual.push_back(row->patient);
    }
    // A single batch without a kind is enough to have all of them dealt anew.
    if (!std::ranges::all_of(batches_, &EmergencyBatch::kind)) return deal(usual);
    dealt();
}

// The server keeps them for today.
void Emergencies::deal(const std::vector<int>& kinds) {
    // Some place has no row at this level, so nothing is dealt and `dealt` stays silent.
    if (kinds.size() < batches_.size()) return;
    for (std::size_t i = 0; i < batches_.size(); ++i) {
        batches_[i] = {.kind = kinds[i]};
        ServerLink::getInstance().send("urgent_help_store",
                                       {{"pos", static_cast<int>(i) + 1}, {"model", kinds[i]}, {"num", "1"}});
    }
    dealt();
}

int Emergencies::calling() {
    // Its patients would count for nobody.
    constexpr std::array others = {Busy::stage, Busy::tournament, Busy::summer};
    if (std::ranges::any_of(others, goesOn)) return 0;
    if (present_ || !conditions() || app().record<HouseRules>().speed_buffer == -1) return 0;
    if (asked_on_ != app().server_time / seconds_a_day) {
        // Emptied before asking, so that no batch of an earlier day is offered while the answer is
        // on its way.
        batches_ = {};
        askForBatches();
    }
    // Whom the hospital can't cure yet comes last.
    int first = 0;
    for (const EmergencyBatch& batch : batches_) {
        if (batch.taken) continue;
        // The first curable batch wins; failing that, the first one not yet taken. Of the kinds
        // 11, 12 and 13 with only 13 curable, it is 13; with none curable, 11.
        if (isCurable(batch.kind)) return batch.kind;
        if (!first) first = batch.kind;
    }
    return first;
}

// --- The player takes one on

void Emergencies::create(int kind, bool with_ticket) {
    const auto* const row = conditionsFor(kind);
    if (!row) return;
    Value request{{"num", 0},
                  {"t", 1},
                  {"id", static_cast<std::int64_t>(engine::clock().date())},
                  {"h_id", row->id},
                  {"time", row->time},
                  {"d_id", kind}};
    if (with_ticket) request.set("jjjy", 1);
    sendOnce("urgent_help_create", request);
}

void Emergencies::onUrgentHelpCreate(const Value& message) {
    if (!doneOrTold(message["result"])) return;
    // The new emergency itself comes with the list. The batches are fetched again because one of
    // them now counts as taken.
    ask();
    askForBatches();
}

void Emergencies::claim() {
    if (present_) sendOnce("urgent_help_reward", {{"id", present_->id}});
}

void Emergencies::onUrgentHelpReward(const Value& message) {
    // After a refusal the list is fetched, to learn how things really stand.
    if (!doneOrTold(message["result"])) return ask();
    if (!present_) return;
    // The reward is worked out from present_, so this comes before the reset. `changed` comes
    // last, when listeners find no emergency any more.
    rewarded(rewardOf(*present_));
    present_.reset();
    over_ = false;
    sendHome();
    changed();
}
