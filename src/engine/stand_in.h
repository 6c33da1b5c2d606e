#pragma once

#include <memory>
#include <string>

#include "engine/image.h"

namespace engine {

class Fonts;

// A plate with a name on it, for want of the picture itself. The fonts are opened for the first.
ImagePtr standIn(const std::string& name, float scale, std::shared_ptr<Fonts>& fonts);

}  // namespace engine
