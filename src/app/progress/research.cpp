/*
 * Follows the research of each room type: which level it has reached, what is running and when
 * that ends. The server decides; requests from here change nothing until an answer comes, and most
 * answers lead to asking for the whole list again. onResearchInfo() rebuilds the reached levels
 * from it, announces those that have risen and passes the running one to run(). Once a second
 * tick() looks whether the end has passed and asks the server to complete it.
 */
#include "app/progress/research.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/prices/paying.h"
#include "app/records/opening.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/message_box_request.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/server_messages.h"

namespace {

constexpr int finish_now = 600753, one_at_a_time = 642221;
// The server's clock has to get there too.
constexpr int patience = 2, until_next_try = 10;

// The window shows how things really stand.
void refused() {
    toast(did_not_work);
    ServerLink::getInstance().send("tech_info");
}

// A server may know levels that this game hasn't got yet.
const ResearchRow* levelOf(int id) {
    // If 305 isn't in the table, 304 and then 303 are tried; the search ends at a multiple of 100,
    // so it never runs into another hundred. An id of 0 isn't searched at all.
    const ResearchRow* row = ResearchRow::get(id);
    while (!row && id % 100 > 0) row = ResearchRow::get(--id);
    return row;
}

}  // namespace

void Research::begin() {
    using Self = Research;
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"tech_info_resp", &Self::onResearchInfo},
                                                     {"tech_create_resp", &Self::onResearchCreate},
                                                     {"tech_cancel_resp", &Self::onResearchCancel},
                                                     {"tech_active_resp", &Self::onResearchActive},
                                                     {"tech_killcd_resp", &Self::answered},
                                                     {"tech_gold_active_resp", &Self::answered},
                                                     {"tech_god_service_resp", &Self::answered}}));
    listening_.push_back(
        HospitalTime::getInstance().told.listen([] { ServerLink::getInstance().send("tech_info"); }));
    listening_.push_back(engine::scheduler().every(1, [this] { tick(); }));
    ServerLink::getInstance().send("tech_info");
}

std::vector<Research::Line> Research::lines() const {
    const int level = HospitalInfo::getInstance().getLevel();
    std::vector<Line> lines;
    for (const auto& [room_type, id] : reached_) {
        const auto* const reached = ResearchRow::get(id);
        const auto* const next = ResearchRow::get(id + 1);
        // The order of the checks matters: a line at its top has no next row to read unlock_lv
        // from, and a running line counts as running even if the level would close it.
        Line::State state = Line::State::open;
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

std::optional<Research::Line> Research::line(int room_type) const {
    for (const Line& line : lines()) {
        if (line.reached->room_type == room_type) return line;
    }
    return std::nullopt;
}

bool Research::isRoomOfUse(int room_type) const {
    const auto line = this->line(room_type);
    const auto heals = [](int disease) { return disease != 0; };
    // A room without a line, or with nothing further to research, counts as of use, so what is
    // left are rooms that heal nothing yet and could be improved.
    return !line || !line->next || std::ranges::any_of(line->reached->disease_all, heals);
}

const ResearchRow* Research::lackedBy(int room_type) const {
    if (isRoomOfUse(room_type)) return nullptr;
    const auto line = this->line(room_type);
    // The line is there, since isRoomOfUse() has already let rooms without one go. While its
    // research runs, nothing is lacking that the player could start.
    return line->state == Line::State::running ? nullptr : line->reached;
}

std::string Research::neededFor(int room_type) const {
    constexpr int research_first = 699950;
    const auto* const lacked = lackedBy(room_type);
    if (!lacked) return "";
    // The next row exists, because a line at its top would have counted as of use.
    const auto& next = *ResearchRow::get(lacked->id + 1);
    // Nobody counts the seconds of half an hour.
    const int whole = lacked->upgrade_cd, seconds = whole < 600 ? whole : whole / 60 * 60;
    return fillText(research_first, std::string(getlang(next.tech_name)) + " " + std::to_string(next.level),
                    formatTime(seconds), formatNumber(lacked->upgrade_money));
}

const ResearchRow* Research::getLevel() const {
    // The row from which the running research starts, not the one it leads to; null when none
    // runs.
    return running_ ? ResearchRow::get(running_->from) : nullptr;
}

int Research::secondsLeft() const {
    // Stays at 0 after the end, while running_ is kept until the server has confirmed it.
    return running_ ? static_cast<int>(std::max<std::int64_t>(0, running_->ends - app().server_time)) : 0;
}

int Research::neededGems() const {
    return skipPrice(Wait::research, secondsLeft());
}

// --- What the player does

void Research::updateResearch(const ResearchRow& from) {
    const std::string id = std::to_string(from.id);
    if (!running_) {
        // With nothing running only the coins are to be paid; the answer of afford() chooses
        // between the request for coins and the one for gems.
        return afford({from.upgrade_money, 0}, [id](bool in_gems) {
            sendOnce(in_gems ? "tech_gold_active" : "tech_create", {{"tech_id", id}});
        });
    }
    // Reckoned anew at each call, because coins and remaining time change while the box is open.
    // The row is held by reference, so it has to outlive the box.
    const auto paid = [this, &from] {
        return paidWith(HospitalInfo::getInstance().getCoins(), {from.upgrade_money, neededGems()});
    };
    const auto* const present = getLevel();
    if (!present || !hasGems(paid().gems)) return;
    askPlayer({
        .title = std::string(getlang(finish_now)),
        .content = fillText(one_at_a_time, getlang(present->tech_name)),
        .callBack =
            [this, &from, id, present = std::to_string(present->id)] {
                // The gems stood on the button.
                agreeTo({from.upgrade_money, agreedPrice().gems});
                // It may have ended while the player was reading.
                if (!running_) return updateResearch(from);
                // One request names both: the research to finish and the level to start from next.
                sendOnce("tech_god_service", {{"tech_id", present}, {"t_id", id}});
            },
        .keepUp =
            [this, &from, paid](MessageBoxRequest& now) {
                // If the running research ends while the box is open, there is nothing left to
                // finish, and the box goes on by itself.
                if (!running_) return now.goOn();
                // What coins don't cover is shown as missing: if 700 of 1000 can be paid in coins,
                // it is 300. With nothing missing the line is left empty.
                const auto missing = from.upgrade_money - paid().money;
                now.needGems = static_cast<int>(paid().gems);
                now.needMoney = missing ? std::optional(missing) : std::nullopt;
            },
    });
}

void Research::beginForGems() {
    if (running_ && hasGems(neededGems()))
        sendOnce("tech_killcd", {{"tech_id", std::to_string(running_->from)}});
}

void Research::cancelResearch() {
    // What is done is only still to be fetched.
    if (secondsLeft() > 0) sendOnce("tech_cancel", {{"tech_id", std::to_string(running_->from)}});
}

void Research::setLevel(int left) {
    if (!running_) return;
    // Takes the seconds that are left, not a level, and moves the next try of tick() along with
    // the end.
    running_->ends = app().server_time + left;
    due_ = running_->ends + patience;
    changed();
}

// Of what has ended while the player was away, they hear once they see the hospital.
void Research::tick() {
    if (!running_ || app().server_time < due_ || app().record<Opening>().goes_on) return;
    // Set before the answer is known, so that the request goes out every ten seconds at most
    // instead of with each tick.
    due_ = app().server_time + until_next_try;
    ServerLink::getInstance().send("tech_active", {{"tech_id", std::to_string(running_->from)}});
}

// --- What the server answers

void Research::onResearchInfo(const Value& answer) {
    // The old levels are kept aside for comparison. A room that the answer doesn't name falls out
    // of the list.
    const auto before = std::exchange(reached_, {});
    for (int room_type = ResearchRow::first_room; room_type <= ResearchRow::last_room; ++room_type) {
        const int line = room_type - ResearchRow::first_room + 1;
        const auto* const level = levelOf(answer["t" + std::to_string(line)].whole());
        if (!level) continue;
        reached_[room_type] = level->id;
        // Only a level higher than a known one is announced; the first answer has nothing to
        // compare with and stays quiet. At this point running_ still holds the research from
        // before, as run() comes after the loop.
        const auto known = before.find(room_type);
        if (known != before.end() && known->second < level->id) done(*level);
    }
    run(answer["tid"], answer["cd"]);
}

void Research::run(const Value& from, const Value& ends) {
    // Cleared first, so an id without a row means that nothing runs. changed() follows in either
    // case.
    running_.reset();
    if (ResearchRow::get(from.whole())) {
        running_ = {from.whole(), ends.integer()};
        due_ = running_->ends + patience;
    }
    changed();
}

void Research::onResearchCreate(const Value& answer) {
    if (answer["state"].text() != "1") return refused();
    run(answer["t_id"], answer["cd"]);
}

void Research::onResearchCancel(const Value& answer) {
    if (answer["state"].text() != "1") return refused();
    // Empty values name no research, which leaves running_ cleared and still tells the listeners.
    run({}, {});
}

// Nobody waits for this one: refused, it is asked for again.
void Research::onResearchActive(const Value& answer) {
    // The list then brings the new level and the end of the running research. On a refusal due_
    // already stands ten seconds ahead.
    if (answer["state"].text() == "1") ServerLink::getInstance().send("tech_info");
}

// What it has changed stands in the list.
void Research::answered(const Value& answer) {
    if (answer["state"].text() != "1") return refused();
    ServerLink::getInstance().send("tech_info");
}
