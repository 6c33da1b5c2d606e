/*
 * Finds and reads the game's files in a list of folders, and changes files in one writable folder.
 * Reading goes through find, which remembers each answer until the list of folders changes; the
 * changes go through stored, whose empty path makes them answer false. Contents are written to a
 * second file that then takes the place of the first. Names pass staysInside before they are
 * joined to a folder.
 */
#include "engine/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <memory>
#include <utility>

#include "engine/log.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

// Endings that say the same kind of thing: the game names one of them, and the file may have any.
constexpr std::array<std::array<std::string_view, 4>, 3> kinds = {{
    {".png", ".svg", ".jpg", ".pvr.ccz"},
    {".mp3", ".ogg", ".wav"},
    {".plist", ".sheet"},
}};

// The name itself, then the same with each other ending of its kind.
std::vector<std::string> spellings(const std::string& name) {
    std::vector<std::string> all{name};
    for (const auto& kind : kinds) {
        const auto mine = std::find_if(kind.begin(), kind.end(), [&](std::string_view ending) {
            // Shorter kinds are filled up with empty endings, and every name ends with an empty
            // text: unchecked, one of them would match anything.
            return !ending.empty() && name.ends_with(ending);
        });
        if (mine == kind.end()) continue;
        const auto stem = name.substr(0, name.size() - mine->size());
        for (const auto ending : kind) {
            // "gift.jpg" gives gift.jpg, gift.png, gift.svg and gift.pvr.ccz, in this order.
            if (!ending.empty() && ending != *mine) all.push_back(stem + std::string(ending));
        }
        break;
    }
    // So an older update called them.
    constexpr std::string_view layout = ".layout";
    if (name.ends_with(layout)) {
        const auto stem = name.substr(0, name.size() - layout.size());
        for (const auto ending : {".json", ".csb"}) all.push_back(stem + ending);
    }
    return all;
}

// Answers false, so that callers can log and return in one step.
bool failed(std::string_view what, const fs::path& path, const std::string& why) {
    logError(std::string(what) + " " + path.string() + ": " + why);
    return false;
}

// A new name in a folder survives a crash only once the folder itself is on the disk.
void syncFolder(const fs::path& folder) {
    const int handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    ::fsync(handle);
    ::close(handle);
}

// 0, or the number of the error.
int writeWhole(const fs::path& path, std::string_view contents, int mode) {
    ::unlink(path.c_str());
    // The mode counts only for a file that is made here, so a leftover is unlinked first and
    // O_EXCL insists on a new one.
    const int handle = ::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
    if (handle < 0) return errno;
    int error = 0;
    while (!contents.empty() && error == 0) {
        // One call may take fewer bytes than it was given; the rest goes into the next round, and
        // so does a call that a signal interrupted.
        const auto count = ::write(handle, contents.data(), contents.size());
        if (count >= 0) {
            contents.remove_prefix(static_cast<std::size_t>(count));
        } else if (errno != EINTR) {
            error = errno;
        }
    }
    if (error == 0 && ::fsync(handle) != 0) error = errno;
    // Closed in any case, but an earlier error is the one to report.
    if (::close(handle) != 0 && error == 0) error = errno;
    return error;
}

}  // namespace

Files::Files(std::vector<fs::path> searchPaths, fs::path writable)
    : searchPaths_(std::move(searchPaths)), writable_(std::move(writable)) {}

std::string Files::find(const std::string& name) const {
    const auto known = found_.find(name);
    // An empty answer is remembered too: a file that appears later isn't found until the search
    // paths change.
    return known != found_.end() ? known->second : found_.emplace(name, lookFor(name)).first->second;
}

std::string Files::lookFor(const std::string& name) const {
    if (!staysInside(name)) return {};
    const auto names = spellings(name.starts_with("res/") ? name.substr(4) : name);
    for (const auto& folder : searchPaths_) {
        // The folder counts for more than the ending: gift.svg in the front folder wins over
        // gift.png in the next, even when "gift.png" was asked for.
        for (const auto& spelling : names) {
            std::error_code error;
            auto path = folder / spelling;
            if (fs::is_regular_file(path, error)) return path.string();
        }
    }
    return {};
}

std::optional<std::string> Files::read(const std::string& name) const {
    const auto path = find(name);
    if (path.empty()) return std::nullopt;
    return readFile(path);
}

void Files::addInFront(fs::path searchPath) {
    found_.clear();
    // A folder that is in the list already moves to the front instead of standing there twice.
    std::erase(searchPaths_, searchPath);
    searchPaths_.insert(searchPaths_.begin(), std::move(searchPath));
}

void Files::dropAdded() {
    found_.clear();
    searchPaths_ = packaged_;
}

fs::path Files::stored(const std::string& name) const {
    if (writable_.empty() || !staysInside(name)) return {};
    return writable_ / name;
}

bool Files::write(const std::string& name, std::string_view contents) const {
    const auto path = stored(name);
    if (path.empty()) return false;
    std::error_code error;
    // An error here needs no answer of its own: without the folder, writeFile fails and logs it.
    fs::create_directories(path.parent_path(), error);
    return writeFile(path, contents);
}

bool Files::makeFolder(const std::string& name) const {
    const auto path = stored(name);
    if (path.empty()) return false;
    std::error_code error;
    fs::create_directories(path, error);
    return !error || failed("Can't make the folder", path, error.message());
}

bool Files::rename(const std::string& from, const std::string& to) const {
    const auto source = stored(from), target = stored(to);
    if (source.empty() || target.empty()) return false;
    std::error_code error;
    fs::create_directories(target.parent_path(), error);
    // Overwrites the error of the line above; if the folder is missing, the rename fails by
    // itself.
    fs::rename(source, target, error);
    if (error) return failed("Can't rename", source, error.message());
    syncFolder(target.parent_path());
    return true;
}

bool Files::remove(const std::string& name) const {
    const auto path = stored(name);
    if (path.empty()) return false;
    std::error_code error;
    fs::remove_all(path, error);
    return !error || failed("Can't remove", path, error.message());
}

std::vector<std::string> Files::list(const std::string& folder) const {
    std::vector<std::string> names;
    std::error_code error;
    // A folder that is missing, or a name that leads outside, sets the error at once, and the list
    // stays empty.
    for (fs::recursive_directory_iterator next(folder.empty() ? writable_ : stored(folder), error), end;
         !error && next != end; next.increment(error)) {
        std::error_code ignored;
        // Relative to the writable folder, not to the one listed, so that the names fit the other
        // functions.
        if (next->is_regular_file(ignored))
            names.push_back(next->path().lexically_relative(writable_).string());
    }
    std::sort(names.begin(), names.end());
    return names;
}

std::optional<std::string> readFile(const fs::path& path) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rbe"), std::fclose);
    if (!file) return std::nullopt;
    std::string contents;
    std::array<char, 65536> block;
    while (const auto count = std::fread(block.data(), 1, block.size(), file.get())) {
        contents.append(block.data(), count);
    }
    // A count of 0 means the end or an error, and only this tells them apart. Half a file is not
    // handed out.
    if (std::ferror(file.get())) return std::nullopt;
    return contents;
}

bool writeFile(const fs::path& path, std::string_view contents, bool secret) {
    auto fresh = path;
    // In the same folder, and so on the same file system, where a rename replaces the old file in
    // one step.
    fresh += ".new";
    int error = writeWhole(fresh, contents, secret ? 0600 : 0644);
    // Only after the contents are synced: until this succeeds, the old file stands untouched.
    if (error == 0 && ::rename(fresh.c_str(), path.c_str()) != 0) error = errno;
    if (error != 0) {
        ::unlink(fresh.c_str());
        return failed("Can't write", path, std::strerror(error));
    }
    syncFolder(path.parent_path());
    return true;
}

void keepAside(const fs::path& path, std::string_view damage) {
    std::error_code error;
    fs::path aside;
    // Renaming would replace an earlier damaged file, so the first free number is taken: with
    // save.damaged1 there, the next is save.damaged2.
    for (int i = 1; aside.empty() || fs::exists(aside, error); ++i) {
        aside = path;
        aside += ".damaged" + std::to_string(i);
    }
    fs::rename(path, aside, error);
    logError(
        path.string() + " is damaged: " + std::string(damage) +
        (error ? ". It can't be kept: " + error.message() : ". It is kept as " + aside.filename().string()));
}

bool staysInside(std::string_view name) {
    if (name.empty() || name.front() == '/' || name.front() == '\\' || name.find('\0') != name.npos)
        return false;
    bool hasName = false;
    // Runs up to and including the size, as a last part may be empty; end + 1 then ends the loop.
    for (std::size_t start = 0; start <= name.size();) {
        const auto end = std::min(name.find_first_of("/\\", start), name.size());
        const auto part = name.substr(start, end - start);
        // Refused wherever it stands, even in "a/../b", which would end up inside.
        if (part == "..") return false;
        if (!part.empty() && part != ".") hasName = true;
        start = end + 1;
    }
    // "." or "./" would mean the folder itself, and removing that would take everything with it.
    return hasName;
}

}  // namespace engine
