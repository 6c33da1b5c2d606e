#pragma once

#include <cstddef>
#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

// MD5 in lower-case hexadecimal: tells whether two things are the same, and protects nothing.
std::string md5(std::string_view text);
// Empty when the file can't be read.
std::string md5File(const std::filesystem::path& path);

// So many bytes that nobody can guess, in lower-case hexadecimal.
std::string randomHex(std::size_t bytes);

}  // namespace engine
