#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// Shows what the player has just received, one plate after the other at the lower edge of the screen:
//
//     RewardAnimate::getInstance().showReward(60005, 1500);
//
// It only shows: the stock itself changes with the server's records.
class RewardAnimate : public SessionModule<RewardAnimate> {
 public:
    // From now on the server's own rewards are shown too.
    void begin();

    // An amount of 0 shows nothing, nor does an item without a picture. `name` tells what it is for, where
    // several things pay at once.
    void showReward(int item, long long amount, std::string_view name = {});
    // The same for what a window has just named, and all at once: it only flies.
    void takeNamed(const std::vector<std::pair<int, long long>>& rewards);
    // What the week has brought waits until the player sees the hospital.
    void catchUp() { playAndPop(); }
    // So much of this item comes from that point of the screen, where the player has tapped for it, and goes
    // to the others.
    engine::Signal<int, long long, engine::Point> put_away;
    // Where the player has tapped for what comes now, if they have.
    engine::Point origin() const;
    // It comes from there instead.
    void comesFrom(engine::Point place);

 private:
    struct ItemReward {
        int item;
        long long amount;
        std::string name;
        // Whence it flies, once one sees it.
        std::optional<engine::Point> from;
        // Tells the server that it was.
        std::function<void()> seen = {};
    };
    void receive(const Value& message);
    void playAndPop();
    void putAway();

    std::deque<ItemReward> queue_;
    engine::Handle<> plate_;
    engine::Point tapped_;
    double tapped_at_ = -60;
    engine::Registration rewarded_, touches_;
};
