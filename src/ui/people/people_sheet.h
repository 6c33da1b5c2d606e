#pragma once

#include "engine/node.h"

// People in a hospital of a few rooms, to judge how they look:
//
//     ./play --headless --widget people --size 2880x1920 --seconds 3 --picture people.png
namespace people_sheet {

// Before, beside, behind and inside a room; in line; at their work.
void aroundRooms(engine::Node& screen);
// A treatment in every type of room.
void atWork(engine::Node& screen);
void atDevices(engine::Node& screen);

// What hangs over their heads, and what lies on the floor.
void withSigns(engine::Node& screen);
void withEffects(engine::Node& screen);
void withHigherStars(engine::Node& screen);

// A small hospital lives: `--seconds 300` shows it after five minutes.
void life(engine::Node& screen);

}  // namespace people_sheet
