#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "app/contests/brings_patients.h"
#include "app/contests/stage_quake.h"
#include "app/records/running_stage.h"
#include "data/stages.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// The challenges: how far the player is, and the stage that is being played in the hospital, from its first
// patient to the server's answer. It has a clock and two goals; the server judges by what was reported.
class StageMgr : public SessionModule<StageMgr>, BringsPatients {
 public:
    StageMgr();
    // Asks how far the player is, and goes on with a stage that a reload has interrupted.
    void begin();
    using BringsPatients::setbacks;

    // --- How far the player is

    int triesLeft() const { return tries_; }
    engine::Signal<> tries_changed;
    // The highest stage that is won.
    int highest() const { return highest_; }
    // In seconds; 0 for none.
    int bestTime(int step) const;
    // Once won, they stay: the times for them may change.
    int starsOf(int step) const;

    // Who was fastest in a stage, and the player's own place, or -1. `ranked` says when they are there.
    struct Ranks {
        int step = 0, own = -1;
        struct Place {
            std::string name;
            int seconds;
        };
        std::vector<Place> first;
    };
    void askForRanks(int step) const;
    engine::Signal<const Ranks&> ranked;

    // --- A stage is played

    // Whoever has no free try left pays with gems, or with a ticket.
    void startStage(int step, bool with_ticket = false);
    // What follows of the player's own wish: the same one from its beginning, or none.
    void restart(bool with_ticket = false);
    void quit();

    bool isPlay() const { return present().isOn(); }
    const RunningStage& present() const;
    const StageRow& row() const { return *StageRow::get(present().cur_step); }

    // One has begun, or goes on after a reload.
    engine::Signal<> began;
    // A second has passed, or a patient has gone.
    engine::Signal<> moved;
    // It is no more. What came of it follows when the server has answered.
    engine::Signal<> over;
    struct Result {
        StageEnds::How how;
        RunningStage stage;
        int rank;  // the place among all who have won it, or -1
        StageRow::Prize prize;
    };
    engine::Signal<const Result&> ended;

 private:
    void onStageInfo(const Value& message);
    void onStageRank(const Value& message);
    void onBeginStageMatch(const Value& message);
    void onFinishStage(const Value& message);

    void setTries(int left);
    RunningStage payFor(int step, bool with_ticket);
    // Where another device has left it, those who have come meanwhile are there at once.
    void bring(int seconds_elsewhere);
    void open(int seconds_elsewhere = 0);
    void close();
    void end(StageEnds::How how);
    void takeUp(const Value& stage);

    void came(const hospital::Arrived& patient) override;
    void treated(const hospital::StepDone& step) override;
    void left(const Visit& visit) override;
    void second() override;

    StageQuake quake_;
    // The server has said how things stand since the game connected.
    bool is_known_ = false;
    int tries_ = free_stage_tries, highest_ = 0;
    // Attempts of which the server has yet to say whether they may begin.
    std::deque<int> unanswered_;
    std::map<int, int> best_, stars_;  // by the stage
    std::vector<engine::Registration> listening_;
};
