#pragma once

#include <functional>
#include <string>
#include <vector>

// One thing that the coins could be spent on now, and what it is best at.
struct Choice {
    std::string sign, badge, name;  // the badge: the next level of a room, or something new
    std::string best_at;            // in a few words, or nothing
    std::string unit, gain;         // the picture and the number of what it brings, if the words don't say it
    long long cost = 0;
    std::string room_id = {};             // for an upgrade
    std::function<void()> leads_to = {};  // for all else: where it is to be had
};

// First the books that nobody has read; then what teaches most for its price: a room, somebody new or a
// research; the upgrade that is earned back soonest; and what else is worth it. Four in all at most.
std::vector<Choice> choices();
