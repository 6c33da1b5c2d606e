#pragma once

#include "engine/node.h"

// What the player is honoured with, filled with sample data, to judge how it looks (docs/layouts.md).
namespace honours_sheet {

void news(engine::Node& screen);
void book(engine::Node& screen);
void newcomersBook(engine::Node& screen);
void faces(engine::Node& screen);

}  // namespace honours_sheet
