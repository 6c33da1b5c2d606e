#pragma once

#include <string>
#include <string_view>

#include "framework/value.h"

// Nested records travel and are stored as table-literal text: {["id"]=7,["tags"]={[1]=1,[2]=2,},}

// The text of a value; nothing has no text.
std::string serialize(const Value& value);

// The value that a text holds. It only ever reads data; a text that is not exactly one well-formed value is
// nothing. Numbers and booleans stand for themselves. A table is already read: that is logged as an error,
// and gives nothing.
Value unserialize(const Value& text);
