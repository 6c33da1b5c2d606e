/*
 * Lets the player pick one of two rewards at each milestone that is open and claim the picks
 * together. The constructor draws what is known already, asks UnionMatch for the rewards, and
 * draws again when rewarded fires. Picks not yet claimed live in chosen_, by tier; a tap changes
 * them through choose, which has showAll rebuild the columns. Tiers count from 1 and choices are 1
 * or 2, so each lookup in a list takes one off.
 */
#include "ui/unions/reward_view.h"

#include <string>
#include <utility>

#include "app/unions/union_match.h"
#include "app/unions/union_mgr.h"
#include "app/views/goods.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int tiers = static_cast<int>(union_milestones.size());

const UnionMatch::Rewards& rewards() {
    return UnionMatch::getInstance().rewards();
}

int waiting() {
    return UnionMgr::getInstance().getUnionInfo().race.rewards_wait;
}

}  // namespace

UnionRewardView::UnionRewardView(Panel& page, Panel&) : page_(page), waiting_(waiting()) {
    widget<Button>(page, "take").onClick([this] { UnionMatch::getInstance().claim(chosen_); });
    rewarded_ = UnionMatch::getInstance().rewarded.listen([this] {
        // Drops the picks that no longer stand, because the tier isn't offered any more or has
        // been taken. After a claim this clears what was paid out, and showAll then disables the
        // button if nothing is left.
        std::erase_if(chosen_, [](const auto& choice) {
            return !rewards().offered.contains(choice.first) || rewards().taken.contains(choice.first);
        });
        showAll();
    });
    // The union passes the next one while the player looks.
    changed_ = UnionMgr::getInstance().changed.listen([this] {
        // The exchange stores the new count and hands back the old one. Going from 2 to 3 asks for
        // the rewards again; going from 3 to 2 is just remembered.
        if (std::exchange(waiting_, waiting()) < waiting()) UnionMatch::getInstance().askForRewards();
    });
    showAll();
    UnionMatch::getInstance().askForRewards();
}

void UnionRewardView::showAll() {
    constexpr int choose_one = 609386, finish_a_quest = 699900;
    const bool has_share = UnionMgr::getInstance().getUnionInfo().race.points > 0;
    widget<Label>(page_, "about").setText(getlang(has_share ? choose_one : finish_a_quest));
    auto& columns = widget<Panel>(page_, "tiers");
    columns.removeChildren();
    for (int tier = 1; tier <= tiers; ++tier) {
        // An offer decides which template the column comes from, so showChoices may look for its
        // buttons in a reached column, while the parcel exists for the others.
        const bool is_reached = rewards().offered.contains(tier);
        engine::Node& column = columns.adopt(
            engine::makeFromLayout("ui/ui/union_rewards.layout", is_reached ? "reached" : "to_come"));
        widget<Label>(column, "milestone")
            .setText(formatNumber(union_milestones.at(static_cast<std::size_t>(tier) - 1)));
        if (is_reached) {
            showChoices(column, tier);
        } else {
            widget<engine::Sprite>(column, "parcel").setImage("task/parcel_" + std::to_string(tier) + ".png");
        }
    }
    // Shows how many are picked out of those that wait, such as "1/3", and nothing when none
    // waits.
    const auto waiting = rewards().waiting();
    widget<Label>(page_, "chosen")
        .setText(waiting ? std::to_string(chosen_.size()) + "/" + std::to_string(waiting) : "");
    widget<Button>(page_, "take").setEnabled(!chosen_.empty());
    page_.arrange();
}

void UnionRewardView::showChoices(engine::Node& column, int tier) {
    // The tier has to be among the offers, or at() throws; showAll checks that before it calls.
    const auto& offered = rewards().offered.at(tier);
    const auto taken = rewards().taken.find(tier);
    const bool is_taken = taken != rewards().taken.end();
    for (int choice = 1; choice <= 2; ++choice) {
        auto& button = widget<Button>(column, "choice" + std::to_string(choice));
        const auto& row = *RacePrizeRow::get(offered.at(static_cast<std::size_t>(choice) - 1));
        widget<Panel>(button, "goods").adopt(makeGoods(row.reward, row.num));
        const auto chosen = chosen_.find(tier);
        const bool is_chosen = chosen != chosen_.end() && chosen->second == choice;
        const bool was_chosen = is_taken && taken->second == choice;
        // The order of the tests matters. In a taken tier the thing received is green and the
        // other one grey, whatever chosen_ says; a pick turns blue just where nothing has been
        // taken.
        button.setImage(was_chosen  ? "kit/card_green.png"
                        : is_taken  ? "kit/card_grey.png"
                        : is_chosen ? "kit/card_blue.png"
                                    : "kit/card.png");
        button.find("mark")->setVisible(is_chosen || was_chosen);
        // A taken tier gets no handler, so taps can't bring it back into chosen_.
        if (!is_taken) button.onClick([this, tier, choice] { choose(tier, choice); });
    }
}

// A second tap takes the choice back.
void UnionRewardView::choose(int tier, int choice) {
    const auto chosen = chosen_.find(tier);
    if (chosen != chosen_.end() && chosen->second == choice) {
        chosen_.erase(chosen);
    } else {
        // One entry for each tier, so the other choice replaces the first: with 1 picked, a tap on
        // 2 stores 2, and another tap on 2 erases the entry.
        chosen_[tier] = choice;
    }
    showAll();
}
