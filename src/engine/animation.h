#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/action.h"
#include "engine/frames.h"
#include "engine/image.h"

namespace engine {

class Sprite;

// Pictures that follow each other. How often and what then is said by the actions around it:
// `sprite.run(sequence(wait(0.5), repeat(3, animate(frames)), removeNode()));`
struct Animation {
    std::vector<ImagePtr> frames;
    double frameSeconds = 0.1;
};

// Frames of the loaded sheets, named by a pattern such as "walk_%04d.png". Without a last number it goes on
// until a frame is missing. With `first` above `last` it runs backwards.
Animation framesOf(std::string_view pattern, double frameSeconds, int first = 1, int last = 0);
// All frames of a sheet that has no other series, from the first to the last. It is loaded for that.
Animation wholeSheet(const std::string& sheet, double frameSeconds);
// Its frames, and then back again to the first.
Animation thereAndBack(Animation animation);

// Shows them once on a Sprite, which holds the last.
Action animate(Animation animation);
// The same for frames that may still have to be read: until they are there, the Sprite keeps the picture that
// it has, or shows their shadow, and the action doesn't end.
Action animate(Frames frames, double frameSeconds);

// Shows a whole sheet again and again.
Action loop(const std::string& sheet, double frameSeconds);
// A new Sprite that does so; or that shows it once, and goes.
Sprite& addLoop(Node& parent, const std::string& sheet, double frameSeconds);
Sprite& addFlash(Node& parent, const std::string& sheet, double frameSeconds);

}  // namespace engine
