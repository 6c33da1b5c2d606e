/*
 * Listens to TournamentMgr and puts its results on cards above the other windows. A finished round
 * goes through tellResult, which is given a function that builds the card, along with the advice
 * worked out when the round ended. Rewards go to Greetings instead, one entry for the score and
 * one for the tier, and are reported as read when their turn comes. All the cards are popups whose
 * buttons remove the card's parent, and the card with it.
 */
#include "ui/contests/arena_news.h"

#include <optional>
#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/contests/tournament_mgr.h"
#include "app/views/attention.h"
#include "app/views/goods.h"
#include "app/views/greetings.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "net/server_messages.h"
#include "ui/contests/arena_facts.h"
#include "ui/patients/remedies.h"
#include "ui/windows/doing.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Node;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int above_windows = 20;

void closeWith(Panel& card, const char* button) {
    widget<Button>(card, button).onClick([&card] { card.parent()->remove(); });
}

// Called after the card is filled and arranged; it swells from a tenth of its size to the whole in
// 0.3 seconds.
void growIn(Panel& card) {
    constexpr double seconds = 0.3;
    card.setScale(0.1f);
    card.run(engine::scaleTo(seconds, 1));
}

// Returns the popup's outer node, the one its buttons remove, so that the caller can hold on to
// the whole of it.
Node* showRecord(Node& layer, const TournamentQuestRecord& record,
                 const std::optional<Setbacks::Worst>& worst) {
    constexpr int result_of = 630075, best = 630080;
    Panel& card = addPopup(layer, "ui/ui/jjc_settlement_ui.layout", above_windows);
    widget<Label>(card, "title").setText(fillText(result_of, record.door));
    widget<Sprite>(card, "picture").setImage("jjc/door_" + std::to_string(record.door) + ".png");
    widget<Label>(card, "score").setText(formatNumber(record.score));
    widget<Label>(card, "best").setText(fillText(best, record.best_score));
    widget<Label>(card, "time").setText(formatTime(record.seconds, true));
    widget<Label>(card, "gone").setText(std::to_string(record.accept));
    widget<Label>(card, "cured").setText(std::to_string(record.cure));
    widget<Label>(card, "rate").setText(cureRate(record.cure, record.accept));
    // What would help the next time.
    if (record.cure < tournament::patients_behind && worst) {
        constexpr engine::Size with_advice{540, 524};
        card.setSize(with_advice);
        showSetback(widget<Panel>(card, "setback"), worst, [&card] { card.parent()->remove(); });
    }
    widget<Button>(card, "back").onClick([&card] {
        openWindow(DialogId::tournament);
        card.parent()->remove();
    });
    card.arrange();
    return card.parent();
}

// The server has given them: here they are only seen.
void showRewards(Panel& card, const std::vector<TournamentReward>& rewards) {
    for (const TournamentReward& reward : rewards) {
        widget<Panel>(card, "rewards").adopt(makeGoods(reward.item, reward.num));
        // Each reward is shown twice, as goods on the card and through the animation; neither adds
        // anything to what the player owns.
        RewardAnimate::getInstance().showReward(reward.item, reward.num);
    }
    card.arrange();
}

void showByScore(Node& layer, const TournamentRankReward& won) {
    Panel& card = addPopup(layer, "ui/ui/jjc_rankreward_ui.layout", above_windows);
    widget<Sprite>(card, "box").setImage(boxFor(won.score));
    widget<Label>(card, "score").setText(formatNumber(won.score));
    closeWith(card, "claim");
    showRewards(card, won.reward);
    growIn(card);
}

void showByTier(Node& layer, const TournamentTitleReward& won) {
    constexpr int risen = 630049, over = 630050, next_time = 630051, received = 630053;
    Panel& card = addPopup(layer, "ui/ui/jjc_danreward_ui.layout", above_windows);
    widget<Label>(card, "title").setText(getlang(won.has_risen ? risen : over));
    widget<Sprite>(card, "shield").setImage(shieldOf(won.title, true));
    widget<Label>(card, "tier").setText(getlang(nameOfTier(won.title)));
    // The lowest tier, 1, has its own words; those from 2 upwards share the other text.
    widget<Label>(card, "words").setText(getlang(won.title == 1 ? next_time : received));
    closeWith(card, "claim");
    showRewards(card, won.reward);
    growIn(card);
}

}  // namespace

ArenaNews::ArenaNews() {
    auto& arena = TournamentMgr::getInstance();
    listening_.push_back(arena.quest_ended.listen([](const TournamentQuestRecord& record) {
        const auto& match = TournamentMgr::getInstance();
        // Of a round that is told again after a lost connection nobody knows.
        const bool was_cut_short = match.getIsTournamentOpen() && !match.getMatchOverTime() &&
                                   record.seconds < tournament::behind(record.door).seconds;
        // The record and the worst setback are copied now, because the card may be built later,
        // when the manager's setbacks could already belong to another round. The layer is looked
        // up only when the card is made.
        const auto show = [record, worst = match.setbacks().worst(false, was_cut_short)] {
            return showRecord(*UILayers::getInstance().getLayer(window_layer), record, worst);
        };
        tellResult(show, ServerMessages::getInstance().whenSeen());
    }));
    listening_.push_back(arena.rewarded.listen([](const auto& rank, const auto& title) {
        // Serves both kinds of reward: show is the function that fits the type of won. Both are
        // copied into the greeting, which may run long after this event is over.
        const auto greet = [](auto show, auto won) {
            Greetings::getInstance().add(Greeting::tournament, [show, won] {
                // Reported before the layer is looked up, so the reward counts as read even if
                // there is no layer to show it on.
                TournamentMgr::getInstance().wasRead(won);
                if (Node* const layer = UILayers::getInstance().getLayer(window_layer)) show(*layer, won);
            });
        };
        // Either may be absent. When both are there, the score's greeting is added before the
        // tier's.
        if (rank) greet(showByScore, *rank);
        if (title) greet(showByTier, *title);
    }));
}
