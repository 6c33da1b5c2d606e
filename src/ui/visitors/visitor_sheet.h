#pragma once

#include "engine/node.h"

// The windows about special visitors, with visits that never were:
//
//     ./play --widget inspection
namespace visitor_sheet {

void inspection(engine::Node& screen);
void badInspection(engine::Node& screen);
void caughtThief(engine::Node& screen);

}  // namespace visitor_sheet
