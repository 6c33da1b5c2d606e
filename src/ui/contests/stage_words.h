#pragma once

#include <cstddef>
#include <string>

#include "data/stages.h"

// What a stage asks for: "Cure 6 patients".
std::string goalWords(const StageRow& stage, std::size_t goal);
// "3/6", or "72%/60%" for a rate.
std::string goalCount(const StageRow& stage, std::size_t goal, const StageTally& tally);
// The item that a number of stars pays.
int prizeOf(const StageRow& stage, int stars);
