#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/widgets/panel.h"

// It comes in at the edge of the screen where it hides less of the hospital, and covers no button: neither
// one that is there nor one that comes meanwhile.
void rise(engine::Panel& plate);
// Tells of something that has been reached, with a plate that rises. Its layout has a "light", and a "card"
// with a button "read_more" that leads on; a tap beside that puts it away. `fill` says what it tells.
engine::Node* raisePlate(const std::string& layout, const std::function<void(engine::Panel& plate)>& fill,
                         std::function<void()> read_more, double seconds = 4);
// The same for what is new in the hospital.
engine::Node* tellOfNew(const std::string& picture, std::string_view title, std::string_view words,
                        std::function<void()> read_more);
