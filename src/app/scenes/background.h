#pragma once

#include "engine/node.h"

// The hospital on a sunny morning, over the whole screen: behind the update and behind the login. It keeps
// all touches.
engine::Node& addMorning(engine::Node& scene);

// A screen that is wider than the picture shows it larger, whatever size the window takes.
void coverScreen(engine::Node& picture, float width);
