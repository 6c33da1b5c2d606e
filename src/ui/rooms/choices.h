#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/progress/best_buys.h"
#include "engine/widgets/panel.h"

// One thing that the coins could be spent on now, and what it brings. It looks the same in all windows.
struct Choice {
    std::string sign, badge, name;  // the badge: the next level of a room, or something new
    bool teaches_most = false, is_earned_back_first = false;
    std::string learned;       // in an hour; or nothing
    double hours = 0;          // until it is earned back, where that counts
    long long cost = 0;        // nothing for what is free
    std::string room_id = {};  // for an upgrade
    std::function<void()> leads_to = {};
};

// First the books that nobody has read; then what the coins are best spent on (`bestBuys`). Four in all at
// most.
std::vector<Choice> choices();
// At first, one question is enough: the quest names what comes next.
bool mayCompare();
// Fills a `purchase` of the kit.
void showChoice(engine::Panel& card, const Choice& choice);
// What one is best at, in words: for whoever looks at nothing else.
std::string wordsAboutBest(const Choice& choice);

// Fills the `best_buys` of a window (kit.layout): what teaches most for its price, and what is earned back
// first, each with a tap the way there. So every window that sells something names the same.
std::vector<BestBuy> showBestBuys(engine::Node& window);
// The medal for each of them; `medals` of the kit.
void showMedals(engine::Node& card, bool teaches_most, bool is_earned_back_first);
// To where it can be had.
void leadTo(const BestBuy& buy);
