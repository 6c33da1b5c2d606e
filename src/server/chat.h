// What players say to each other: to everybody, and to their union.
#pragma once

#include "server/union.h"

namespace server {

// A line that only the server can write, to a union: it stands in the history as well.
void say(World& world, UnionId id, const Value& record);

}  // namespace server
