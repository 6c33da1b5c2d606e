#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/contests/brings_patients.h"
#include "data/tournament.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// What goes on behind a door: a hundred patients, and so much time.
struct TournamentQuestInfo {
    int door = 0;  // from 1
    std::int64_t end_time = 0;
    int accept = 0, cure = 0;  // gone, and gone cured
    int score = 0;

    int secondsLeft() const;
};

// How one ended.
struct TournamentQuestRecord {
    int door = 0;
    int score = 0, best_score = 0;
    int seconds = 0;
    int accept = 0, cure = 0;
};

struct TournamentReward {
    int item = 0, num = 0;
};

// How the player stands in the match.
struct TournamentInfo {
    // Of each door the best try counts.
    struct Door {
        int played = 0, score = 0;
        bool paid = false;  // for another try
    };

    int score = 0;
    int next_door = 0;  // which nobody has opened yet
    std::array<Door, tournament::doors.size()> doors;
    // Tiers go from 1 to 5.
    int tier = 1, last_tier = 1;
    // Who has won points gets the reward of the tier in which the match ends.
    bool has_fought = false;
    std::array<std::vector<TournamentReward>, tournament::tiers> rewards;

    bool opens(int door) const;
};

struct TournamentRankEntry {
    int rank = 0;
    std::string pid, name;
    int head = 0, level = 0, score = 0;

    bool isOwn() const;
};

// What a match has brought: by its points, and by the tier that was reached.
struct TournamentRankReward {
    int score = 0;
    std::vector<TournamentReward> reward;
};
struct TournamentTitleReward {
    bool has_risen = false;
    int title = 0;
    std::vector<TournamentReward> reward;
};

// The weekend's tournament. The server keeps it; here the patients of a door come and are counted.
class TournamentMgr : public SessionModule<TournamentMgr>, BringsPatients {
 public:
    TournamentMgr();
    void begin();

    // Whether a match is on, and whether there is a tournament at all. The first is still to come otherwise.
    bool getIsMatchBegin() const { return match_ && match_->runs; }
    bool getIsTournamentOpen() const { return match_.has_value(); }
    int getMatchOverTime() const;
    int getMatchBeginTime() const;

    // The door behind which the player is, if any; how the player stands, and the group.
    const std::optional<TournamentQuestInfo>& getQuestInfo() const { return quest_; }
    const TournamentInfo& getTournamentInfo() const { return info_; }
    const std::vector<TournamentRankEntry>& getRankInfo() const { return ranks_; }
    using BringsPatients::setbacks;
    // The server has told something new.
    engine::Signal<> changed;
    // The others fight, too; and a match that is over may have been settled meanwhile.
    void askForNews();

    // --- What the player does.

    void accept(int door);
    void retry(int door);
    void giveUp();

    // --- What is told once.

    engine::Signal<const TournamentQuestRecord&> quest_ended;
    // Either may be missing.
    engine::Signal<const std::optional<TournamentRankReward>&, const std::optional<TournamentTitleReward>&>
        rewarded;
    // Until then they are told again after each start.
    void wasRead(const TournamentRankReward& won);
    void wasRead(const TournamentTitleReward& won);

 private:
    struct Match {
        bool runs;
        std::int64_t end_time, next;
    };

    void onTournamentInfo(const Value& message);
    void onFinishTournamentQuest(const Value& message);
    void onCancelTournamentQuest(const Value& message);
    void onTournamentAcceptQuest(const Value& message);
    void onTournamentRetry(const Value& message);
    void onUpdateTournamentMatch(const Value& message);
    void onUpdateTournamentRank(const Value& message);
    void onTournamentReward(const Value& message);
    void tellOfRewards(const Value& message);

    void readMatch(const Value& match);
    void startQuest(const Value& quest);

    bool isOn() const override { return quest_.has_value(); }
    void second() override;
    void tells(hospital::Conditions& now) override;

    std::optional<Match> match_;
    std::optional<std::string> quest_id_;  // empty when there is none; nothing before the server has told
    std::optional<TournamentQuestInfo> quest_;
    std::int64_t asked_for_end_ = 0;
    TournamentInfo info_;
    std::vector<TournamentRankEntry> ranks_;
    engine::Registration listening_;
};
