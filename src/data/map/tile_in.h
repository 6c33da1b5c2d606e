#pragma once

#include <optional>

#include "data/map/tile.h"
#include "framework/value.h"

// The tile of the hospital's map that two fields name, or nothing: no map is wider.
inline std::optional<Tile> tileIn(const Value& x, const Value& y) {
    constexpr std::int64_t farthest = 999;
    const auto column = x.optionalInteger(), row = y.optionalInteger();
    if (!column || !row || *column < 0 || *row < 0 || *column > farthest || *row > farthest)
        return std::nullopt;
    return Tile{static_cast<int>(*column), static_cast<int>(*row)};
}
