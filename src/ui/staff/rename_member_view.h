#pragma once

#include "engine/node.h"

struct RosterMember;

// Asks for another name for a member of staff, and for its colour. What it gives back stands over everything
// until it is removed.
engine::Node& showRenameMember(engine::Node& parent, const RosterMember& member);
