#pragma once

#include "engine/widgets/panel.h"

namespace engine {

// Darkens the whole screen, wherever its parent stands, and keeps every touch from what lies below. What is
// added to it stands in the middle, unless it has a spot of its own.
class Veil : public Panel {
 public:
    // From 0 to 255.
    explicit Veil(float darkness = 127);

 protected:
    void entered() override;

 private:
    void cover();

    Node& shade_;
};

}  // namespace engine
