#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// An archive beyond these is refused before anything is written.
struct ArchiveLimits {
    std::uint64_t files = 50'000;
    // Unpacked, all together.
    std::uint64_t bytes = std::uint64_t(1) << 30;
};

// Unpacks a zip archive into a folder, over what is there. An archive with a name that leads outside the
// folder, a link, a wrong checksum or anything beyond the limits is refused whole and changes nothing. (Power
// that fails in the last moment, while the finished files are put in place, can leave some of them out: then
// unpack it again.) `progress` hears of bytes done and bytes in all. Gives an empty text, or what was wrong.
std::string extractArchive(const std::filesystem::path& archive, const std::filesystem::path& folder,
                           const std::function<void(std::uint64_t done, std::uint64_t all)>& progress = {},
                           const ArchiveLimits& limits = {});

// For an archive that comes with the program and isn't unpacked. One that can't be read is logged, and empty.
std::vector<std::string> namesInArchive(const std::filesystem::path& archive);
std::optional<std::string> readFromArchive(const std::filesystem::path& archive, const std::string& name);

}  // namespace engine
