#pragma once

#include <SDL_surface.h>

#include <memory>

#include "engine/image.h"

namespace engine {

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// What the libraries hand over, as we draw it.
Pixels pixelsOf(const Surface& loaded);

}  // namespace engine
