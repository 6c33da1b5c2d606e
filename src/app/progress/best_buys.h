// The one ranking of all that the coins could be spent on. Whoever names a purchase asks here, so that no two
// windows ever disagree: the advisor, the build menu, the recruiting and the windows of upgrades. Two are
// best, each at something else: what teaches most for its price, and what is earned back first. Which of them
// it is to be, the player decides.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/progress/better_rooms.h"
#include "data/map/tile.h"

struct BestBuy {
    enum class What { upgrade, hire, room, research, land } what = What::upgrade;
    int subject = 0;     // the type of the room, or a doctor (1) or a nurse (2)
    long long cost = 0;  // with the research without which a new room treats nobody
    LearnedMore more;
    double coins = 0;          // that patients pay more in an hour
    std::string room_id = {};  // that would be upgraded
    int level = 0;             // and to which level
    int applicant = 0;
    Land land = Land::none;                                   // that has to be opened for the room
    bool is_within_reach = false;                             // the purse has enough, and a builder has time
    bool teaches_most = false, is_earned_back_first = false;  // one of them
};

// First what teaches most for its price; then, of what else there is, what is earned back first; and the best
// of each other kind. Of what can be had now, first what brings clearly more, however cheap the rest is; but
// before it what teaches clearly more for each coin, if the next hour's patients pay for it.
std::vector<BestBuy> bestBuys();
// The two of them.
std::vector<BestBuy> namedBuys();
// What teaches most.
std::optional<BestBuy> bestBuy();
// Nobody has ordered it since, or spent the coins for it.
bool isStillOffered(const BestBuy& buy);
// It has to be saved for. What isn't within reach may only wait for a builder.
bool isTooDear(const BestBuy& buy);

// "Upgrade: Ward", "Hire: Florence"
std::string nameOf(const BestBuy& buy);
// What it brings in an hour, and for how much.
std::string reasonFor(const BestBuy& buy);

// What such a room costs, with the research without which it treats nobody.
long long costWithResearch(int room_type);
// Looking for a place takes a moment: what is found counts for all rooms of that size, until something is
// built, moved or taken away.
bool isPlaceLeftFor(int room_type);
