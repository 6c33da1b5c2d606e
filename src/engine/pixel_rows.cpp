#include "engine/pixel_rows.h"

#include <algorithm>
#include <cstring>

namespace engine {

namespace {

// Four pixels at once, and two of them with room to multiply.
using Bytes = std::uint8_t __attribute__((vector_size(16)));
using Words = std::uint16_t __attribute__((vector_size(16)));

Bytes load(const std::uint32_t* from) {
    Bytes bytes;
    std::memcpy(&bytes, from, sizeof bytes);
    return bytes;
}

void store(std::uint32_t* to, Bytes bytes) {
    std::memcpy(to, &bytes, sizeof bytes);
}

Words lower(Bytes b) {
    return (Words)__builtin_shufflevector(b, Bytes{}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22, 7, 23);
}

Words upper(Bytes b) {
    return (Words)__builtin_shufflevector(b, Bytes{}, 8, 24, 9, 25, 10, 26, 11, 27, 12, 28, 13, 29, 14, 30,
                                          15, 31);
}

Bytes joined(Words low, Words high) {
    return __builtin_shufflevector((Bytes)low, (Bytes)high, 0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26,
                                   28, 30);
}

Words alphas(Words w) {
    return __builtin_shufflevector(w, w, 3, 3, 3, 3, 7, 7, 7, 7);
}

// a * b / 255, rounded.
Words share(Words a, Words b) {
    const Words product = a * b + 128;
    return (product + (product >> 8)) >> 8;
}

Bytes over(Bytes below, Bytes above) {
    const Words low = share(lower(below), 255 - alphas(lower(above)));
    const Words high = share(upper(below), 255 - alphas(upper(above)));
    return above + joined(low, high);
}

std::uint32_t share(std::uint32_t pixel, std::uint32_t factor) {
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
    const std::uint32_t gray = (red * 77 + green * 150 + blue * 29) >> 8;
    return (pixel & 0xff000000) | gray * 0x010101;
}

}  // namespace

std::uint32_t premultiplied(Color color) {
    return premultiplied(packed(color));
}

std::uint32_t premultiplied(std::uint32_t pixel) {
    return share(pixel | 0xff000000, pixel >> 24);
}

Color unmultiplied(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    if (alpha == 0) return {0, 0, 0, 0};
    auto part = [&](int shift) {
        return static_cast<std::uint8_t>(std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha));
    };
    return {part(16), part(8), part(0), static_cast<std::uint8_t>(alpha)};
}

void blendRow(std::uint32_t* to, const std::uint32_t* from, int count) {
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        const std::uint32_t all = from[i] & from[i + 1] & from[i + 2] & from[i + 3];
        const Bytes above = load(from + i);
        store(to + i, all >= 0xff000000 ? above : over(load(to + i), above));
    }
    for (; i < count; ++i) to[i] = over(to[i], from[i]);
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
    to = over(to, share(color, static_cast<std::uint32_t>(std::min(part, 1.f) * 255 + 0.5f)));
}

void blendMask(std::uint32_t* to, const std::uint8_t* mask, std::uint32_t color, int count) {
    for (int i = 0; i < count; ++i) {
        if (mask[i] != 0) to[i] = over(to[i], share(color, mask[i]));
    }
}

void raiseMask(std::uint8_t* to, const std::uint8_t* from, int share, int count) {
    for (int i = 0; i < count; ++i) to[i] = std::max<std::uint8_t>(to[i], from[i] * share >> 8);
}

void shadeRow(std::uint32_t* row, int count, Shade shade) {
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

// Mixes two neighbours in one row with the two below them; weights are in 256ths.
std::uint32_t mixed(const std::uint32_t* above, const std::uint32_t* below, int right, int down) {
    const std::uint32_t corners[] = {above[0], above[1], below[0], below[1]};
    const Bytes all = load(corners);
    const auto weight = [](int value) { return static_cast<std::uint16_t>(value); };
    const Words rows = (lower(all) * weight(256 - down) + upper(all) * weight(down)) >> 8;
    const std::uint16_t l = weight(256 - right), r = weight(right);
    const Words columns = rows * Words{l, l, l, l, r, r, r, r};
    const Words sum = (columns + __builtin_shufflevector(columns, columns, 4, 5, 6, 7, 0, 1, 2, 3)) >> 8;
    std::uint32_t pixel[4];
    store(pixel, joined(sum, sum));
    return pixel[0];
}

std::uint32_t pixelOrEdge(const Sampling& from, int x, int y) {
    const int nearX = std::clamp(x, from.left, from.right - 1);
    const int nearY = std::clamp(y, from.top, from.bottom - 1);
    if (!from.clamped && (x != nearX || y != nearY)) return 0;
    return from.pixels[static_cast<std::ptrdiff_t>(nearY) * from.stride + nearX];
}

}  // namespace

void sampleRow(std::uint32_t* to, int count, Sampling from) {
    for (int i = 0; i < count; ++i, from.u += from.stepU, from.v += from.stepV) {
        const int x = static_cast<int>(from.u >> 16), right = from.u >> 8 & 255;
        const int y = static_cast<int>(from.v >> 16), down = from.v >> 8 & 255;
        if (x >= from.left && y >= from.top && x + 1 < from.right && y + 1 < from.bottom) {
            const std::uint32_t* above = from.pixels + static_cast<std::ptrdiff_t>(y) * from.stride + x;
            to[i] = mixed(above, above + from.stride, right, down);
        } else {
            const std::uint32_t above[] = {pixelOrEdge(from, x, y), pixelOrEdge(from, x + 1, y)};
            const std::uint32_t below[] = {pixelOrEdge(from, x, y + 1), pixelOrEdge(from, x + 1, y + 1)};
            to[i] = mixed(above, below, right, down);
        }
    }
}

}  // namespace engine
