#pragma once

#include <string>
#include <vector>

#include "engine/widgets/panel.h"

struct ResearchRow;

// What the building and the windows show of a line of research.

// Its sign; a pale one for a line that has not begun.
std::string signOfLine(int room_type, bool pale = false);
// The name of the pattern in research_ui_item.json that lies under its sign.
std::string plateOfLine(int room_type);
// How much of a research is done, in percent.
float shareDone(const ResearchRow& from, int seconds_left);
// A portrait with its name for each disease.
void showDiseases(engine::Panel& place, const std::vector<int>& diseases, const char* pattern);
