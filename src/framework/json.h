#pragma once

#include <string>
#include <string_view>

#include "framework/value.h"

// The value that a JSON text holds; a text that is not exactly one well-formed value is nothing. An array
// becomes a list, counted from 1, and null is an entry that isn't there. Of two equal keys the later wins.
Value parseJson(std::string_view text);

// A list becomes an array, every other table an object, the empty one too.
std::string writeJson(const Value& value);
