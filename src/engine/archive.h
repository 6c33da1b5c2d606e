#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct zip;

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

// An archive that comes with the program and isn't unpacked. It is read where it lies for as long as this
// lives: opening it takes longer than reading a file. One that can't be read is logged, and empty.
class Archive {
 public:
    explicit Archive(const std::filesystem::path& file);

    std::vector<std::string> names() const;
    std::optional<std::string> read(const std::string& name) const;

 private:
    const std::string file_;
    std::unique_ptr<zip, void (*)(zip*)> zip_;
};

}  // namespace engine
