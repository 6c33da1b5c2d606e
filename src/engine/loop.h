#pragma once

#include <functional>
#include <string>

#include "engine/geometry.h"
#include "engine/image.h"
#include "engine/window.h"

namespace engine {

class Engine;
class Script;

// How a program runs from its first frame to its last.
struct RunSettings {
    // Without a display, as fast as it goes.
    bool headless = false;
    Window::Settings window;
    // How fast the clock goes; in a headless run it always goes in steps of this many seconds.
    double speed = 1;
    double step = 1.0 / 60;
    // Ends by itself after so many seconds of the game's time; 0 for never.
    double seconds = 0;
    // What the player sees last.
    std::string picture;
    Script* script = nullptr;
    // Called every frame, for what runs beside the game on the same loop.
    std::function<void()> beside;
    // Whether the clock must keep to real time now: it does anyway while a web server is being asked.
    std::function<bool()> realTime;
    // Something that no clock can hurry is under way: the turned clock waits for it.
    std::function<bool()> waits;
};

// Returns whether everything went as it should; it has said otherwise what did not.
bool run(Engine& engine, const RunSettings& settings);

// Before something that may take longer than a frame: the player sees at once what they have begun, such as
// the tab that they chose. Gives how this part of the screen looks then; null where nobody takes pictures.
ImagePtr showNow(const PixelBox& part);

}  // namespace engine
