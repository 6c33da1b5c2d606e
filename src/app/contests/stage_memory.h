#pragma once

#include "app/records/running_stage.h"

// What only the game knows of the stage that is being played: who came, and which rooms lie in ruins. It is
// kept on the device, for a player who closes the game in its middle.
void remember(const RunningStage& stage);
// Fills that in for the same attempt, if it is known. Who was in the hospital then comes anew.
void recall(RunningStage& stage);
