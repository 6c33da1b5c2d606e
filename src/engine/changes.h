#pragma once

#include <bit>
#include <cstdint>
#include <vector>

#include "engine/geometry.h"
#include "engine/image.h"

namespace engine {

// A number for how something looks: whatever is drawn otherwise has another.
class Look {
 public:
    explicit Look(std::uint64_t kind) : value_(kind) {}

    Look& add(std::uint64_t word) {
        value_ = (value_ ^ word) * 0x9e3779b97f4a7c15;
        value_ ^= value_ >> 32;
        return *this;
    }
    Look& add(float a, float b) {
        return add(std::uint64_t{std::bit_cast<std::uint32_t>(a)} << 32 | std::bit_cast<std::uint32_t>(b));
    }
    Look& add(const Transform& t) { return add(t.a, t.b).add(t.c, t.d).add(t.tx, t.ty); }
    Look& add(const Rect& rect) { return add(rect.x, rect.y).add(rect.width, rect.height); }
    Look& add(const PixelBox& box) {
        return add(std::uint64_t(std::uint32_t(box.left)) << 32 | std::uint32_t(box.top))
            .add(std::uint64_t(std::uint32_t(box.right)) << 32 | std::uint32_t(box.bottom));
    }
    std::uint64_t value() const { return value_; }

 private:
    std::uint64_t value_;
};

// Says which parts of the screen have to be drawn again. It knows a picture as the things that were drawn for
// it, in their order: where the same things lie over each other in the same order as in the picture before,
// nothing has changed.
class Changes {
 public:
    void begin(int width, int height);
    void add(std::uint64_t look, const PixelBox& place) { now_.push_back({look, place}); }
    // Once all has been added: whether anything differs from the picture before.
    bool compare();
    // A part that is to be drawn anew whatever it shows.
    void demand(const PixelBox& place);
    // What has to be drawn, from top to bottom; no part lies over another.
    std::vector<PixelBox> parts();

 private:
    struct Thing {
        std::uint64_t look;
        PixelBox place;
    };
    void matchInOrder(std::size_t begin, std::size_t endBefore, std::size_t endNow);

    int width_ = 0, height_ = 0;
    std::vector<Thing> before_, now_;
    // Squares of the screen, row by row: what has changed is gathered in them.
    int columns_ = 0, rows_ = 0;
    std::vector<char> changed_;
    // Kept for their memory.
    std::vector<int> slots_, partner_, ends_, previous_;
};

}  // namespace engine
