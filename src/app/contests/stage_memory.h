#pragma once

#include "app/records/running_stage.h"
#include "hospital/hospital.h"

// What only the game knows of the stage that is being played: its clock to the second, who came, who is still
// here and how far, and which rooms lie in ruins. It is kept on the device, for a player who closes the game
// in its middle.
void remember(const RunningStage& stage);
// Fills that in for the same attempt. False when it was played on another device.
bool recall(RunningStage& stage);
// Who was here then comes again, once the hospital stands, and goes on as far as it was.
void bringBack(hospital::Hospital& hospital, const RunningStage& stage);
