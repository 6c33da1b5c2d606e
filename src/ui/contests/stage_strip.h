#pragma once

#include <array>

#include "engine/registration.h"
#include "engine/widgets/panel.h"

// At the top of the screen while a stage is played: its clock, with a star where each is lost, and how far
// its goals are. Folded up, it keeps the clock alone.
class StageStrip {
 public:
    StageStrip();
    ~StageStrip();

 private:
    void showStars();
    void fold(bool folded, double seconds);
    void update();

    engine::Handle<engine::Panel> strip_;
    bool folded_ = false;
    engine::Registration moved_, language_;
};
