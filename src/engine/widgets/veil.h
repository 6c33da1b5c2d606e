#pragma once

#include <vector>

#include "engine/widgets/panel.h"

namespace engine {

// Darkens the whole screen, wherever its parent stands, and keeps every touch from what lies below. What is
// added to it stands in the middle, unless it has a spot of its own.
//
// It lies behind one window: that alone shows the cross that closes it. A tap beside it closes it as well,
// or, where something would be lost, only makes it shake.
class Veil : public Panel {
 public:
    // From 0 to 255.
    explicit Veil(float darkness = 127);

 protected:
    void entered() override;
    void left() override;

 private:
    void cover();
    void hideCrosses();
    void tappedBeside(Point position);

    Node& shade_;
    std::vector<Handle<>> crosses_;
};

}  // namespace engine
