#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/node.h"
#include "engine/sprite_frames.h"

// Frames as large as the room's picture, one over the other, open where a door is.
class RoomLayer : public engine::Node {
 public:
    RoomLayer();

    void show(std::vector<std::string> frames);
    void draw(engine::Canvas& canvas, const engine::Transform& world, float opacity) const override;

    // Where they are cut, from the left.
    std::vector<std::array<float, 2>> gaps;

 protected:
    void rescaled() override;

 private:
    std::vector<std::string> frames_;
    std::vector<engine::ImagePtr> images_;
};
