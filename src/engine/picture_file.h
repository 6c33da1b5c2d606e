#pragma once

#include <string>

#include "engine/image.h"

namespace engine {

// The pixels of a picture as they are stored. None when that fails, and `fault` says why.
Pixels loadPixels(const std::string& path, std::string& fault);
// With one pixel for each four; the width and the height are even. The same as Image::reduced, but sooner: on
// a small screen, windows open only as fast as their pictures are made smaller.
Pixels halfOf(const Pixels& pixels);

}  // namespace engine
