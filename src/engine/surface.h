#pragma once

#include <SDL_surface.h>

#include <memory>

#include "engine/image.h"

namespace engine {

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// What the libraries hand over is read row by row, as we draw it. First it is brought into one of the forms
// that readRow knows, which most are in already: SDL takes longer for that than all the rest together.
Surface readable(const Surface& loaded);
void readRow(std::uint32_t* to, const Surface& readable, int x, int y, int count);
// The whole of it.
Pixels pixelsOf(const Surface& loaded);

}  // namespace engine
