// The lines of a piece of equipment, as the windows about gear show them: what each adds, how good that is,
// and what it could still become.
#pragma once

#include <string>

#include "app/staff/gear_bag.h"
#include "engine/sprite.h"
#include "engine/widgets/panel.h"

// The text and the picture of an attribute, by its code.
int nameOf(int attribute);
std::string signOf(int attribute);

// "+12", or "+7%" of work speed.
std::string valueOf(const GearPiece::Line& line);
// "1~15": between what polishing can give an attribute in this grade. Empty where nothing can be polished.
std::string rangeOf(int attribute, int grade);

// The widgets of a line: "band" and "attribute", pictures; "gives", what it adds; "range". The best value
// that there is says so.
void showLine(engine::Panel& row, const GearPiece::Line& line, int grade);
// "+4" in green or "-4" in red; nothing for 0.
void showDifference(engine::Label& change, int more, bool in_percent);
// How much better or worse a line is than another, for the label "change". Two attributes don't compare.
void showChange(engine::Panel& row, const GearPiece::Line& now, const GearPiece::Line* before);
