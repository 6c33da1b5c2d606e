#pragma once

#include <string_view>

#include "engine/widgets/panel.h"

// What the nurse says who explains the hospital. Whoever has read it taps it away.
engine::Panel& sayAsGuide(engine::Node& layer, std::string_view words);
