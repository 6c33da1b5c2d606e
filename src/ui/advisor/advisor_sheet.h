#pragma once

#include "engine/node.h"

// What the hospital tells its owner, and asks on the phone:
//
//     ./play --widget advisor
namespace advisor_sheet {

void advisor(engine::Node& screen);
void happyAdvisor(engine::Node& screen);

}  // namespace advisor_sheet
