/*
 * Plays out a spin that the server has already decided. spin sends for a seed and a start; the
 * start's answer gives laps and a cell, and step calls itself through a timer until the light is
 * there, then stop shows the prize and end claims it with the token made from the seed. busy_
 * keeps a second spin out from the tap until the reward's answer or a failed start. running_ holds
 * the one timer that is pending.
 */
#include "app/daily/lucky_wheel.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/prices/paying.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/reward_animate.h"
#include "app/views/toast_tips.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

using Prize = WheelPrizeRow;

// So long the player sees what was won before it changes hands.
constexpr double rests = 1.1;

void send(const char* request, Value fields = Value::table()) {
    ServerLink::getInstance().send(request, std::move(fields));
}

}  // namespace

void LuckyWheel::begin() {
    using Wheel = LuckyWheel;
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"get_gamble_info_resp", &Wheel::onWheelInfo},
                {"get_gamble_state_resp", &Wheel::onWheelState},
                {"set_gamble_info_resp", &Wheel::onSetWheelInfo},
                {"get_gamble_random_seed_resp", &Wheel::onWheelRandomSeed},
                {"start_gamble_resp", &Wheel::onStartWheel},
                {"get_gamble_reward_resp", &Wheel::onWheelReward}}));
    listening_.push_back(HospitalTime::getInstance().day_began.listen([this] { ask(); }));
    send("get_gamble_info", {{"action", 1}});
}

// The answer brings price and used_ up to date but leaves the prizes, which come with
// get_gamble_info.
void LuckyWheel::ask() {
    send("get_gamble_state");
}

void LuckyWheel::collect() {
    // No seed goes along here, unlike the claim at the end of a spin.
    send("get_gamble_reward");
}

const Prize* LuckyWheel::prize(int cell) const {
    const bool known = cell >= 1 && cell <= static_cast<int>(prizes_.size());
    return known ? Prize::get(prizes_[static_cast<std::size_t>(cell) - 1]) : nullptr;
}

double LuckyWheel::chanceOf(int cell) const {
    int all = 0;
    // The share of one cell among all: a chance of 5 where all add up to 200 gives 2.5. Before the
    // prizes are known the sum is 0, and so is the result.
    for (int other = 1; other <= cells; ++other) all += prize(other) ? prize(other)->chance() : 0;
    return prize(cell) && all ? 100.0 * prize(cell)->chance() / all : 0;
}

// --- What the server says

void LuckyWheel::takePrizes(const Value& list) {
    std::vector<int> prizes;
    for (const auto& [cell, prize] : unserialize(list)) prizes.push_back(prize.whole());
    // A list of any other length is dropped and the old prizes stay, so prizes_ is either empty or
    // has every cell.
    if (prizes.size() == cells) prizes_ = std::move(prizes);
}

void LuckyWheel::takeState(const Value& answer, int spins_today) {
    const bool is_free = answer["num"].boolean();
    used_ = answer["reflash"].boolean();
    // A price of 0 is what isFree looks for. No spins yet today costs the same as one.
    price_ = is_free ? 0 : spinPrice(std::max(1, spins_today));
    changed();
}

void LuckyWheel::onWheelInfo(const Value& answer) {
    takePrizes(answer["rs"]);
    takeState(answer, fromOddNumber(answer["goldnum"].whole()));
}

void LuckyWheel::onWheelState(const Value& answer) {
    takeState(answer, answer["goldnum"].whole());
}

void LuckyWheel::onSetWheelInfo(const Value& answer) {
    // dealAnew has already cleared used_; if the server refuses, it is set again and the player
    // can ask once more.
    used_ = !answer["result"].boolean();
    if (!used_) takePrizes(answer["lst"]);
    changed();
}

// --- A spin

void LuckyWheel::spin(bool with_ticket) {
    if (busy_) return;
    // A ticket spin looks only at the tickets, any other only at the gems, and a free one at
    // neither.
    if (with_ticket ? HospitalInfo::getInstance().getSpinTickets() < 1 : !isFree() && !hasGems(price_))
        return;
    busy_ = true;
    won_ = nullptr;
    changed();
    // Both at once: a turn is today's, however late the seed comes.
    send("get_gamble_random_seed");
    send("start_gamble", with_ticket ? Value{{"action_type", 1}} : Value::table());
}

void LuckyWheel::dealAnew() {
    if (!canDealAnew()) return;
    won_ = nullptr;
    used_ = false;
    changed();
    send("set_gamble_info");
}

void LuckyWheel::onWheelRandomSeed(const Value& answer) {
    token_ = engine::md5(app().player_id + answer["rs"].text());
}

void LuckyWheel::onStartWheel(const Value& answer) {
    constexpr int most_laps = 10;
    const int laps = std::min(answer["circle_num"].whole(), most_laps),
              last_cell = answer["target_index"].whole();
    // Asking for the prize also checks the cell's range, on which end relies when it writes to
    // that cell.
    if (!isDone(answer["ret"]) || laps < 1 || !prize(last_cell)) {
        toast(did_not_work);
        busy_ = false;
        return changed();
    }
    laps_ = laps;
    last_cell_ = last_cell;
    steps_ = 0;
    step();
}

// With 16 cells, 3 laps and cell 4 the way has 36 steps. Step 5 waits 0.5 / 5 = 0.1 seconds, step
// 20 the shortest time, step 30 with 6 left 0.8 / 7, about 0.11, and step 36 half a second. A way
// of one lap lies wholly under the first lap's rule and never slows down.
double LuckyWheel::secondsBefore(int step, int laps, int last_cell) {
    constexpr double shortest = 0.01;
    constexpr int slow = cells - 1;
    if (step == 1) return 0.3;
    if (step <= cells) return step <= slow ? 0.5 / step : shortest;
    const int left = (laps - 1) * cells + last_cell - step;
    if (left == 0) return 0.5;
    return left <= slow ? 0.8 / (left + 1) : shortest;
}

void LuckyWheel::step() {
    running_ = engine::scheduler().once(secondsBefore(++steps_, laps_, last_cell_), [this] {
        // Steps count on over the laps while cells start again: step 17 lights cell 1.
        light_ = (steps_ - 1) % cells + 1;
        lightMoved();
        steps_ == (laps_ - 1) * cells + last_cell_ ? stop() : step();
    });
}

void LuckyWheel::stop() {
    // Must be read before end marks the cell as won; after that the list no longer tells which
    // prize lay there.
    won_ = prize(last_cell_);
    stopped();
    running_ = engine::scheduler().once(rests, [this] { end(); });
}

void LuckyWheel::end() {
    light_ = 0;
    prizes_[static_cast<std::size_t>(last_cell_) - 1] = Prize::won;
    lightMoved();
    changed();
    send("get_gamble_reward", {{"randomseed", token_}});
}

void LuckyWheel::onWheelReward(const Value& answer) {
    // Whoever has come back may spin again before what an earlier spin won is there.
    if (won_) busy_ = false;
    if (answer["reward"].boolean()) {
        // The prize has changed what the player owns, so the stock is asked for again.
        send("get_item_stock");
        RewardAnimate::getInstance().showReward(answer["item"].whole(), answer["num"].integer());
    }
    changed();
}
