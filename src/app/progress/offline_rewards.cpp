/*
 * Holds what was earned during an absence, lets the player double it for gems and hands it over.
 * The server's message fills the fields and raises arrived(); doubling and taking are requests
 * whose effects wait for the answers. The earnings themselves stay undoubled, and gains() applies
 * the factor when it is asked.
 */
#include "app/progress/offline_rewards.h"

#include <string>

#include "app/prices/paying.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

// As use_gem counts what gems are for.
constexpr int doubling = 6;

}  // namespace

void OfflineRewards::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"offline_resp", &OfflineRewards::onOffline},
                {"offline_reward_resp", &OfflineRewards::onOfflineReward},
                {"offline_mode_resp", &OfflineRewards::onOfflineMode}});
    ServerLink::getInstance().send("offline");
    ServerLink::getInstance().send("offline_mode");
}

void OfflineRewards::goOn(bool wanted) {
    // goes_on_ isn't touched here: it follows the answer, so a request that fails leaves the old
    // mode standing.
    sendOnce("offline_mode", {{"mode", wanted ? "1" : "0"}});
}

void OfflineRewards::onOfflineMode(const Value& answer) {
    // An answer without a mode changes nothing and isn't announced.
    if (!answer["mode"].exists()) return;
    goes_on_ = answer["mode"].whole() != 0;
    mode_changed();
}

void OfflineRewards::onOffline(const Value& message) {
    seconds_ = message["time"].integer();
    level_ = message["level"].whole();
    earnings_ = Earnings::of(unserialize(message["rt"]));
    // Doubling paid for earlier comes back with the message, so it isn't offered as new.
    doubled_ = message["gem"].boolean();
    arrived();
}

void OfflineRewards::makeDouble() {
    // Others pay in the same way, and hear the same answer. The last request may still wait for its own.
    paying_.end();
    paying_ = ServerMessages::getInstance().listen(*this, {{"use_gem_resp", &OfflineRewards::onUseGem}});
    sendOnce("use_gem", {{"tp", doubling}, {"num", std::to_string(doublingPrice())}});
}

void OfflineRewards::onUseGem(const Value& answer) {
    // An answer to somebody else's payment is passed over, and the listener stays for its own.
    if (answer["tp"].whole() != doubling) return;
    paying_.end();
    // The price is checked again only to choose the message: with too few gems the box has already
    // spoken, otherwise a toast tells of the failure.
    if (!isDone(answer["rs"])) {
        // The gems may have gone elsewhere meanwhile: a box says how many are missing.
        if (hasGems(doublingPrice())) toast(did_not_work);
        return;
    }
    doubled_ = true;
    doubled();
}

// Experience and money come first, then gear and things. With no experience, 500 money and 2 of
// one gear, a doubled list holds 1000 money and 4 of the gear.
std::vector<std::pair<int, long long>> OfflineRewards::gains() const {
    std::vector<std::pair<int, long long>> all{{experience_item, earnings_.experience},
                                               {money_item, earnings_.money}};
    all.insert(all.end(), earnings_.gear.begin(), earnings_.gear.end());
    all.insert(all.end(), earnings_.things.begin(), earnings_.things.end());
    std::erase_if(all, [](const auto& gain) { return gain.second == 0; });
    for (auto& gain : all) gain.second *= doubled_ ? 2 : 1;
    return all;
}

void OfflineRewards::take() {
    sendOnce("offline_reward");
}

void OfflineRewards::onOfflineReward(const Value& answer) {
    // On refusal nothing is animated, and listeners learn through refused() that the waiting is
    // over.
    if (!doneOrTold(answer["ret"])) return refused();
    RewardAnimate::getInstance().takeNamed(gains());
    taken();
}
