#pragma once

#include <functional>
#include <string>

#include "engine/sprite.h"

// What calls for a tap: the alarm clock over somebody who sleeps where nobody should, and the help against a
// fire or a cloud. They have a layer of their own over all that stands on the map, where the player sees and
// reaches each.
class UrgentSign : public engine::Sprite {
 public:
    // `tapped` says whether it could be done.
    UrgentSign(const std::string& picture, float height, std::function<bool()> tapped);

    // With its middle on this point of the map.
    void stand(engine::Point place);
    // It calls no more.
    void end();

    bool touched(const engine::Touch& touch) override;

 private:
    const std::function<bool()> tapped_;
    const float scale_;
    // It has been tapped, and only takes the second of two quick taps, which means nothing behind it.
    bool done_ = false;
};
