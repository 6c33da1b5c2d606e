/*
 * Keeps the level reached in each line of research and the one level in work, both as the server
 * last told them. What the player does goes out as a request; most answers only lead to asking for
 * the whole list again, and tech_info_resp() rebuilds the state from it. run() is where work is
 * set or cleared, and tick() asks for the finished level when its time is up. Both changed and the
 * times shown rest on running_, whose end is a moment on the server's clock.
 */
#include "app/progress/system_tech_logic.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/dataModel/hospital_info.h"
#include "app/net_sock.h"
#include "app/views/answers.h"
#include "app/views/message_box_request.h"
#include "app/views/paying.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/progress.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/events.h"
#include "net/protoagent.h"

namespace {

// The lines t1 to t11 of the server belong to the room types 200 to 210.
constexpr int first_room = 200, number_of_lines = 11;
constexpr int finish_now = 600753, one_at_a_time = 642221, next_level_reached = 642223;
// The server's clock has to get there too.
constexpr int patience = 2, until_next_try = 10;

// The window shows how things really stand.
void refused() {
    toast(did_not_work);
    net_sock::getInstance().send("tech_info");
}

// A server may know levels that this game hasn't got yet.
const vexa_table_tech* levelOf(int id) {
    // Steps down to the nearest level with a row: if 203 is the last one here, 205 is tried, then
    // 204, then 203. It stops at a multiple of 100 so as not to slip into the line below, and
    // gives null if that has no row either.
    const vexa_table_tech* row = vexa_table_tech::get_data(id);
    while (!row && id % 100 > 0) row = vexa_table_tech::get_data(--id);
    return row;
}

}  // namespace

void system_tech_logic::init() {
    using Self = system_tech_logic;
    listening_.push_back(
        protoagent::getInstance().listen(*this, {{"tech_info_resp", &Self::tech_info_resp},
                                                 {"tech_create_resp", &Self::tech_create_resp},
                                                 {"tech_cancel_resp", &Self::tech_cancel_resp},
                                                 {"tech_active_resp", &Self::tech_active_resp},
                                                 {"tech_killcd_resp", &Self::answered},
                                                 {"tech_gold_active_resp", &Self::answered},
                                                 {"tech_god_service_resp", &Self::answered}}));
    // Whoever posts this message gets the whole list fetched anew.
    listening_.push_back(MessageHandler::getInstance().RegisterCallbackByName<g_c2c_tech_init>(
        [](auto&) { net_sock::getInstance().send("tech_info"); }));
    listening_.push_back(engine::scheduler().every(1, [this] { tick(); }));
    net_sock::getInstance().send("tech_info");
}

std::vector<system_tech_logic::Line> system_tech_logic::lines() const {
    const int level = HospitalInfo::getInstance().GetLevel();
    std::vector<Line> lines;
    for (const auto& [room_type, id] : reached_) {
        const auto* const reached = vexa_table_tech::get_data(id);
        // The levels of a line have ids that follow one another, so one more is the next level.
        const auto* const next = vexa_table_tech::get_data(id + 1);
        Line::State state = Line::State::open;
        // The top has to be tested first, as the last case reads next. Running comes before
        // closed, so work under way shows as such whatever the hospital's level.
        if (!next) {
            state = Line::State::top;
        } else if (running_ && running_->from == id) {
            state = Line::State::running;
        } else if (next->unlock_lv > level) {
            state = Line::State::closed;
        }
        lines.push_back({state, reached, next});
    }
    return lines;
}

std::optional<system_tech_logic::Line> system_tech_logic::line(int room_type) const {
    for (const Line& line : lines()) {
        if (line.reached->room_type == room_type) return line;
    }
    return std::nullopt;
}

const vexa_table_tech* system_tech_logic::get_tech_prog() const {
    return running_ ? vexa_table_tech::get_data(running_->from) : nullptr;
}

int system_tech_logic::get_tech_cd_time() const {
    // Between the end and the server's answer the difference turns negative: an end at 1000 seen
    // at 1003 gives 0, not -3. The 0 also stands for no research at all.
    return running_ ? static_cast<int>(std::max<std::int64_t>(0, running_->ends - app().server_time)) : 0;
}

int system_tech_logic::get_need_gold() const {
    return skipPrice(Wait::research, get_tech_cd_time());
}

// --- What the player does

void system_tech_logic::tech_update_logic(const vexa_table_tech& from) {
    const std::string id = std::to_string(from.id);
    if (!running_) {
        // The row's id is copied into the callback, which may run after this method has returned.
        return afford({from.upgrade_money, 0}, [id](bool in_gems) {
            sendOnce(in_gems ? "tech_gold_active" : "tech_create", {{"tech_id", id}});
        });
    }
    const auto* const present = get_tech_prog();
    const Price price = {from.upgrade_money, get_need_gold()};
    // Splits the price by the money at hand. If 500 is asked and paid.money is 300, the question
    // names the missing 200, and paid.gems is what has to be there in gems.
    const Price paid = paidWith(HospitalInfo::getInstance().GetMoney(), price);
    if (!present || !hasGems(paid.gems)) return;
    MessageBoxRequest question{
        .title = std::string(getlang(finish_now)),
        .content = fillText(one_at_a_time, getlang(present->tech_name)),
        .callBack =
            [id, present = std::to_string(present->id), agreed = Price{price.money, paid.gems}] {
                agreeTo(agreed);
                sendOnce("tech_god_service", {{"tech_id", present}, {"t_id", id}});
            },
        .needGlod = static_cast<int>(paid.gems),
    };
    if (paid.money < price.money) question.needMoney = price.money - paid.money;
    askPlayer(std::move(question));
}

void system_tech_logic::use_gold_create() {
    if (running_ && hasGems(get_need_gold()))
        sendOnce("tech_killcd", {{"tech_id", std::to_string(running_->from)}});
}

void system_tech_logic::cancel_tech_create() {
    // What is done is only still to be fetched.
    if (get_tech_cd_time() > 0) sendOnce("tech_cancel", {{"tech_id", std::to_string(running_->from)}});
}

void system_tech_logic::set_tech_prog(int left) {
    if (!running_) return;
    running_->ends = app().server_time + left;
    // Has to move along with the end, or tick() would still wait for the old time.
    due_ = running_->ends + patience;
    changed();
}

void system_tech_logic::tick() {
    if (!running_ || app().server_time < due_) return;
    // Set before the answer is in, so the server isn't asked every second. With an end at 1000 it
    // is asked at 1002, then 1012 and 1022, until an answer ends the work or gives it another
    // time.
    due_ = app().server_time + until_next_try;
    net_sock::getInstance().send("tech_active", {{"tech_id", std::to_string(running_->from)}});
}

// --- What the server answers

void system_tech_logic::tech_info_resp(const Value& answer) {
    // The old levels are kept for comparing. At the first answer there are none, so nothing is
    // announced for what was reached long ago.
    const auto before = std::exchange(reached_, {});
    for (int line = 1; line <= number_of_lines; ++line) {
        const auto* const level = levelOf(answer["t" + std::to_string(line)].whole());
        // A line without a known level is left out of reached_, so lines() can count on a row for
        // each id in it.
        if (!level) continue;
        const int room_type = first_room + line - 1;
        reached_[room_type] = level->id;
        const auto known = before.find(room_type);
        if (known != before.end() && known->second < level->id)
            toast(fillText(next_level_reached, getlang(level->tech_name), level->level));
    }
    // Comes last because it raises changed, and listeners should find the new levels in place.
    run(answer["tid"], answer["cd"]);
}

void system_tech_logic::run(const Value& from, const Value& ends) {
    running_.reset();
    // An id without a row leaves nothing in work. The cancelling relies on this when it passes
    // empty values.
    if (vexa_table_tech::get_data(from.whole())) {
        running_ = {from.whole(), ends.integer()};
        due_ = running_->ends + patience;
    }
    changed();
}

void system_tech_logic::tech_create_resp(const Value& answer) {
    if (answer["state"].text() != "1") return refused();
    run(answer["t_id"], answer["cd"]);
}

void system_tech_logic::tech_cancel_resp(const Value& answer) {
    if (answer["state"].text() != "1") return refused();
    run({}, {});
}

// Nobody waits for this one: refused, it is asked for again.
void system_tech_logic::tech_active_resp(const Value& answer) {
    // The answer isn't taken as the new level itself; the list that follows brings it, announces
    // it and clears the work.
    if (answer["state"].text() == "1") net_sock::getInstance().send("tech_info");
}

// What it has changed stands in the list.
void system_tech_logic::answered(const Value& answer) {
    if (answer["state"].text() != "1") return refused();
    net_sock::getInstance().send("tech_info");
}
