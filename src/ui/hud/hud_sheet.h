#pragma once

#include "engine/node.h"

// The hospital's surroundings with everything on them that a level can bring, to judge how they look:
//
//     ./play --headless --widget hud-8 --language en --picture hud.png
namespace hud_sheet {

void atLevel1(engine::Node& screen);
void atLevel3(engine::Node& screen);
void atLevel8(engine::Node& screen);
void atLevel30(engine::Node& screen);

}  // namespace hud_sheet
