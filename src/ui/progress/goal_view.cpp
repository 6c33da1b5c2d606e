/*
 * Fills two windows: one goal with its parts and rewards, and the list of all goals. The list
 * opens the single view with an id, which asked() keeps if that goal is past; otherwise the view
 * follows the current goal. show() rebuilds the content from scratch and runs again whenever the
 * goals change. Each open part has a button that closes the window and leads to where the player
 * can work on it.
 */
#include "ui/progress/goal_view.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/progress/best_buys.h"
#include "app/progress/goals.h"
#include "app/views/claimed.h"
#include "app/views/goods.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/goals.h"
#include "data/lang.h"
#include "data/progress.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/daily/quest_ways.h"
#include "ui/progress/cure_ways.h"
#include "ui/rooms/choices.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr const char *layout = "ui/ui/stageselected_ui.layout", *grid_layout = "ui/ui/stage_ui.layout";
constexpr int goal_title = 603061, to_claim = 502611, claimed = 603103, not_yet = 603064, opens_at = 605030;

Goals& goals() {
    return Goals::getInstance();
}

std::string numberOf(const GoalRow& goal) {
    // Only the last two digits count, without a leading zero: an id of 207 would read 7.
    return std::to_string(goal.id % 100);
}

// What its level and its prestige gain most by.
void leadToGrowth() {
    const std::vector<BestBuy> buys = bestBuys();
    // With nothing worth buying there is no front to lead to, so the build menu opens instead.
    buys.empty() ? openWindow(DialogId::build_menu) : leadTo(buys.front());
}

// To where one gets on with it.
void leadOn(const GoalKind& kind) {
    // Closed first, so that whatever opens next isn't opened beneath this window.
    closeWindow(DialogId::goal);
    // A disease goes before the measure. If no room is lacking and no upgrade helps, the measure
    // decides after all.
    if (kind.disease && leadToCure(kind.disease)) return;
    switch (kind.measure) {
        case GoalMeasure::perfect_emergencies:
            return leadToQuest(DailyKind::perfect_emergencies);
        case GoalMeasure::three_star_stages:
        case GoalMeasure::stage_stars:
            return leadToQuest(DailyKind::challenges);
        case GoalMeasure::big_boxes:
            return leadToQuest(DailyKind::tricky);
        case GoalMeasure::union_quests:
        case GoalMeasure::union_points:
            return openWindow(DialogId::unions);
        case GoalMeasure::staff:
            return openWindow(DialogId::recruit);
        case GoalMeasure::cure_rate:
            // Who left uncured, and what would have helped.
            return openWindow(DialogId::patient_log);
        case GoalMeasure::level:
        case GoalMeasure::score:
            return leadToGrowth();
        case GoalMeasure::money:
        case GoalMeasure::money_earned:
        case GoalMeasure::cures:
        case GoalMeasure::cures_ever:
            return leadToQuest(DailyKind::cured);
    }
}

// Makes the row for one part in one of three styles. A null part stands for a goal that is past,
// where everything counts as done.
engine::NodePtr makePart(const GoalRow& goal, std::size_t place, const Goals::Part* part) {
    const bool done = !part || part->done;
    const int level = opensAt(goal, place);
    const bool is_open = level <= HospitalInfo::getInstance().getLevel();
    // Done is asked before the level, so a finished part never looks closed.
    auto row = engine::makeFromLayout(layout, done ? "part_done" : is_open ? "part" : "part_closed");
    widget<Label>(*row, "words").setText(wordsOf(goal, place));
    if (done) return row;
    if (!is_open) {
        widget<Label>(*row, "opens").setText(fillText(opens_at, level));
    } else {
        // The button keeps the pointer to the kind and not the one to the part, which has to last
        // only for this call.
        widget<Button>(*row, "go").onClick([kind = part->kind] { leadOn(*kind); });
    }
    // The part can't be null here: without one the row counted as done and was returned above.
    showProgress(widget<Panel>(*row, "share"), *part);
    return row;
}

void addRewards(Panel& row, const GoalRow& goal) {
    for (std::size_t i = 0; i < goal.reward.size(); ++i) {
        // Rewards and amounts are paired by index, and a pair with a zero on either side is an
        // unused slot.
        if (goal.reward[i] && goal.num[i]) row.adopt(makeGoods(goal.reward[i], goal.num[i]));
    }
}

}  // namespace

// --- One goal

GoalView::GoalView(Panel& window) : window_(window) {
    widget<Button>(window, "back").onClick([] { openWindow(DialogId::goals); });
    widget<Button>(window, "claim").onClick([this] { claim(); });
    // Listens before it asks, so no change that follows the request is missed; show() below fills
    // the window with what is known until then.
    changed_ = goals().changed.listen([this] { show(); });
    goals().askForGoals();
    show();
}

void GoalView::claim() {
    stampClaimed(window_);
    // Disabled at once, so a second tap can't ask for the same reward again. The next show()
    // decides anew whether it can be pressed.
    widget<Button>(window_, "claim").setEnabled(false);
    goals().requestTargetReward();
}

void GoalView::asked(const std::any& goal, const std::any&) {
    const auto* const id = std::any_cast<int>(&goal);
    // Zero means the current goal. That is the result for no id, for something other than an int,
    // and for an id that isn't past, such as the current goal tapped in the list.
    past_goal_ = id && goals().isPast(*id) ? *id : 0;
    show();
}

void GoalView::show() {
    const auto* const goal = past_goal_ ? GoalRow::get(past_goal_) : goals().current();
    widget<Panel>(window_, "goal").setVisible(goal != nullptr);
    // Having no goal isn't enough to say that all are done: the first one must be past too, or
    // else neither text nor goal is shown.
    widget<Label>(window_, "all_done").setVisible(!goal && goals().isPast(1));
    if (!goal) return;
    widget<Label>(window_, "title").setText(fillText(goal_title, numberOf(*goal)));
    auto& parts = widget<Panel>(window_, "parts");
    parts.removeChildren();
    // A past goal has no parts in progress, so its rows come from the table, one for each entry;
    // for the current goal this loop doesn't run at all.
    for (std::size_t i = 0; past_goal_ && i < goal->tp.size(); ++i) parts.adopt(makePart(*goal, i, nullptr));
    if (!past_goal_) {
        for (const auto& part : goals().parts()) parts.adopt(makePart(*goal, part.place, &part));
    }

    auto& rewards = widget<Panel>(window_, "rewards");
    rewards.removeChildren();
    addRewards(rewards, *goal);
    auto& button = widget<Button>(window_, "claim");
    button.setText(getlang(past_goal_ ? claimed : to_claim));
    // A past goal has its reward already, so its button stays off and just says so.
    button.setEnabled(!past_goal_ && goals().isReached());
    // Comes last, since the new rows and rewards change how much room the content needs.
    window_.arrange();
}

// --- All of them

GoalsView::GoalsView(Panel& window) {
    auto& list = widget<engine::List>(window, "goals");
    const engine::Node* present = nullptr;
    for (const GoalRow& goal : GoalRow::all()) {
        // The current goal is recognised by its address, which works as long as current() points
        // into the same table that is walked here.
        const bool past = goals().isPast(goal.id), is_present = &goal == goals().current();
        auto made = engine::makeFromLayout(grid_layout, past ? "past" : is_present ? "present" : "locked");
        // The three styles must each have a button as their outermost node, as the cast doesn't
        // check it.
        auto& button = static_cast<Button&>(*made);
        widget<Label>(button, "number").setText(numberOf(goal));
        auto& words = widget<Panel>(button, "words");
        for (std::size_t part = 0; part < goal.tp.size(); ++part) {
            static_cast<Label&>(words.adopt(engine::makeFromLayout(grid_layout, "words")))
                .setText(wordsOf(goal, part));
        }
        addRewards(widget<Panel>(button, "rewards"), goal);
        // Locked goals can be tapped as well, but answer with a short notice. The id is copied, so
        // the button doesn't depend on the loop's row.
        button.onClick([id = goal.id, open = past || is_present] {
            if (!open) return toast(not_yet);
            openWindow(DialogId::goal, id);
        });
        const engine::Node& added = list.addItem(std::move(made));
        if (is_present) present = &added;
    }
    list.arrange();
    window.arrange();
    // Revealed after both were arranged, because the item has no final place before that. With no
    // current goal the list stays where it is.
    if (present) list.reveal(*present);
    goals().askForGoals();
}
