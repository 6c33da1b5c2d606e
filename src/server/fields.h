#pragma once

#include <cstdint>
#include <limits>
#include <optional>

#include "data/map/tile.h"
#include "framework/value.h"

namespace server {

// The whole number in a field of a request, when it lies between these two. Everything else is nothing: what
// isn't there, what is no number, what is too small or too large.
template <class Number = int>
std::optional<Number> numberIn(const Value& field, Number lowest, Number highest) {
    const auto number = field.optionalInteger();
    if (!number || *number < lowest || *number > highest) return std::nullopt;
    return static_cast<Number>(*number);
}

// The tile of the hospital's map that two fields name, or nothing: no map is wider.
inline std::optional<Tile> tileIn(const Value& x, const Value& y) {
    constexpr int farthest = 999;
    const auto column = numberIn(x, 0, farthest), row = numberIn(y, 0, farthest);
    return column && row ? std::optional(Tile{*column, *row}) : std::nullopt;
}

// The row of a table that a field of a request names, or null: rowIn<RoomTypeRow>(request["tp"]).
template <class Row>
const Row* rowIn(const Value& field) {
    const auto id = numberIn(field, 0, std::numeric_limits<int>::max());
    return id ? Row::get(*id) : nullptr;
}

}  // namespace server
