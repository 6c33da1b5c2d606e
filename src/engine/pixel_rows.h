#pragma once

#include <cstdint>
#include <span>

#include "engine/geometry.h"
#include "engine/image.h"

namespace engine {

// Where drawing spends its time: what is done to a row of pixels. They are 0xAARRGGBB, colour multiplied by
// alpha.

inline std::uint32_t packed(Color color) {
    return std::uint32_t{color.a} << 24 | std::uint32_t{color.r} << 16 | std::uint32_t{color.g} << 8 |
           color.b;
}
std::uint32_t premultiplied(Color color);
// Files have red and blue the other way round.
void premultiplyRow(std::uint32_t* to, const std::uint32_t* from, int count, bool swapped = false);
Color unmultiplied(std::uint32_t pixel);

void blendRow(std::uint32_t* to, const std::uint32_t* from, int count);
// The same pixels from right to left.
void mirrorRow(std::uint32_t* to, const std::uint32_t* from, int count);
void blendColor(std::uint32_t* to, std::uint32_t color, int count);
// One pixel of which a colour covers only a part, from 0 to 1.
void blendPart(std::uint32_t& to, std::uint32_t color, float part);
// As much of a colour as a mask says, from 0 to 255.
void blendMask(std::uint32_t* to, const std::uint8_t* mask, std::uint32_t color, int count);
// Raises a mask to a share of another, in 256ths, where it is lower.
void raiseMask(std::uint8_t* to, const std::uint8_t* from, int share, int count);

// Tint, opacity and the grey filter, which change the pixels of an image on their way to the canvas.
struct Shade {
    // What each colour and the alpha are multiplied by, 255 for no change, in the order of a pixel.
    std::uint32_t factors = 0xffffffff;
    bool gray = false;

    bool changesNothing() const { return factors == 0xffffffff && !gray; }
};
void shadeRow(std::uint32_t* row, int count, Shade shade);

// Scaling: two rows are mixed into one, of which `down` 256ths come from the lower, and that is read `step`
// by `step`, in 65536ths of a pixel. Before the first and after the `last` pixel, those go on; one more must
// follow.
void mixRows(std::uint32_t* to, const std::uint32_t* above, const std::uint32_t* below, int down, int count);
void stretchRow(std::uint32_t* to, int count, const std::uint32_t* from, int last, std::int64_t at,
                std::int64_t step);

// Turning: reads the rows of an image along a slanted line. Places count from the middle of its upper left
// pixel, in 65536ths of a pixel; beside the rows there is nothing.
struct Slant {
    std::int64_t x, y, stepX, stepY;
};
void turnRow(std::uint32_t* to, int count, std::span<const Image::Row> rows, Slant slant);

}  // namespace engine
