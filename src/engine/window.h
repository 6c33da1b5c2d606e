#pragma once

#include <memory>
#include <string>

#include "engine/geometry.h"

namespace engine {

class Canvas;
class Engine;

// The window on the desktop: it shows finished pictures and tells the engine what the player's hands do.
class Window {
 public:
    struct Settings {
        std::string title;
        int width = 960, height = 640;
        bool fullScreen = false;
    };

    // Throws std::runtime_error when there is no display.
    explicit Window(const Settings& settings);
    ~Window();

    // Passes on what has happened since the last call.
    void poll(Engine& engine);
    // Shows the picture; it waits for the screen, so that a frame is never faster than the player sees.
    void show(const Canvas& canvas);

 private:
    // The design is 640 points high, whatever the window's height in pixels.
    Size sizeInPoints() const;
    float scale() const;
    void fit(Engine& engine);

    struct Device;
    std::unique_ptr<Device> device_;
};

}  // namespace engine
