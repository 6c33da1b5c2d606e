// What the game knows of unions.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "data/unions.h"

// Of any union.
struct UnionSummary {
    std::string union_id, name;
    UnionRules rules;
    UnionBadge badge;
    int level = 1;
    int num = 0;  // members
    // First, second and third places in races.
    std::array<int, 3> rank_history{};
    // The player waits for its answer. Only known of one that was looked at.
    bool has_applied = false;
};

struct UnionMember {
    std::string pid, name;
    int lv = 0;  // of the hospital
    UnionTitle title = UnionTitle::member;
    int score = 0, add_score = 0;  // in all, and this week
    int q_num = 0;                 // union quests taken
    std::int64_t unspent_contribution = 0;
    bool online = false;
    bool of_town = false;   // a neighbour, who stays in no union without players
    std::int64_t seen = 0;  // by the server's clock, for who is offline
    bool operator==(const UnionMember&) const = default;
};

// How the union and the player stand in the race of this week, or in the last one.
struct UnionRace {
    bool runs = false;
    bool takes_part = false;  // the union
    std::int64_t ends = 0;    // by the server's clock
    std::int64_t next = 0;    // when another one begins; 0 when nobody knows
    int medals = 0;           // of the union
    // The player's: quests taken, how many there may be, one more that was bought, and how often one was
    // taken back.
    int taken = 0, most = 0, bought = 0, resets = 0;
    int points = 0;
    int super_quests = 0;  // of the union
    // What the player has won and not taken: gems for the place, and rewards of the milestones.
    bool place_waits = false;
    int rewards_wait = 0;

    int questsLeft() const { return most + bought - taken; }
};

// The player's own union. Without a union_id there is none.
struct UnionRecord : UnionSummary {
    bool exists() const { return !union_id.empty(); }

    UnionTitle title = UnionTitle::member;
    bool mayLead() const { return exists() && title < UnionTitle::member; }
    // By their ids: the members, and the names of those who would like to become one.
    std::map<std::string, UnionMember> member_list;
    std::map<std::string, std::string> apply_info;
    // What stands on top of its chat, as it travels.
    std::string notice;
    // Towards the next level.
    std::int64_t cur_exp = 0, cur_gold = 0;
    UnionRace race;
};
