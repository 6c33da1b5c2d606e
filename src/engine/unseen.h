#pragma once

#include <functional>

#include "engine/image.h"

namespace engine {

// A picture that comes from a file may have its size and nothing else until somebody draws it or asks for its
// pixels with read(). While this exists, all do: a game without a screen never draws most of them.
class Unseen {
 public:
    Unseen();
    ~Unseen();
    Unseen(const Unseen&) = delete;
    Unseen& operator=(const Unseen&) = delete;

    static bool exists();
    // `read` brings the picture, and is never null.
    static ImagePtr picture(Size size, float scale, std::function<ImagePtr()> read);
    // Does nothing when it has its pixels.
    static void read(const Image& image);
};

}  // namespace engine
