#pragma once

#include "engine/node.h"

// All kinds of rooms on one picture, to judge how they look:
//
//     ./play --headless --widget rooms-at-work --size 2880x1920 --picture rooms.png
namespace room_sheet {

void atRest(engine::Node& screen);
// With people on all of their places.
void atWork(engine::Node& screen, int level);
// What a room and a desk gain with each level.
void byLevel(engine::Node& screen);
void inWallpapers(engine::Node& screen);
// In the player's hand, before and after the place is chosen, under construction, short of staff.
void inEveryState(engine::Node& screen);
// What the player can do with them.
void withButtons(engine::Node& screen);
void wallpaperPicker(engine::Node& screen);

}  // namespace room_sheet
