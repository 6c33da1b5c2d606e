#pragma once

#include <cstdint>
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

}  // namespace server
