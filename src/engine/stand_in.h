#pragma once

#include <string>

#include "engine/image.h"

namespace engine {

// A plate with a name on it, for want of the picture itself.
std::unique_ptr<Image> standIn(const std::string& name, float scale);

}  // namespace engine
