#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "app/records.h"
#include "data/stages.h"

// The challenge stage that is being played; it goes on after a full reload.
struct RunningStage {
    static constexpr Reset reset = Reset::game;

    // Which one, or 0 for none.
    int cur_step = 0;
    bool isOn() const { return cur_step != 0; }
    // Tells this attempt from all others, for the server.
    int attempt = 0;
    // Seconds since it began.
    int pass_time = 0;
    StageTally tally;
    // How many patients have gone home. The tally counts whoever had a ghost twice.
    int visits = 0;

    // By disease: how many have come, the kind of the first of them, and how many were cured or have died.
    struct Disease {
        int patients = 0;
        int model = 0;
        int cured = 0, died = 0;
    };
    std::map<int, Disease> diseases;
    // In ruins until it is over.
    std::vector<std::string> lost_rooms;
};

// How stages have ended, until the server has heard of it: a lost connection doesn't cost the prize.
struct StageEnds {
    static constexpr Reset reset = Reset::game;

    enum class How { restart = 1, quit, won, failed };
    struct End {
        How how;
        RunningStage stage;
    };
    std::deque<End> told;
};
