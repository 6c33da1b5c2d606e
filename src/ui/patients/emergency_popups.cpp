/*
 * Accompanies an emergency on the screen, driven by the events of Emergencies. `changed` makes,
 * updates or removes the badge, which also counts down by itself once a second; `ended` leads to
 * the reward card, and `rewarded` shows what was won and closes that card. card_ is drawn when the
 * card is built, and claim() and showPlates() rely on it afterwards. The badge goes once the
 * emergency is over, but the card stays until the reward has come or no emergency is present.
 */
#include "ui/patients/emergency_popups.h"

#include <algorithm>
#include <cstdint>
#include <string>

#include "app/app.h"
#include "app/config/layers.h"
#include "app/contests/emergencies.h"
#include "app/controls/feature_reminder.h"
#include "app/server_link.h"
#include "app/views/attention.h"
#include "app/views/goods.h"
#include "app/views/reward_animate.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "ui/patients/disease_facts.h"
#include "ui/patients/remedies.h"
#include "ui/windows/doing.h"
#include "ui/windows/figures.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int above_windows = 20;
// The badge stands between what patients have left and the counters. On a narrow screen it stands below them,
// beside the boosters.
constexpr float room_beside_counters = 1120, to_the_left = 75, edge = 10;
constexpr float beside_boosters = 130, below_counters = 74;
constexpr int cured_of = 678305, nobody_cured = 601199, all_right = 502602, all_saved = 690612;

// May be null; makeBadge() and showReward() then build nothing.
engine::Node* layer() {
    return UILayers::getInstance().getLayer(window_layer);
}

}  // namespace

EmergencyPopups::EmergencyPopups() {
    auto& emergencies = Emergencies::getInstance();
    listening_.push_back(emergencies.changed.listen([this] { showBadge(); }));
    // tellResult() gets a function that builds the card and returns the node around it, or null
    // where there is no card.
    listening_.push_back(emergencies.ended.listen([this] {
        tellResult([this] {
            showReward();
            return reward_ ? reward_->parent() : nullptr;
        });
    }));
    listening_.push_back(emergencies.rewarded.listen([this](const EmergencyReward& reward) {
        showPlates(reward);
        closeReward();
    }));
}

void EmergencyPopups::showPlates(const EmergencyReward& reward) const {
    auto& plates = RewardAnimate::getInstance();
    plates.showReward(reward.item, reward.amount);
    plates.showReward(experience_item, reward.experience);
    plates.showReward(card_, 1);
}

// --- While it runs

void EmergencyPopups::showBadge() {
    const auto& emergencies = Emergencies::getInstance();
    const auto& present = emergencies.present();
    // With no emergency left there is nothing to claim, so an open card goes too. One that is
    // merely over loses the badge but keeps its card.
    if (!present) closeReward();
    if (!present || emergencies.isOver()) {
        if (badge_) badge_->remove();
        return;
    }
    if (!badge_) makeBadge();
    // Without a layer no badge was made; the next change tries again.
    if (!badge_) return;
    widget<Label>(*badge_, "progress")
        .setText(std::to_string(present->num) + "/" + std::to_string(present->row().num));
}

void EmergencyPopups::makeBadge() {
    if (!layer()) return;
    Panel& badge = loadLayout(*layer(), "ui/ui/emergency_cd.layout", below_windows::signs);
    badge_ = badge;
    ToastTips::getInstance().keepBelow(badge);
    // Keeps the badge's top edge at a fixed distance from the top of the screen. At 1200 x 800, a
    // badge 60 high gets x = 600 - 75 = 525 and y = 800 - 10 - 30 = 760; at 1000 x 800 it gets 370
    // and 696.
    const auto stand = [&badge] {
        const engine::Size screen = engine::stage().size();
        const bool fits = screen.width >= room_beside_counters;
        badge.setPosition({screen.width / 2 - (fits ? to_the_left : beside_boosters),
                           screen.height - (fits ? edge : below_counters) - badge.size().height / 2});
    };
    stand();
    // Handed to the badge, because `stand` holds a reference to it; the same goes for `appear`
    // below.
    badge.own(engine::engine().resized.listen(stand));
    // It is the player's own hospital that it tells of.
    const auto appear = [&badge] { badge.setVisible(app().isMyCity); };
    appear();
    badge.own(app().hospital_changed.listen(appear));
    widget<Sprite>(badge, "icon").run(engine::loop("emergency/emergency", 0.1));

    badge.every(1, [this] { countDown(); });
    // The timer first fires after a second; until then the layout's own text would show.
    countDown();
}

void EmergencyPopups::countDown() {
    const auto& present = Emergencies::getInstance().present();
    if (!present) return;
    // At least 1, so that a time of 0 in the row can't make the percentage divide by zero. 90
    // seconds left of 120 give 75.
    const int left = present->secondsLeft(), total = std::max(1, present->row().time);
    widget<Label>(*badge_, "clock").setText(clockText(left));
    widget<engine::Bar>(*badge_, "left")
        .setPercent(100.f * static_cast<float>(left) / static_cast<float>(total));
}

// --- When it is over

void EmergencyPopups::showReward() {
    const auto& emergencies = Emergencies::getInstance();
    if (!layer() || !emergencies.present() || !emergencies.isOver()) return;
    if (reward_) reward_->parent()->remove();
    const Emergency& ended = *emergencies.present();
    const auto& row = ended.row();
    Panel& card = addPopup(*layer(), "ui/ui/emergency_reward.layout", above_windows);
    reward_ = card;

    // From here on there are three outcomes: nobody cured makes a smaller card without prizes,
    // some cured brings prizes and tells what all would have brought, and a perfect result adds a
    // land card.
    const bool any = ended.num > 0;
    constexpr engine::Size without_prizes{560, 380};
    if (!any) card.setSize(without_prizes);
    // The same whenever the player looks.
    engine::Random luck(static_cast<std::uint64_t>(ended.id));
    // The seed is the emergency's id, so building the card again draws the same prize, and claim()
    // asks for the one that was shown. 0 means that there is none.
    card_ = ended.isPerfect() ? luck.between(blue_card, purple_card) : 0;
    widget<Sprite>(card, "portrait").setImage(portraitOf(ended.d_id, any));
    widget<Label>(card, "message")
        .setText(any ? fillText(row.text2, ended.num) : std::string(getlang(nobody_cured)));
    if (!any) widget<Button>(card, "claim").setText(getlang(all_right));
    card.find("perfect")->setVisible(card_ != 0);
    // Replaces the text set above where some were cured but not all, for example with 7 and 10.
    if (any && !card_) widget<Label>(card, "message").setText(fillText(cured_of, ended.num, row.num));
    auto& all = widget<Label>(card, "all");
    all.setVisible(any && !card_);
    // A copy with everybody cured, so that rewardOf() yields the experience for the full number.
    // `ended` itself must keep the real one for the reward below.
    Emergency perfect = ended;
    perfect.num = row.num;
    all.setText(fillText(all_saved, roughNumber(static_cast<double>(rewardOf(perfect).experience))));
    if (!card_)
        showSetback(widget<Panel>(card, "setback"), emergencies.setbacks().worst(false), [this] { claim(); });
    card.find("card")->setVisible(card_ != 0);
    if (card_) {
        widget<Sprite>(*card.find("card"), "picture")
            .setImage("img/bag_voucher_" + std::to_string(card_) + ".png");
        widget<Label>(*card.find("card"), "amount").setText("+1");
    }
    card.find("item")->setVisible(any);
    card.find("experience")->setVisible(any);
    if (row.item == gem_item) widget<Sprite>(*card.find("item"), "picture").setImage("kit/icon_gem.png");
    const EmergencyReward reward = rewardOf(ended);
    widget<Label>(*card.find("item"), "amount").setText("+" + formatNumber(reward.amount));
    widget<Label>(*card.find("experience"), "amount").setText("+" + shortNumber(reward.experience));
    // Closing the card claims as well, so the prizes aren't left behind.
    for (const char* button : {"claim", "close"}) widget<Button>(card, button).onClick([this] { claim(); });
    card.arrange();
    // Consolation: something that would help the next time.
    if (!any) FeatureReminder::getInstance().show([this] { claim(); });
}

// The card stays until the server has answered; if it refuses, the player can try again.
void EmergencyPopups::claim() {
    auto& emergencies = Emergencies::getInstance();
    if (!emergencies.present()) return;
    // The land card is asked for in a message of its own, apart from emergencies.claim().
    if (card_)
        ServerLink::getInstance().send("inspection_reward",
                                       {{"action_type", "2"}, {"item_id", std::to_string(card_)}});
    emergencies.claim();
}

void EmergencyPopups::closeReward() {
    // Often there is no card: showBadge() calls this at every change without an emergency.
    if (!reward_) return;
    reward_->parent()->remove();
    // showReward() may have brought up the reminder along with the card, so it has to go with it.
    FeatureReminder::getInstance().hide();
}
