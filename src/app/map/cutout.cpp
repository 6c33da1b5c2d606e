/*
 * Reads the pixels of a picture to tell whether and in what colour it is drawn at a point, and how
 * high its drawing reaches. Points count upwards from the bottom, rows downwards from the top, so
 * heights are turned over, scaled and moved by the corner of the stored part.
 */
#include "app/map/cutout.h"

#include <cstdint>

using engine::Image;

namespace {

// Null where there is nothing.
const std::uint32_t* pixelAt(const engine::Sprite& picture, engine::Point local) {
    const Image& image = *picture.image();
    image.bring();
    const float scale = image.scale();
    // With height 100, scale 2 and corner 10, a point at 80 lies in row 30.
    const int row = static_cast<int>((picture.size().height - local.y) * scale - image.corner().y);
    if (row < 0 || row >= image.height()) return nullptr;
    const Image::Row pixels = image.row(row);
    const float column = local.x * scale - image.corner().x;
    const bool is_there =
        column >= static_cast<float>(pixels.begin) && column < static_cast<float>(pixels.end);
    return is_there ? pixels.from(static_cast<int>(column)) : nullptr;
}

}  // namespace

bool isDrawnAt(const engine::Sprite& picture, engine::Point local) {
    return pixelAt(picture, local);
}

std::optional<engine::Color> colourAt(const engine::Sprite& picture, engine::Point local) {
    const std::uint32_t* const pixel = pixelAt(picture, local);
    // Pixels that let anything through have no colour here.
    if (!pixel || *pixel >> 24 != 255) return std::nullopt;
    const auto part = [pixel](int shift) { return static_cast<std::uint8_t>(*pixel >> shift); };
    return engine::Color{part(16), part(8), part(0)};
}

float heightOf(const Image& picture) {
    picture.bring();
    int row = 0;
    while (row < picture.height() && picture.runs(row).empty()) ++row;
    // The same sum backwards: first drawn row 30 gives 80.
    return picture.size().height - (picture.corner().y + static_cast<float>(row)) / picture.scale();
}
