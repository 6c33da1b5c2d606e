#pragma once

#include "engine/node.h"

// The player's mail, filled with sample data, to judge how it looks (docs/layouts.md).
namespace mail_sheet {

void mailbox(engine::Node& screen);
void letter(engine::Node& screen);
void wordsAlone(engine::Node& screen);
void welcome(engine::Node& screen);
void welcomeWithGear(engine::Node& screen);

}  // namespace mail_sheet
