#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/geometry.h"

namespace engine {

class Canvas;
class Engine;
struct PixelBox;

// Whether anybody could see a window here.
bool hasScreen();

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
    // Not while it is minimised or hidden: then nothing needs to be drawn.
    bool seen() const;
    // Shows the picture, of which only these parts are new.
    void show(const Canvas& canvas, const std::vector<PixelBox>& changed);

 private:
    // The design is 640 points high, whatever the window's height in pixels.
    Size sizeInPoints() const;
    float scale() const;
    void fit(Engine& engine);

    struct Device;
    std::unique_ptr<Device> device_;
};

}  // namespace engine
