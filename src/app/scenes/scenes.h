#pragma once

#include <string>
#include <vector>

#include "engine/node.h"

// What can be on the screen as a whole, by the name under which the application enters it.
struct SceneRow {
    std::string name;
    engine::NodePtr (*make)();
};
const std::vector<SceneRow>& allScenes();
