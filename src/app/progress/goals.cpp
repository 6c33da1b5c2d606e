/*
 * Keeps the running count of the present goal's parts and decides when the server should look
 * again. Events reach it through the listeners set up in begin(); they add to a part by count(),
 * read a standing value again by measure(), or ask the server through lookFor(). look() compares
 * what is full now with what was full before and sends a request if needed. Each answer goes
 * through take(), which rebuilds the parts from the server's figures and adds back the cures made
 * since the request. Only those figures mark a part as done.
 */
#include "app/progress/goals.h"

#include <algorithm>
#include <utility>

#include "app/app.h"
#include "app/contests/emergencies.h"
#include "app/contests/stage_mgr.h"
#include "app/events/gift_pile.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/disease_record.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/views/answers.h"
#include "app/views/answers_cover.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "data/goals.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/new_functions.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/reasons.h"
#include "data/stages.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int between_looks = 10;
// Smaller boxes come by themselves.
constexpr int big_box = 7;

// A measure without a case yields 0, and the maximum with the server's figure then leaves that
// figure standing.
std::int64_t held(const GoalKind& kind) {
    auto& hospital = HospitalInfo::getInstance();
    const auto& diseases = DiseaseRecord::getInstance();
    switch (kind.measure) {
        case GoalMeasure::level:
            return hospital.getLevel();
        case GoalMeasure::money:
            return hospital.getCoins();
        case GoalMeasure::cures_ever:
            return diseases.cured(kind.disease);
        case GoalMeasure::cure_rate:
            return diseases.cureRate(kind.disease);
        case GoalMeasure::score:
            return hospital.getPrestige();
        case GoalMeasure::staff:
            return static_cast<std::int64_t>(StaffRoster::getInstance().getMembers().size());
        default:
            return 0;
    }
}

// For the server, which keeps the record: a machine has brought somebody back, the union has taken somebody
// over, and the tournament counts its own.
bool countsAsGone(const hospital::Left& left) {
    return left.ending != hospital::silently && left.ending != hospital::handed_over && !left.saved &&
           left.event != hospital::Event::tournament;
}

}  // namespace

void Goals::begin() {
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"get_target_rate_resp", &Goals::onTargetRate},
                {"refresh_target_list_resp", &Goals::onRefreshTargetList},
                {"get_target_reward_resp", &Goals::onTargetReward}}));
    listening_.push_back(OnShow::getInstance().happened.listen([this](const auto& happenings) {
        if (!app().isMyCity) return;
        for (const hospital::Happening& happening : happenings) {
            const auto* const left = std::get_if<hospital::Left>(&happening);
            if (left && countsAsGone(*left))
                // A ghost was a patient as well.
                hospitalPatientChanged(left->m, left->possessed ? 2 : 1, left->ending == hospital::cured);
        }
    }));
    auto& emergencies = Emergencies::getInstance();
    listening_.push_back(emergencies.rewarded.listen([this, &emergencies](const auto&) {
        if (emergencies.present() && emergencies.present()->isPerfect())
            lookFor({GoalMeasure::perfect_emergencies});
    }));
    listening_.push_back(StageMgr::getInstance().ended.listen([this](const StageMgr::Result& result) {
        if (result.how == StageEnds::How::won)
            lookFor({GoalMeasure::three_star_stages, GoalMeasure::stage_stars});
    }));
    listening_.push_back(
        TraitBoxes::getInstance().came.listen([this](const AffixBox& box) { acquireBox(box.level); }));
    auto& hospital = HospitalInfo::getInstance();
    listening_.push_back(hospital.listen(HospitalKey::money, [this, &hospital](std::int64_t, int reason) {
        hospitalCashChanged(hospital.getCoins(), reason);
    }));
    listening_.push_back(hospital.listen(HospitalKey::level, [this](std::int64_t, int) { measure(); }));
}

void Goals::requestCurrentTargetInfo() {
    // Cures from here on are gathered anew. count() also adds them to the parts at once, but the
    // answer replaces those parts, so take() needs this tally to add them again.
    cured_since_.emplace();
    ServerLink::getInstance().send("get_target_rate");
}

void Goals::askForGoals() {
    next_look_ = app().server_time + between_looks;
    cured_since_.emplace();
    ServerLink::getInstance().send("refresh_target_list");
}

const GoalRow* Goals::current() const {
    return GoalRow::get(goal_);
}

int Goals::partsDone() const {
    return static_cast<int>(std::ranges::count(parts_, true, &Part::done));
}

void Goals::requestTargetReward() {
    sendOnce("get_target_reward", {{"targetid", std::to_string(goal_)}});
}

// --- What the server says

void Goals::onTargetRate(const Value& answer) {
    for (const auto& [goal, slots] : unserialize(answer["rs"])) take(goal.whole(), slots);
}

void Goals::onRefreshTargetList(const Value& answer) {
    onTargetRate(answer);
}

void Goals::take(int goal, const Value& slots) {
    // Both are read before goal_ and parts_ are overwritten. What is done in a new goal can't be
    // compared with the old one, so part_done stays silent when the goal changes.
    const bool goes_on = goal == goal_;
    const int done_before = partsDone();
    goal_ = goal;
    parts_.clear();
    const auto cured_since = std::exchange(cured_since_, {}).value_or(std::map<int, int>());
    const auto* const row = current();
    for (std::size_t i = 0; row && i < row->tp.size(); ++i) {
        Part part;
        // The index in the row, not in parts_: if the second of three slots is of unknown kind,
        // the places are 0 and 2, and the bits in look() still belong to their slots.
        part.place = i;
        part.kind = goalKind(row->tp[i]);
        if (!part.kind) continue;
        part.needed = neededFor(*row, i);
        part.is_rate = part.kind->measure == GoalMeasure::cure_rate;
        part.told = slots["t" + std::to_string(i + 1)].integer();
        const bool counted = isCounted(part.kind->measure);
        // A counted measure is done when its number gets there, as with 20 of 20. For the others,
        // only a 1 says so.
        part.done = counted ? part.told >= part.needed : part.told == 1;
        // With 80 told and 75 held, an uncounted part shows 80; with 90 held, it shows 90.
        part.now = counted ? part.told : std::max(part.told, held(*part.kind));
        parts_.push_back(part);
    }
    // With 12 told and 3 cured while the answer was under way, now becomes 15. The parts must
    // exist by then, and changed() must come later, or listeners would read 12.
    for (const auto& [disease, patients] : cured_since) count(GoalMeasure::cures, patients, disease);
    changed();
    if (goes_on && partsDone() > done_before) part_done();
}

void Goals::onTargetReward(const Value& answer) {
    // The next one, or how this one really stands: until then, it could be claimed again.
    requestCurrentTargetInfo();
    coverUntilAnswered();
    if (!doneOrTold(answer["result"])) return;
    // goal_ changes only in take(), so it still names the goal just claimed.
    if (const auto* const row = current()) {
        for (std::size_t i = 0; i < row->reward.size(); ++i)
            RewardAnimate::getInstance().showReward(row->reward[i], row->num[i]);
    }
}

// --- What the player achieves

void Goals::hospitalCashChanged(std::int64_t money, int reason) {
    // The first report only sets the amount to compare with. After that, going from 500 to 650 for
    // an earning reason adds 150. Spending adds nothing but still moves the mark.
    if (money_ && money > *money_ && isEarned(Reason{reason}))
        count(GoalMeasure::money_earned, money - *money_);
    money_ = money;
    measure();
}

void Goals::hospitalPatientChanged(int disease, int patients, bool cured) {
    // The record comes first, because measure() reads cures and rates back from it through held().
    DiseaseRecord::getInstance().add(disease, patients, cured);
    if (cured) count(GoalMeasure::cures, patients, disease);
    if (cured && cured_since_) (*cured_since_)[disease] += patients;
    // Without the wait for next_look_, each cure would send a request while a cure rate is
    // unfinished.
    if (cured && app().server_time >= next_look_) lookFor({GoalMeasure::cure_rate});
    measure();
}

void Goals::acquireBox(int box_level) {
    if (box_level < big_box) return;
    count(GoalMeasure::big_boxes, 1);
    look();
}

void Goals::unionGetScore(int gain) {
    // One call stands for one quest, whatever its points: a gain of 30 adds 1 to union_quests and
    // 30 to union_points.
    if (gain <= 0) return;
    count(GoalMeasure::union_quests, 1);
    count(GoalMeasure::union_points, gain);
    look();
}

// Only the server counts those.
void Goals::lookFor(std::initializer_list<GoalMeasure> measures) {
    const bool counts = std::ranges::any_of(parts_, [&](const Part& part) {
        return !part.done && part.kind && std::ranges::count(measures, part.kind->measure);
    });
    if (counts) askForGoals();
}

void Goals::count(GoalMeasure measure, std::int64_t number, int disease) {
    for (Part& part : parts_) {
        if (part.done || !part.kind || part.kind->measure != measure) continue;
        // A kind with disease 0 takes every patient. Nobody is told from here, so callers must go
        // on to look(), measure() or changed().
        if (!part.kind->disease || part.kind->disease == disease) part.now += number;
    }
}

void Goals::measure() {
    for (Part& part : parts_) {
        if (!part.done && part.kind && !isCounted(part.kind->measure))
            part.now = std::max(part.told, held(*part.kind));
    }
    look();
}

void Goals::look() {
    changed();
    int complete = 0;
    // One bit for each full part that the server hasn't confirmed: the first and third give 1 + 4
    // = 5. If the mask was 1 before, 4 is new, which is enough to ask at once. A part that falls
    // below its target loses its bit, so filling it again is news again.
    for (const Part& part : parts_) complete |= !part.done && part.isFull() ? 1 << part.place : 0;
    // Coins may be spent in the next moment.
    const bool has_news = (complete & ~std::exchange(complete_, complete)) != 0;
    const bool open = HospitalInfo::getInstance().getLevel() >= levelOf(NewFunction::goals);
    if (open && complete && (has_news || app().server_time >= next_look_)) askForGoals();
}

// --- In words

std::string wordsOf(const GoalRow& goal, std::size_t part) {
    const GoalKind* const kind = goalKind(goal.tp[part]);
    // For these two, the text gets the target divided by a hundred: 9500 becomes 95.
    const bool in_hundreds =
        kind && (kind->measure == GoalMeasure::cure_rate || kind->measure == GoalMeasure::stage_stars);
    return fillText(goal.desc[part], in_hundreds ? goal.target[part] / 100 : goal.target[part]);
}

int firstLevelWith(int disease) {
    int first = 0;
    for (const PatientRow& patient : PatientRow::all()) {
        // While first is 0, nothing has been found yet. Rows that unlock at 12, 5 and 9 give 5; a
        // disease without patients stays at 0.
        if (patient.disease == disease && (!first || patient.unlock_level < first))
            first = patient.unlock_level;
    }
    return first;
}

int opensAt(const GoalRow& goal, std::size_t part) {
    const GoalKind* const kind = goalKind(goal.tp[part]);
    if (!kind) return 0;
    // A disease decides before the measure does, since the part can't move until somebody comes
    // with it.
    if (kind->disease) return firstLevelWith(kind->disease);
    switch (kind->measure) {
        case GoalMeasure::perfect_emergencies:
            return levelOf(NewFunction::emergencies);
        case GoalMeasure::three_star_stages:
            return levelOf(NewFunction::stages);
        case GoalMeasure::stage_stars: {
            const auto* const stage = StageRow::get(stageOf(goal, part));
            return stage ? stage->unlock : 0;
        }
        case GoalMeasure::union_quests:
        case GoalMeasure::union_points:
            return levelOf(NewFunction::union_race);
        default:
            return 0;
    }
}
