#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/tally.h"
#include "data/season_pass.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

struct PassQuest {
    const PassQuestRow* kind = nullptr;
    Tally tally;
    bool is_finished = false;  // and waits to be collected
    bool is_hidden = false;    // until the next week begins

    // "Cure 40 patients".
    std::string words() const;
};

struct PassGain {
    int kind, item, number;
};

// The season pass: eight weeks of quests, a reward on each of forty levels, and a second one for who has the
// premium pass. The server counts, deals and pays.
class SeasonPass : public SessionModule<SeasonPass> {
 public:
    void begin();
    // Quests are counted before, too.
    static bool isOpen();
    // The player comes to look: the answer opens the window.
    void visit();

    // Until the season ends, and until new quests come; 0 before the server has told.
    std::int64_t getTimeLeft() const;
    std::int64_t timeToNewQuests() const;

    int level() const { return level_; }
    // On the way to the next level.
    Tally points() const;
    bool isPremium() const { return is_premium_; }
    bool isClaimed(season_pass::Track track, int level) const;
    bool isClaimable(season_pass::Track track, int level) const;
    // How many rewards wait.
    int claimable() const;
    const std::vector<PassQuest>& quests() const { return quests_; }
    // Who can be chosen on the last level.
    const std::vector<int>& staff() const { return staff_; }
    // What has last been claimed all at once.
    const std::vector<PassGain>& gains() const { return gains_; }

    // A finished quest, by its place in the list.
    void collect(std::size_t place);
    void claim(season_pass::Track track, int level);
    void claimStaff(int kind);
    // Where the last level is among them, with this member of staff.
    void claimAll(int staff);
    void buyPremium();
    void buyLevel();

    // What is new, and that a quest counts on.
    engine::Signal<> changed, counted;
    // The last one is over: what was asked about it isn't so any more.
    engine::Signal<> season_changed;

 private:
    void onPassMatch(const Value& answer);
    void onUpdatePassQuest(const Value& message);
    void onFinishPassQuest(const Value& answer);
    void onPassReward(const Value& answer);
    void onBuyPass(const Value& answer);
    void onUpgradePassLevel(const Value& answer);
    void onClearPassReward(const Value& answer);
    void ask(std::string_view request, Value fields = Value::table());
    void readQuests(const Value& list);
    void readClaims(const Value& record);

    // By the time at which it began; 0 between two.
    std::int64_t season_ = 0, ends_ = 0;
    int level_ = 0, points_ = 0;
    bool is_premium_ = false;
    std::set<int> claimed_[2];
    std::vector<PassQuest> quests_;
    std::vector<int> staff_;
    std::vector<PassGain> gains_;
    engine::Registration listening_, new_day_;
};
