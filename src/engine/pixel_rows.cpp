/*
 * Blends, shades, scales and turns rows of 32-bit pixels whose colours are already multiplied by
 * alpha. Most of the row loops take four pixels at a time: load them, widen them to 16-bit words
 * in two halves, calculate, pack them with joined() and store them; the one to three left over
 * follow singly. Reading along a scaled or slanted line goes pixel by pixel, mixing neighbours by
 * weights in 256ths. The vector code counts on little-endian memory, where alpha is the fourth
 * byte of a pixel.
 */
#include "engine/pixel_rows.h"

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

// Four pixels at once, and two of them with room to multiply.
using Bytes = std::uint8_t __attribute__((vector_size(16)));
using Words = std::uint16_t __attribute__((vector_size(16)));

Bytes load(const std::uint32_t* from) {
    // Copying lets a row start at an address that isn't a multiple of 16. Four whole pixels must
    // be there to read.
    Bytes bytes;
    std::memcpy(&bytes, from, sizeof bytes);
    return bytes;
}

void store(std::uint32_t* to, Bytes bytes) {
    std::memcpy(to, &bytes, sizeof bytes);
}

Words lower(Bytes b) {
    // Puts a zero byte after each of the first eight, which makes them 16-bit words: two pixels
    // with room for products.
    return (Words)__builtin_shufflevector(b, Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23);
}

Words upper(Bytes b) {
    return (Words)__builtin_shufflevector(b, Bytes{}, 8, 24, 9, 25, 10, 26, 11, 27, 12, 28, 13, 29, 14, 30,
                                          15, 31);
}

Bytes joined(Words low, Words high) {
    // Keeps the low byte of each word, so the words must be below 256 by now.
    return __builtin_shufflevector((Bytes)low, (Bytes)high, 0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26,
                                   28, 30);
}

Words alphas(Words w) {
    return __builtin_shufflevector(w, w, 3, 3, 3, 3, 7, 7, 7, 7);
}

// a * b / 255, rounded.
Words share(Words a, Words b) {
    // Divides by 255 without a division. For 200 and 128: 25600 + 128 = 25728, plus its 256th
    // part, 100, is 25828, and that shifted by 8 is 100. Even 255 * 255 stays within 16 bits.
    const Words product = a * b + 128;
    return (product + (product >> 8)) >> 8;
}

Bytes over(Bytes below, Bytes above) {
    // What lies below keeps the share that the upper alpha leaves free. With 128 at alpha 128 over
    // 200, that is 128 + 100 = 228. The sum fits a byte only because no colour exceeds its alpha.
    const Words low = share(lower(below), 255 - alphas(lower(above)));
    const Words high = share(upper(below), 255 - alphas(upper(above)));
    return above + joined(low, high);
}

std::uint32_t share(std::uint32_t pixel, std::uint32_t factor) {
    // The same rounding as for vectors, on two channels at once, each with 16 bits of its own. The
    // odd pair isn't shifted back at the end, since it belongs in the upper bytes anyway.
    std::uint32_t even = (pixel & 0xff00ff) * factor + 0x800080;
    std::uint32_t odd = (pixel >> 8 & 0xff00ff) * factor + 0x800080;
    even = (even + (even >> 8 & 0xff00ff)) >> 8 & 0xff00ff;
    odd = (odd + (odd >> 8 & 0xff00ff)) & 0xff00ff00;
    return even | odd;
}

std::uint32_t over(std::uint32_t below, std::uint32_t above) {
    return above + share(below, 255 - (above >> 24));
}

std::uint32_t grayed(std::uint32_t pixel) {
    const std::uint32_t red = pixel >> 16 & 255, green = pixel >> 8 & 255, blue = pixel & 255;
    // The weights add up to 256, so white stays 255, and the grey of a multiplied pixel can't
    // exceed its alpha.
    const std::uint32_t gray = (red * 77 + green * 150 + blue * 29) >> 8;
    return (pixel & 0xff000000) | gray * 0x010101;
}

}  // namespace

std::uint32_t premultiplied(Color color) {
    // Alpha is set to 255 first, so that multiplying by color.a gives back just that alpha instead
    // of its square.
    return share(packed(color) | 0xff000000, color.a);
}

namespace {

template <bool swapped>
void premultiply(std::uint32_t* to, const std::uint32_t* from, int count) {
    constexpr Words opaque{0, 0, 0, 255, 0, 0, 0, 255};
    const auto multiplied = [&](Words pixels) {
        if (swapped) pixels = __builtin_shufflevector(pixels, pixels, 2, 1, 0, 3, 6, 5, 4, 7);
        // The alpha word becomes 255 before multiplying, so alpha comes out unchanged while the
        // colours are scaled by it.
        return share(pixels | opaque, alphas(pixels));
    };
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        const Bytes pixels = load(from + i);
        store(to + i, joined(multiplied(lower(pixels)), multiplied(upper(pixels))));
    }
    for (; i < count; ++i) {
        // A single pixel is padded to four, so that it takes the same path and gets the same
        // rounding as the others.
        std::uint32_t rest[4] = {from[i]};
        const Words pixels = multiplied(lower(load(rest)));
        store(rest, joined(pixels, pixels));
        to[i] = rest[0];
    }
}

}  // namespace

void premultiplyRow(std::uint32_t* to, const std::uint32_t* from, int count, bool swapped) {
    swapped ? premultiply<true>(to, from, count) : premultiply<false>(to, from, count);
}

Color unmultiplied(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    // Without alpha the colour is lost, and dividing by it would fail.
    if (alpha == 0) return {0, 0, 0, 0};
    auto part = [&](int shift) {
        // Half of alpha is added to round: 100 at alpha 128 gives 25564 / 128 = 199. The limit
        // catches colours greater than their alpha.
        return static_cast<std::uint8_t>(std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha));
    };
    return {part(16), part(8), part(0), static_cast<std::uint8_t>(alpha)};
}

void blendRow(std::uint32_t* to, const std::uint32_t* from, int count) {
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        const std::uint32_t all = from[i] & from[i + 1] & from[i + 2] & from[i + 3];
        // Two short cuts: four empty pixels leave the row as it is, and four opaque ones replace
        // it unread. The combined bits reach 0xff000000 only if each of the four alphas is 255.
        if ((from[i] | from[i + 1] | from[i + 2] | from[i + 3]) == 0) continue;
        const Bytes above = load(from + i);
        store(to + i, all >= 0xff000000 ? above : over(load(to + i), above));
    }
    for (; i < count; ++i) to[i] = over(to[i], from[i]);
}

void mirrorRow(std::uint32_t* to, const std::uint32_t* from, int count) {
    // The two rows must not overlap.
    std::reverse_copy(from, from + count, to);
}

void blendColor(std::uint32_t* to, std::uint32_t color, int count) {
    if (color >= 0xff000000) {
        std::fill_n(to, count, color);
        return;
    }
    const std::uint32_t four[] = {color, color, color, color};
    const Bytes above = load(four);
    int i = 0;
    for (; i + 4 <= count; i += 4) store(to + i, over(load(to + i), above));
    for (; i < count; ++i) to[i] = over(to[i], color);
}

void blendPart(std::uint32_t& to, std::uint32_t color, float part) {
    if (part <= 0) return;
    // The colour is already multiplied, so scaling all four channels, alpha included, keeps it
    // valid. A part of 0.5 becomes 128.
    to = over(to, share(color, static_cast<std::uint32_t>(std::min(part, 1.f) * 255 + 0.5f)));
}

void blendMask(std::uint32_t* to, const std::uint8_t* mask, std::uint32_t color, int count) {
    for (int i = 0; i < count; ++i) {
        if (mask[i] != 0) to[i] = over(to[i], share(color, mask[i]));
    }
}

void raiseMask(std::uint8_t* to, const std::uint8_t* from, int share, int count) {
    // A share of 256 takes the other mask whole; 128 makes 100 of 200.
    for (int i = 0; i < count; ++i) to[i] = std::max<std::uint8_t>(to[i], from[i] * share >> 8);
}

void shadeRow(std::uint32_t* row, int count, Shade shade) {
    // Grey comes before the factors; the other way round, it would wipe out the tint.
    if (shade.gray) {
        for (int i = 0; i < count; ++i) row[i] = grayed(row[i]);
    }
    const std::uint32_t four[] = {shade.factors, shade.factors, shade.factors, shade.factors};
    const Words factors = lower(load(four));
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        const Bytes pixels = load(row + i);
        store(row + i, joined(share(lower(pixels), factors), share(upper(pixels), factors)));
    }
    for (; i < count; ++i) {
        std::uint32_t rest[4] = {row[i]};
        const Words shaded = share(lower(load(rest)), factors);
        store(rest, joined(shaded, shaded));
        row[i] = rest[0];
    }
}

namespace {

// What two neighbours give to a place between them, in 256ths, for each of 256 distances from the first.
struct Weights {
    // The first four words weigh the left pixel, the last four the right one. At distance 64 they
    // are 192 and 64; they always add up to 256, so the weighted sum of two bytes fits 16 bits.
    alignas(16) std::uint16_t of[256][8];
    constexpr Weights() : of() {
        for (int distance = 0; distance < 256; ++distance) {
            for (int i = 0; i < 8; ++i) {
                of[distance][i] = static_cast<std::uint16_t>(i < 4 ? 256 - distance : distance);
            }
        }
    }
};
constexpr Weights weights;

Words weighed(const std::uint32_t* pair, int distance) {
    std::uint64_t pixels;
    // Reads two pixels even at distance 0, so one more must be readable after the last.
    std::memcpy(&pixels, pair, sizeof pixels);
    Words factors;
    std::memcpy(&factors, weights.of[distance], sizeof factors);
    using Pairs = std::uint64_t __attribute__((vector_size(16)));
    return lower((Bytes)Pairs{pixels, 0}) * factors;
}

Words summed(Words pair) {
    // Adds the right pixel to the left; only the first four words count afterwards. 100 and 200 at
    // distance 64 give 19200 + 12800 = 32000, and so 125.
    return (pair + __builtin_shufflevector(pair, pair, 4, 5, 6, 7, 4, 5, 6, 7)) >> 8;
}

std::uint32_t firstPixel(Words words) {
    using Pixel = std::uint32_t __attribute__((vector_size(16)));
    return ((Pixel)joined(words, words))[0];
}

Words mixed(Words above, Words below, int down) {
    return (above * static_cast<std::uint16_t>(256 - down) + below * static_cast<std::uint16_t>(down)) >> 8;
}

}  // namespace

void mixRows(std::uint32_t* to, const std::uint32_t* above, const std::uint32_t* below, int down, int count) {
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        const Bytes a = load(above + i), b = load(below + i);
        store(to + i, joined(mixed(lower(a), lower(b), down), mixed(upper(a), upper(b), down)));
    }
    for (; i < count; ++i) {
        const std::uint32_t a[4] = {above[i]}, b[4] = {below[i]};
        to[i] = firstPixel(mixed(lower(load(a)), lower(load(b)), down));
    }
}

void stretchRow(std::uint32_t* to, int count, const std::uint32_t* from, int last, std::int64_t at,
                std::int64_t step) {
    const std::int64_t end = std::int64_t{last} << 16;
    for (int i = 0; i < count; ++i, at += step) {
        // Keeping the place within the row repeats the pixels at its ends. Place 98304 is 1.5
        // pixels: pixel 1, at distance 128 from it.
        const std::int64_t place = std::clamp<std::int64_t>(at, 0, end);
        to[i] = firstPixel(summed(weighed(from + (place >> 16), place >> 8 & 255)));
    }
}

void turnRow(std::uint32_t* to, int count, std::span<const Image::Row> rows, Slant slant) {
    const auto pixel = [&](int x, int y) {
        // Outside the rows, and outside the span a row has, everything is transparent, so a turned
        // edge fades out smoothly.
        if (y < 0 || y >= std::ssize(rows)) return 0u;
        return x >= rows[y].begin && x < rows[y].end ? *rows[y].from(x) : 0u;
    };
    for (int i = 0; i < count; ++i, slant.x += slant.stepX, slant.y += slant.stepY) {
        // The shift rounds down below zero too: -0.25 is pixel -1 at distance 192, which blends
        // the first pixel with the emptiness before it.
        const int x = static_cast<int>(slant.x >> 16), y = static_cast<int>(slant.y >> 16);
        const std::uint32_t above[] = {pixel(x, y), pixel(x + 1, y)},
                            below[] = {pixel(x, y + 1), pixel(x + 1, y + 1)};
        const int right = slant.x >> 8 & 255, down = slant.y >> 8 & 255;
        to[i] = firstPixel(mixed(summed(weighed(above, right)), summed(weighed(below, right)), down));
    }
}

}  // namespace engine
