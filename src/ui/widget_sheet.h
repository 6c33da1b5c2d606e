#pragma once

#include <string>
#include <vector>

#include "engine/node.h"

// The widgets that all screens share, each alone with sample data, to look at after a change: "confirm" for
// one. Without a known name, a button for each of them.
engine::NodePtr makeWidgetSheet(const std::string& widget);
std::vector<std::string> widgetSheets();
