#pragma once

#include <vector>

#include "engine/registration.h"
#include "framework/session.h"

struct TournamentQuestRecord;
struct TournamentRankReward;
struct TournamentTitleReward;

// What the tournament tells: how it went behind a door, and what a match has brought, which greets the
// player.
class ArenaNews : public SessionModule<ArenaNews> {
 public:
    ArenaNews();

 private:
    std::vector<engine::Registration> listening_;
};
