#pragma once

#include "app/records/running_stage.h"

// What only the game knows of the stage that is being played: its clock to the second, who came, and which
// rooms lie in ruins. It is kept on the device, for a player who closes the game in its middle, together with
// its patients (PatientTable, which also brings it to the disk).
void remember(const RunningStage& stage);
// Fills that in for the same attempt. False when it was played on another device.
bool recall(RunningStage& stage);
