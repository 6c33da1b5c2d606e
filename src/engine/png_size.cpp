/*
 * Checks a file's PNG signature and reads its size from the first 24 bytes; shorter files give 0.
 */
#include "engine/png_size.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <string_view>

namespace engine {

PngSize sizeOfPng(const std::string& path) {
    constexpr std::string_view signature = "\x89PNG\r\n\x1a\n";
    std::array<unsigned char, 24> head{};
    std::ifstream file(path, std::ios::binary);
    if (!file.read(reinterpret_cast<char*>(head.data()), head.size())) return {};
    if (!std::equal(signature.begin(), signature.end(), reinterpret_cast<const char*>(head.data())))
        return {};
    const auto number = [&](int at) {
        // PNG stores numbers with the highest byte first; dropping the top bit keeps the result
        // from being negative.
        return (head[at] & 127) << 24 | head[at + 1] << 16 | head[at + 2] << 8 | head[at + 3];
    };
    return {number(16), number(20)};
}

}  // namespace engine
