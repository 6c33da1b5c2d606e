#pragma once

#include "engine/node.h"

// Shows, in Chinese only, for what age the game is made; a tap explains it.
void addAgeIcon(engine::Node& scene);
