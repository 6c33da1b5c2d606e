/*
 * Turns the bytes of picture files into pixels or images, and pixels back into PNG files. A file
 * is first read whole into memory; an SVG drawing is then rendered at the scale asked for, a PNG
 * goes through libpng and the rest through SDL_image. Pixels are kept with their colours
 * multiplied by alpha, which savePng undoes. A failed read comes back as an empty or null result
 * with the reason in `fault`.
 */
#include "engine/picture_file.h"

#include <SDL_image.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/pixel_rows.h"
#include "engine/surface.h"

namespace engine {

namespace {

struct Close {
    void operator()(SDL_RWops* file) const { SDL_RWclose(file); }
};
using File = std::unique_ptr<SDL_RWops, Close>;

// The stream reads from `bytes` without a copy, so they must outlive it. Empty bytes give null.
File opened(const std::string& bytes) {
    return File(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())));
}

std::unique_ptr<Image> loadDrawing(SDL_RWops* file, float scale) {
    // The first pass only tells the natural size, which becomes the size in points. A drawing of
    // 24 by 24 at scale 1.5 is then drawn anew as 36 by 36 pixels and still counts as 24 points
    // wide.
    const Surface natural(IMG_LoadSVG_RW(file));
    if (!natural) return nullptr;
    const Size size{static_cast<float>(natural->w), static_cast<float>(natural->h)};
    SDL_RWseek(file, 0, RW_SEEK_SET);
    const Surface sized(IMG_LoadSizedSVG_RW(file, static_cast<int>(std::lround(size.width * scale)),
                                            static_cast<int>(std::lround(size.height * scale))));
    return sized ? std::make_unique<Image>(pixelsOf(sized), scale, size, Point{}) : nullptr;
}

// Nearly all pictures are such. They are read to where they stay: most of the time went into fresh memory.
Pixels readPng(const std::string& bytes, std::string& fault) {
    // 67,108,864 pixels, such as 8192 by 8192; the product below is taken in 64 bits so that it
    // can't wrap.
    constexpr std::uint64_t most = 1 << 26;
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    Pixels pixels;
    if (png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) {
        png.format = PNG_FORMAT_BGRA;
        if (std::uint64_t{png.width} * png.height <= most)
            pixels = Pixels(static_cast<int>(png.width), static_cast<int>(png.height));
        if (pixels.data.empty()) {
            fault = "it is too large";
        } else if (!png_image_finish_read(&png, nullptr, pixels.data.data(), 0, nullptr)) {
            pixels = {};
        }
    }
    // libpng also leaves a message for a mere warning, so it counts as a fault only when there are
    // no pixels.
    if (*png.message && pixels.data.empty()) fault = png.message;
    // Needed where a picture was too large: nothing has yet released what the first call set up.
    png_image_free(&png);
    for (int y = 0; y < pixels.height; ++y) premultiplyRow(pixels.row(y), pixels.row(y), pixels.width, false);
    return pixels;
}

Pixels readPixels(const std::string& bytes, std::string& fault) {
    if (bytes.starts_with("\x89PNG")) return readPng(bytes, fault);
    Pixels pixels = pixelsOf(Surface(IMG_Load_RW(opened(bytes).get(), 0)));
    if (pixels.data.empty()) fault = SDL_GetError();
    return pixels;
}

}  // namespace

// A file that can't be read counts as empty, so the decoder fails and fills `fault`.
Pixels loadPixels(const std::string& path, std::string& fault) {
    return readPixels(readFile(path).value_or(""), fault);
}

std::unique_ptr<Image> loadImage(const std::string& path, float scale, std::string& fault) {
    return readImage(readFile(path).value_or(""), scale, fault);
}

std::unique_ptr<Image> readImage(const std::string& bytes, float scale, std::string& fault) {
    if (const File file = opened(bytes); file && IMG_isSVG(file.get())) {
        auto image = loadDrawing(file.get(), scale);
        if (!image) fault = SDL_GetError();
        return image;
    }
    Pixels pixels = readPixels(bytes, fault);
    if (pixels.data.empty()) return nullptr;
    // With even sides, half the scale is exactly two pixels to one: 100 by 60 becomes 50 by 30.
    // Others take the general way below.
    if (scale == storedScale / 2 && pixels.width % 2 == 0 && pixels.height % 2 == 0)
        return std::make_unique<Image>(halfOf(pixels), scale);
    Image image(std::move(pixels), storedScale);
    // From storedScale upwards the image keeps the pixels that are stored; they aren't enlarged.
    return std::make_unique<Image>(scale < storedScale ? image.reduced(scale) : std::move(image));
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
