#pragma once

#include <string>

#include "engine/sprite.h"
#include "engine/widgets/bar.h"

// How far something is that takes its time: a bar over a character. In a window, the `bar` of its layout
// is enough.
class Progress : public engine::Bar {
 public:
    explicit Progress(engine::Size size = {64, 12}, const std::string& filling = "kit/bar_green.png")
        : Bar("kit/bar_track_dark.png", filling, size) {}

    // From 0 to 100.
    void setProgress(float percent) { setPercent(percent); }
};

// A round picture over which a shade turns: how much of a buff has passed.
class BoosterDial : public engine::Sprite {
 public:
    BoosterDial(const std::string& picture, const std::string& shade);

    // From 0 to 100.
    void setProgress(float percent) { shade_->setPercent(percent); }

 private:
    engine::Meter* shade_;
};
