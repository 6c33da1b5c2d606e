#include "engine/surface.h"

#include "engine/pixel_rows.h"

namespace engine {

Surface readable(const Surface& loaded) {
    if (!loaded) return nullptr;
    const auto format = loaded->format->format;
    if (format != SDL_PIXELFORMAT_ARGB8888 && format != SDL_PIXELFORMAT_ABGR8888)
        return Surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0));
    // The same one, counted once more.
    ++loaded->refcount;
    return Surface(loaded.get());
}

void readRow(std::uint32_t* to, const Surface& readable, int x, int y, int count) {
    const auto* row =
        static_cast<const std::uint8_t*>(readable->pixels) + std::ptrdiff_t(y) * readable->pitch;
    premultiplyRow(to, reinterpret_cast<const std::uint32_t*>(row) + x, count,
                   readable->format->format == SDL_PIXELFORMAT_ABGR8888);
}

Pixels pixelsOf(const Surface& loaded) {
    const Surface surface = readable(loaded);
    if (!surface) return {};
    Pixels pixels(surface->w, surface->h);
    for (int y = 0; y < pixels.height; ++y) readRow(pixels.row(y), surface, 0, y, pixels.width);
    return pixels;
}

}  // namespace engine
