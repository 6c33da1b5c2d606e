#pragma once

#include "engine/node.h"

// What hovers over a thing on the map while it is placed. Each mark is a child of the thing until somebody
// removes it.

// Arrows at its four corners, green where it can stand; those behind it stand `over` its ground.
engine::Node& addArrows(engine::Node& thing, bool free, float over);
// A golden line around it, on the same ground: the buttons beside it belong to this one. Without walls it
// runs along the front alone.
engine::Node& addOutline(const engine::Node& thing, float walls);
// An answer of the server is awaited.
engine::Node& addWaiting(engine::Node& thing);
