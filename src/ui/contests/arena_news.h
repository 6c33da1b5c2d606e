#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

struct TournamentQuestRecord;
struct TournamentRankReward;
struct TournamentTitleReward;

// What the tournament tells: how it went behind a door, when nothing else lies over the hospital, and what a
// match has brought, which greets the player.
class ArenaNews : public SessionModule<ArenaNews> {
 public:
    ArenaNews();

 private:
    void tell(std::function<void(engine::Node& layer)> show);
    void showNext();

    std::deque<std::function<void(engine::Node& layer)>> later_;
    engine::Registration waiting_;
    std::vector<engine::Registration> listening_;
};
