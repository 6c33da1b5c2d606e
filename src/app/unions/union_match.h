#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "data/unions.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// The race of the week: who runs against the player's union, how all unions stand, and what there is to win.
// Each part is asked for when a window wants to show it, and its signal says when it is there.
class UnionMatch : public SessionModule<UnionMatch> {
 public:
    UnionMatch();

    struct Runner {
        std::string union_id, name;
        UnionBadge badge;
        std::int64_t medals = 0;
        int place = 0;              // from 1
        std::optional<int> before;  // in the last race
        std::array<int, 3> cups{};  // first, second and third places

        bool isOwn() const;
    };

    // --- The five who run together, the first in front.
    void askForRace();
    // Others get on meanwhile: whoever watches needn't wait.
    void refreshRace();
    const std::vector<Runner>& runners() const { return runners_; }
    engine::Signal<> raced;

    // --- All unions
    void askForRanking();
    // Others get on meanwhile: whoever reads it needn't wait.
    void refreshRanking();
    const std::vector<Runner>& ranking() const { return ranking_; }
    engine::Signal<> ranked;

    // How the own union stands there, and the player's share of what its place wins.
    struct OwnPlace {
        std::optional<int> place;  // from 1
        int gems = 0;
        bool is_claimed = false;
    };
    const OwnPlace& ownPlace() const { return own_place_; }
    void claimPlace();

    // --- What waits at the milestones
    struct Rewards {
        // By the milestone, from 1: two of RacePrizeRow, of which each member takes one.
        std::map<int, std::array<int, 2>> offered;
        std::map<int, int> taken;  // 1 or 2

        int waiting() const;
    };
    void askForRewards();
    const Rewards& rewards() const { return rewards_; }
    engine::Signal<> rewarded;
    // By the milestone, which of the two.
    void claim(const std::map<int, int>& chosen);

    // --- What the members have done for it
    struct MemberLine {
        std::string name;
        int level = 0;
        int quests = 0, most_quests = 0;
        int points = 0;
    };
    void askForMembers();
    // The best first.
    const std::vector<MemberLine>& members() const { return members_; }
    engine::Signal<> counted;

 private:
    void onUnionMatch(const Value& answer);
    void onUnionRank(const Value& answer);
    void onUnionRankReward(const Value& answer);
    void onUnionRewardList(const Value& answer);
    void onUnionReward(const Value& answer);
    void onUnionMemberLog(const Value& answer);

    std::vector<Runner> runners_, ranking_;
    OwnPlace own_place_;
    Rewards rewards_;
    std::vector<MemberLine> members_;
    engine::Registration listening_;
};
