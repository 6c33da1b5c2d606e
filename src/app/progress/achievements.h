#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/tally.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

enum class AchievementGoal : int;
struct AchievementRow;
struct MedalRow;

// How far the player is with an achievement, as the server counts it.
struct AchievementRecord {
    int id = 0;
    std::int64_t finish_num = 0;
    // The day on which the server gave it, where the player is; empty until then.
    std::string date;
    std::int64_t time = 0;

    Tally tally() const;
};

// Points for what is reached, out of all that there are.
struct AchievementPoints {
    int cur = 0, max = 0;

    int percent() const { return max ? 100 * cur / max : 0; }
};

// The player's achievements, and the head that some of them unlock. The server counts; the game asks here
// what is reached.
class Achievements final : public SessionModule<Achievements> {
 public:
    // Listens, and asks for the head. The achievements come with it, and the loading waits for them.
    void begin();
    bool isLoaded() const { return loaded_; }

    // Null for an achievement that there isn't.
    const AchievementRecord* getData(int id) const;
    // The count is full: that is enough for points and heads.
    bool isReached(int id) const;
    // It is reached, or the game has what it takes: nobody is asked for anything else.
    bool isWithinReach(const AchievementRow& row) const;
    // The server has given it.
    bool getIsComplete(int id) const;
    // Tells the server of something that only the game sees, as long as it counts for anything.
    void report(AchievementGoal goal);

    struct Sum {
        AchievementPoints all;
        std::map<int, AchievementPoints> of_category;
        const MedalRow* medal = nullptr;
    };
    Sum countPoints() const;

    // What the book shows of a category: everything that is reached, the latest first, and the next step of
    // each chain.
    std::vector<AchievementRecord> listOf(int category) const;
    // The book's first page.
    const std::vector<AchievementRecord>& latest() const { return latest_; }

    // Among all players, from 1. Beyond the last one that counts, everybody has the same.
    static constexpr int last_rank = 500;
    int rank() const { return rank_; }

    // The player's face, by its number from 1; and all points so far, which bring the medals.
    int getHead() const { return head_; }
    int points() const { return countPoints().all.cur; }
    // The answer tells which one it is now.
    void chooseHead(int head);
    engine::Signal<> head_changed;

    // The news that the player has just heard: the book opens at its category, once.
    void setNewsInBook(int category) { news_category_ = category; }
    int takeNewsInBook() { return std::exchange(news_category_, 0); }

 private:
    void onAchievement(const Value& answer);
    void onAchievementUpdate(const Value& message);
    void onAchievementFinishList(const Value& answer);
    void onHead(const Value& answer);

    std::map<int, AchievementRecord> records_;
    std::vector<AchievementRecord> latest_;
    int rank_ = last_rank + 1, head_ = 1, news_category_ = 0;
    bool loaded_ = false;
    engine::Registration listening_;
};
