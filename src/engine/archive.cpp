/*
 * Reads zip archives through libzip, either unpacking a whole one into a folder or handing out
 * single files from memory. extractArchive() checks all entries first, unpacks them into a work
 * folder inside the target, and moves them to their places only when each file is complete and no
 * place is taken by the wrong kind. Inside, failures travel as Refused; extractArchive() turns
 * them into the returned text, while Archive logs its failures and gives back nothing.
 */
#include "engine/archive.h"

#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <memory>
#include <system_error>
#include <vector>

#include "engine/files.h"
#include "engine/log.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

using Zip = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Progress = std::function<void(std::uint64_t done, std::uint64_t all)>;

// Has to be caught within this code: it isn't derived from std::exception, so callers couldn't
// handle it.
struct Refused {
    std::string why;
};

struct Entry {
    zip_uint64_t index;
    std::string name;
    std::uint64_t size;
    bool isFolder;
};

Zip open(const fs::path& archive) {
    int code = 0;
    Zip zip(zip_open(archive.c_str(), ZIP_RDONLY, &code), zip_discard);
    if (zip) return zip;
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    // Copied, because the text belongs to the error and goes with zip_error_fini().
    const std::string why = zip_error_strerror(&error);
    zip_error_fini(&error);
    throw Refused{why};
}

// Links, devices and the like: only files and folders are wanted.
bool isSpecial(zip_t* zip, zip_uint64_t index) {
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(zip, index, 0, &system, &attributes);
    // On Unix the upper 16 bits hold the file mode: a link with mode 0120777 leaves S_IFLNK and is
    // refused. Other systems give 0, which passes, as does a mode without a type.
    const auto kind = system == ZIP_OPSYS_UNIX ? (attributes >> 16) & S_IFMT : 0;
    return kind != 0 && kind != S_IFREG && kind != S_IFDIR;
}

// Everything in the archive, once all names and declared sizes are found to be sound.
std::vector<Entry> contents(zip_t* zip, const ArchiveLimits& limits) {
    // libzip reports a negative number on failure, which would turn into a huge one when unsigned.
    const auto count = static_cast<zip_uint64_t>(std::max<zip_int64_t>(zip_get_num_entries(zip, 0), 0));
    if (count > limits.files) throw Refused{"it holds " + std::to_string(count) + " files"};
    std::vector<Entry> entries;
    std::uint64_t bytes = 0;
    for (zip_uint64_t i = 0; i < count; ++i) {
        zip_stat_t about;
        if (zip_stat_index(zip, i, 0, &about) != 0) throw Refused{zip_strerror(zip)};
        std::string name = about.name;
        if (!staysInside(name)) throw Refused{"the name \"" + name + "\" leads outside"};
        if (isSpecial(zip, i)) throw Refused{"\"" + name + "\" is a link or a device"};
        // `bytes` never exceeds the limit, so this subtraction can't wrap, whereas a sum with a
        // huge declared size could. With a limit of 100 and 70 used, 30 still fits and 31 doesn't.
        if (about.size > limits.bytes - bytes) throw Refused{"it is too large"};
        bytes += about.size;
        // Zip marks folders by a slash at the end. This is read before the name is moved into the
        // entry.
        const bool isFolder = name.back() == '/';
        entries.push_back({i, std::move(name), about.size, isFolder});
    }
    return entries;
}

// Counts what it writes: an archive may declare less than it holds.
void unpackFile(zip_t* zip, const Entry& entry, const fs::path& path,
                const std::function<void(std::uint64_t)>& wrote) {
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> source(zip_fopen_index(zip, entry.index, 0),
                                                                   zip_fclose);
    if (!source) throw Refused{entry.name + ": " + zip_strerror(zip)};
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> target(std::fopen(path.c_str(), "wbe"),
                                                                 std::fclose);
    if (!target) throw Refused{entry.name + ": " + std::strerror(errno)};
    std::array<char, 65536> block;
    std::uint64_t size = 0;
    while (const auto count = zip_fread(source.get(), block.data(), block.size())) {
        if (count < 0) throw Refused{entry.name + ": " + zip_file_strerror(source.get())};
        size += static_cast<std::uint64_t>(count);
        // Stops before the surplus block is written, so the disk never gets more than was
        // declared. For 100000 declared bytes, a second full block brings the count to 131072 and
        // ends the loop; the check below then refuses the file, as it does one that is too short.
        if (size > entry.size) break;
        if (std::fwrite(block.data(), 1, static_cast<std::size_t>(count), target.get()) !=
            std::size_t(count)) {
            throw Refused{entry.name + ": " + std::strerror(errno)};
        }
        wrote(static_cast<std::uint64_t>(count));
    }
    if (size != entry.size) throw Refused{entry.name + " has another size than declared"};
    // fflush() hands the buffer to the system, and fsync() brings it to the disk, so the order
    // matters. A write error may only show here, and the file has to be complete before
    // putInPlace() renames it.
    if (std::fflush(target.get()) != 0 || ::fsync(::fileno(target.get())) != 0) {
        throw Refused{entry.name + ": " + std::strerror(errno)};
    }
}

void unpack(zip_t* zip, const std::vector<Entry>& entries, const fs::path& folder, const Progress& progress) {
    std::uint64_t done = 0, all = 0;
    // Summed up beforehand, so that the total stays the same in each report of progress.
    for (const auto& entry : entries) all += entry.size;
    for (const auto& entry : entries) {
        const auto path = folder / entry.name;
        fs::create_directories(entry.isFolder ? path : path.parent_path());
        if (entry.isFolder) continue;
        unpackFile(zip, entry, path, [&](std::uint64_t bytes) {
            done += bytes;
            if (progress) progress(done, all);
        });
    }
}

// A file can't take the place of a folder, nor a folder that of a file: seen before the first one is moved.
void checkPlaces(const std::vector<Entry>& entries, const fs::path& folder) {
    for (const auto& entry : entries) {
        const auto path = folder / entry.name;
        if (!entry.isFolder && fs::is_directory(path))
            throw Refused{"\"" + entry.name + "\" is a folder here"};
        // For "a/b/c.txt" this checks a/b and then a. The name of a folder entry ends with a
        // slash, so its first parent is the folder itself, which is thereby checked too.
        // has_relative_path() ends the climb at the root if `folder` is never met in the same
        // spelling.
        for (auto parent = path.parent_path(); parent != folder && parent.has_relative_path();
             parent = parent.parent_path()) {
            if (fs::exists(parent) && !fs::is_directory(parent)) {
                throw Refused{"\"" + parent.filename().string() + "\" is a file here"};
            }
        }
    }
}

void putInPlace(const std::vector<Entry>& entries, const fs::path& from, const fs::path& folder) {
    for (const auto& entry : entries) {
        const auto target = folder / entry.name;
        fs::create_directories(entry.isFolder ? target : target.parent_path());
        // rename() replaces a file that is already there. A name that the archive holds twice was
        // moved the first time, so it is missing here the second time and is passed over.
        if (!entry.isFolder && fs::exists(from / entry.name)) fs::rename(from / entry.name, target);
    }
}

// Removed however the unpacking ends.
struct WorkFolder {
    // Lies inside the target, so that files can normally be renamed into place instead of copied.
    // What an interrupted run left behind is cleared first.
    explicit WorkFolder(const fs::path& beside) : path(beside / ".unpacking") {
        fs::remove_all(path);
        fs::create_directories(path);
    }
    ~WorkFolder() {
        // With an error code remove_all() reports failure without throwing a filesystem_error; an
        // exception that leaves a destructor would end the program.
        std::error_code error;
        fs::remove_all(path, error);
    }
    fs::path path;
};

}  // namespace

std::string extractArchive(const fs::path& archive, const fs::path& folder, const Progress& progress,
                           const ArchiveLimits& limits) {
    try {
        const auto zip = open(archive);
        const auto entries = contents(zip.get(), limits);
        // Created only after the contents have been accepted, so a refused archive leaves no trace
        // on the disk. The target folder is created along with it if it is missing.
        const WorkFolder work(folder);
        unpack(zip.get(), entries, work.path, progress);
        checkPlaces(entries, folder);
        putInPlace(entries, work.path, folder);
        // An empty text means success; otherwise it is the reason.
        return {};
    } catch (const Refused& refused) {
        return refused.why;
    } catch (const fs::filesystem_error& error) {
        return error.what();
    }
}

Archive::Archive(const fs::path& file) : file_(file.string()), zip_(nullptr, zip_discard) {
    try {
        zip_ = open(file);
    } catch (const Refused& refused) {
        // zip_ stays null then: names() gives an empty list, and read() gives nothing.
        logError(file_ + ": " + refused.why);
    }
}

std::vector<std::string> Archive::names() const {
    std::vector<std::string> names;
    const zip_int64_t count = zip_ ? zip_get_num_entries(zip_.get(), 0) : 0;
    for (zip_int64_t i = 0; i < count; ++i)
        names.emplace_back(zip_get_name(zip_.get(), static_cast<zip_uint64_t>(i), 0));
    return names;
}

std::optional<std::string> Archive::read(const std::string& name) const {
    if (!zip_) return std::nullopt;
    const auto refuse = [&](const char* why) {
        logError(file_ + ", " + name + ": " + why);
        return std::nullopt;
    };
    zip_stat_t about;
    if (zip_stat(zip_.get(), name.c_str(), 0, &about) != 0) return refuse(zip_strerror(zip_.get()));
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> source(
        zip_fopen_index(zip_.get(), about.index, 0), zip_fclose);
    std::string contents(about.size, '\0');
    // Anything short of the declared size counts as damage. An empty file reads 0 of 0 bytes and
    // gives an empty string, which differs from nullopt.
    if (!source || zip_fread(source.get(), contents.data(), about.size) != zip_int64_t(about.size))
        return refuse("it is damaged");
    return contents;
}

}  // namespace engine
