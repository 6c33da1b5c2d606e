#pragma once

#include <map>
#include <string>
#include <string_view>

namespace engine {

// How keys with their values are written into a file: a line each, with a tab between, and a last line that a
// file which was cut short lacks.
using Entries = std::map<std::string, std::string>;

std::string writeEntries(const Entries& entries);
// Everything that can be read; `whole` tells whether that was all.
Entries readEntries(std::string_view text, bool& whole);

}  // namespace engine
