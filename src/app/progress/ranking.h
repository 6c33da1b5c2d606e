#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

// Tells the server what the hospital counts for in the ranking. False for one that is too small for it.
bool reportForRanking();

// Who leads in what, as the server last told it.
class Rankings : public SessionModule<Rankings> {
 public:
    enum Kind { score, level, fortune, achievements, contribution, kinds };

    struct Place {
        int place = 0;
        std::string player_id, name;
        int level = 0, likes = 0, head = 1;
        std::int64_t value = 0;  // what this ranking counts
        bool own = false;
    };

    // Listens; the game reports to the server, which tells them then.
    void begin();
    // The best first.
    const std::vector<Place>& places(Kind kind) const { return lists_[kind]; }
    engine::Signal<> changed;

 private:
    void onRankingsList(const Value& answer);
    void onSetRankings(const Value& answer);

    std::array<std::vector<Place>, kinds> lists_;
    engine::Registration listening_;
};
