#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/node.h"
#include "engine/sprite_frames.h"

// Frames as large as the room's picture, one over the other, open where a door is.
class RoomLayer : public engine::Node {
 public:
    struct Frame {
        std::string name;
        // What it is dyed in; one that is drawn in its own colours stays white.
        engine::Color dye{};
        friend bool operator==(const Frame& a, const Frame& b) = default;
    };

    RoomLayer();

    void show(std::vector<Frame> frames);
    void draw(engine::Canvas& canvas, const engine::Transform& world, float opacity) const override;

    // Where they are cut, from the left.
    std::vector<std::array<float, 2>> gaps;

 protected:
    void rescaled() override;

 private:
    std::vector<Frame> frames_;
    std::vector<engine::ImagePtr> images_;
};
