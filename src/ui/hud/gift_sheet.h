#pragma once

#include "engine/node.h"

// What cured patients leave: closed, and after it was opened.
namespace gift_sheet {

void piles(engine::Node& screen);
void newBox(engine::Node& screen);
void box(engine::Node& screen);
void openedBox(engine::Node& screen);
void redPacket(engine::Node& screen);
void openedRedPacket(engine::Node& screen);

}  // namespace gift_sheet
