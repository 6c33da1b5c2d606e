#pragma once

#include "engine/node.h"

// The windows about staff, with people who don't exist:
//
//     ./play --widget staff
namespace staff_sheet {

// Only hires them, for other windows that show staff.
void employ(engine::Node& screen);

void staff(engine::Node& screen);
void member(engine::Node& screen);
void recruits(engine::Node& screen);
void rename(engine::Node& screen);
void skill(engine::Node& screen);
void book(engine::Node& screen);
void gear(engine::Node& screen);
void polish(engine::Node& screen);
void ten(engine::Node& screen);
void ownGear(engine::Node& screen);
void officers(engine::Node& screen);
void exchange(engine::Node& screen);
void study(engine::Node& screen);
void studied(engine::Node& screen);
void dormitory(engine::Node& screen);

}  // namespace staff_sheet
