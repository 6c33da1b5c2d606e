#include "engine/surface.h"

#include "engine/pixel_rows.h"

namespace engine {

namespace {

// Most are in a form that we know already: SDL takes longer for that than all the rest together.
Surface readable(const Surface& loaded) {
    const auto format = loaded->format->format;
    if (format != SDL_PIXELFORMAT_ARGB8888 && format != SDL_PIXELFORMAT_ABGR8888)
        return Surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    // The same one, counted once more.
    ++loaded->refcount;
    return Surface(loaded.get());
}

}  // namespace

Pixels pixelsOf(const Surface& loaded) {
    const Surface surface = loaded ? readable(loaded) : nullptr;
    if (!surface) return {};
    const bool swapped = surface->format->format == SDL_PIXELFORMAT_ABGR8888;
    Pixels pixels(surface->w, surface->h);
    for (int y = 0; y < pixels.height; ++y) {
        const auto* row =
            static_cast<const std::uint8_t*>(surface->pixels) + std::ptrdiff_t(y) * surface->pitch;
        premultiplyRow(pixels.row(y), reinterpret_cast<const std::uint32_t*>(row), pixels.width, swapped);
    }
    return pixels;
}

}  // namespace engine
