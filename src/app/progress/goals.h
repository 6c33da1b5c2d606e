#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/tally.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

struct GoalKind;
enum class GoalMeasure;
struct GoalRow;

// The goals of the hospital: one after the other, each with three parts. The server says what is reached and
// pays. Meanwhile the count goes on here, and when it gets there, the server looks again.
class Goals final : public SessionModule<Goals> {
 public:
    void begin();
    void requestCurrentTargetInfo();

    struct Part : Tally {
        // Among the three of its goal.
        std::size_t place = 0;
        const GoalKind* kind = nullptr;
        bool done = false;
        // What the server says of a cure rate: it forgets a bad night.
        std::int64_t told = 0;
    };
    // Null until the server has told, and after the last one.
    const GoalRow* current() const;
    // Those that the player is asked for.
    const std::vector<Part>& parts() const { return parts_; }
    int partsDone() const;
    bool isReached() const { return !parts_.empty() && partsDone() == static_cast<int>(parts_.size()); }
    // A goal of the past; all of them after the last one.
    bool isPast(int goal) const { return goal_ && goal < goal_; }

    void requestTargetReward();
    void askForGoals();

    // --- What the player achieves

    void hospitalStaffChanged() { measure(); }
    void hospitalScoreChanged() { measure(); }
    void unionGetScore(int gain);

    // Something was counted, or the server has answered.
    engine::Signal<> changed;
    // One more part of the goal is done.
    engine::Signal<> part_done;

 private:
    void onTargetRate(const Value& answer);
    void onRefreshTargetList(const Value& answer);
    void onTargetReward(const Value& answer);
    void take(int goal, const Value& slots);
    void hospitalCashChanged(std::int64_t money, int reason);
    void hospitalPatientChanged(int disease, int patients, bool cured);
    void acquireBox(int box_level);
    void count(GoalMeasure measure, std::int64_t number, int disease = 0);
    void measure();
    void look();
    void lookFor(std::initializer_list<GoalMeasure> measures);

    int goal_ = 0;
    std::vector<Part> parts_;
    std::optional<std::int64_t> money_;
    // Who was cured since the server was asked, by disease: its answer doesn't know of them.
    std::optional<std::map<int, int>> cured_since_;
    // Those that the count has completed, a bit for each. The server has been asked to look, and is not asked
    // again before this time, unless there is another.
    int complete_ = 0;
    std::int64_t next_look_ = 0;
    std::vector<engine::Registration> listening_;
};

// What a part asks for, in words.
std::string wordsOf(const GoalRow& goal, std::size_t part);
// The level of the hospital from which on it can be done at all; 0 for any.
int opensAt(const GoalRow& goal, std::size_t part);
// Before this one, nobody comes with the disease.
int firstLevelWith(int disease);
