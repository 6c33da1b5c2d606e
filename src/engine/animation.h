#pragma once

#include <string_view>
#include <vector>

#include "engine/action.h"
#include "engine/frames.h"
#include "engine/image.h"

namespace engine {

// Pictures that follow each other. How often and what then is said by the actions around it:
// `sprite.run(sequence(wait(0.5), repeat(3, animate(frames)), removeNode()));`
struct Animation {
    std::vector<ImagePtr> frames;
    double frameSeconds = 0.1;
};

// Frames of the loaded sheets, named by a pattern such as "walk_%04d.png". Without a last number it goes on
// until a frame is missing. With `first` above `last` it runs backwards.
Animation framesOf(std::string_view pattern, double frameSeconds, int first = 1, int last = 0);
// The same, and then back again to the first frame.
Animation thereAndBack(Animation animation);

// Shows them once on a Sprite, which holds the last.
Action animate(Animation animation);
// The same for frames that may still have to be read: until they are there, the Sprite keeps the picture that
// it has, or shows their shadow, and the action doesn't end.
Action animate(Frames frames, double frameSeconds);

}  // namespace engine
