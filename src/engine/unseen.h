#pragma once

#include <functional>

#include "engine/image.h"

namespace engine {

// For a game without a screen, which never draws most of its pictures. While this exists, a picture that
// comes from a file has its size and nothing else until somebody draws it or asks for its pixels with read().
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
