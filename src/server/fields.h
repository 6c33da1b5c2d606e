#pragma once

#include <cstdint>
#include <limits>
#include <optional>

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

// The row of a table that a field of a request names, or null: rowIn<vexa_table_build>(request["tp"]).
template <class Row>
const Row* rowIn(const Value& field) {
    const auto id = numberIn(field, 0, std::numeric_limits<int>::max());
    return id ? Row::get_data(*id) : nullptr;
}

}  // namespace server
