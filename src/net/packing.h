#pragma once

#include <optional>
#include <string>
#include <string_view>

// Squeezes out the zero bytes of which a message is full: each eight bytes become a mask of those that are
// not zero, then these. Runs of eight full ones follow a mask of FF and their number less one.
std::string pack(std::string_view bytes);

// The bytes again, filled up with zeros to a multiple of eight; nothing when the packed bytes end too early.
std::optional<std::string> unpack(std::string_view packed);
