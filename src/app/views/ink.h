#pragma once

#include "engine/geometry.h"

// The colours in which windows write. They are those of the kit's styles: res/kit.layout says which.
class Ink {
 public:
    constexpr explicit Ink(const char* style) : style_(style) {}
    operator engine::Color() const;

 private:
    const char* style_;
};

namespace ink {
constexpr Ink plain("plain"), caption("caption");
// What is won, what is missing, and a price that the player can't pay.
constexpr Ink gain("gain"), lack("lack"), too_dear("too_dear");
}  // namespace ink
