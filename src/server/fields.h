#pragma once

#include <cstdint>
#include <limits>
#include <optional>

#include "data/map/tile_in.h"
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

// The row of a table that a field of a request names, or null: rowIn<RoomTypeRow>(request["tp"]).
template <class Row>
const Row* rowIn(const Value& field) {
    const auto id = numberIn(field, 0, std::numeric_limits<int>::max());
    return id ? Row::get(*id) : nullptr;
}

}  // namespace server
