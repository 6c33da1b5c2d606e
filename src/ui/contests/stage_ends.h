#pragma once

#include "app/contests/stage_mgr.h"

// --- A stage is over: its stars and its prize, or what was missing. Both offer to play it again.
engine::Node* showStageWon(const StageMgr::Result& result);
engine::Node* showStageLost(const StageMgr::Result& result);

// --- The player wants to leave the one that is being played, or to begin it anew. The clock goes on, and its
// end answers for the player.
void askToLeaveStage();
