#pragma once

#include <string>

#include "engine/sprite.h"

// A round picture over which a shade turns: how much of a buff has passed.
class BoosterDial : public engine::Sprite {
 public:
    BoosterDial(const std::string& picture, const std::string& shade);

    // From 0 to 100.
    void setProgress(float percent) { shade_->setPercent(percent); }

 private:
    engine::Meter* shade_;
};
