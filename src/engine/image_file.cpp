#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/image.h"
#include "engine/log.h"
#include "engine/pixel_rows.h"
#include "engine/surface.h"

namespace engine {

namespace {

struct Close {
    void operator()(SDL_RWops* file) const { SDL_RWclose(file); }
};
using File = std::unique_ptr<SDL_RWops, Close>;

std::unique_ptr<Image> loadDrawing(SDL_RWops* file, float scale) {
    const Surface natural(IMG_LoadSVG_RW(file));
    if (!natural) return nullptr;
    const Size size{static_cast<float>(natural->w), static_cast<float>(natural->h)};
    SDL_RWseek(file, 0, RW_SEEK_SET);
    const Surface sized(IMG_LoadSizedSVG_RW(file, static_cast<int>(std::lround(size.width * scale)),
                                            static_cast<int>(std::lround(size.height * scale))));
    return sized ? std::make_unique<Image>(pixelsOf(sized), scale, size, Point{}) : nullptr;
}

std::unique_ptr<Image> load(const File& file, float scale, std::string& fault) {
    std::unique_ptr<Image> image;
    if (file && IMG_isSVG(file.get())) {
        image = loadDrawing(file.get(), scale);
    } else if (file) {
        Pixels pixels = pixelsOf(Surface(IMG_Load_RW(file.get(), 0)));
        if (!pixels.data.empty()) image = std::make_unique<Image>(std::move(pixels), storedScale);
        if (image && scale < storedScale) image = std::make_unique<Image>(image->reduced(scale));
    }
    if (!image) fault = SDL_GetError();
    return image;
}

}  // namespace

std::unique_ptr<Image> loadImage(const std::string& path, float scale, std::string& fault) {
    return load(File(SDL_RWFromFile(path.c_str(), "rb")), scale, fault);
}

std::unique_ptr<Image> readImage(const std::string& bytes, float scale, std::string& fault) {
    return load(File(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()))), scale, fault);
}

bool savePng(const Pixels& pixels, const std::string& path) {
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormat(0, pixels.width, pixels.height, 32, SDL_PIXELFORMAT_ARGB8888));
    for (int y = 0; surface && y < pixels.height; ++y) {
        auto* row = static_cast<std::uint8_t*>(surface->pixels) + std::ptrdiff_t(y) * surface->pitch;
        std::transform(pixels.row(y), pixels.row(y) + pixels.width, reinterpret_cast<std::uint32_t*>(row),
                       [](std::uint32_t pixel) { return packed(unmultiplied(pixel)); });
    }
    const bool saved = surface && IMG_SavePNG(surface.get(), path.c_str()) == 0;
    if (!saved) logError("picture " + path + ": " + SDL_GetError());
    return saved;
}

}  // namespace engine
