#pragma once

#include <vector>

#include "app/application.h"

// What can be on the screen as a whole.
std::vector<SceneRow> allScenes();
