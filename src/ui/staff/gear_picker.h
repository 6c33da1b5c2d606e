#pragma once

#include "engine/node.h"

struct RosterMember;

// What the bag has for a slot of a member, 1 to 3: a tap puts it on. What it gives back stands over
// everything until it is removed.
engine::Node& showGearPicker(engine::Node& parent, const RosterMember& member, int slot);
