#pragma once

#include <string>

#include "engine/image.h"

namespace engine {

// The pixels of a picture as they are stored. None when that fails, and `fault` says why.
Pixels loadPixels(const std::string& path, std::string& fault);

}  // namespace engine
