#pragma once

#include <cstddef>
#include <string>

#include "data/stages.h"
#include "engine/node.h"

// What a stage asks for: "Cure 6 patients".
std::string goalWords(const StageRow& stage, std::size_t goal);
// "3/6", or "72%/60%" for a rate.
std::string goalCount(const StageRow& stage, std::size_t goal, const StageTally& tally);
// Fills "coins", "lesson" and "box" with what there is.
void showPrize(engine::Node& place, const StageRow& stage, int stars, const StageRow::Prize& prize);
