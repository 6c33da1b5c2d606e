#pragma once

#include <optional>

// What has just happened to the buttons around the map as a whole. Single ones come and go by events of their
// own.
enum class HudMoment { login, visit, home, editor_opened, editor_closed };

// Whether a button is to be seen from now on, by its ButtonId; nothing where it stays as it is.
std::optional<bool> buttonShown(int button, HudMoment moment, int hospital_level, bool tutorial_over);
