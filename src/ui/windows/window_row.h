#pragma once

#include <string_view>

#include "ui/windows/dialog_screen.h"

// Where a window stands, and whether a dark veil keeps touches from all that lies below it. Around a shaded
// one it is only dark: a touch there closes the window.
enum class WindowPlace { veiled, shaded, centre, bottom, phone, corner };

enum WindowHabit : unsigned {
    at_once = 1,       // it stands there without growing
    leaves_later = 2,  // it makes room for another window one event later
    uncounted = 4,     // the player has it open without having opened a window
};

// What a window is.
struct WindowRow {
    int id;                   // a DialogId
    std::string_view layout;  // its file, under ui/ui/
    MakeScreen make;
    WindowPlace place = WindowPlace::veiled;
    unsigned habits = 0;

    bool has(WindowHabit habit) const { return habits & habit; }
};
