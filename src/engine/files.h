#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// Gives the path of a file that the game names, or an empty one when there is none.
using FindFile = std::function<std::string(const std::string& name)>;

// The files that the game reads, and the one folder in which it writes. Names are relative, with "/" between
// folders; a name that leads outside ("/etc/passwd", "a/../../b") is the name of no file.
class Files {
 public:
    // Without a folder to write in, nothing is kept and every change below answers false.
    explicit Files(std::vector<std::filesystem::path> searchPaths, std::filesystem::path writable = {});

    // Reading. The search paths are looked through from front to back. In each, a name stands for any ending
    // of its kind: "img/gift.png" may lie there as gift.svg, "sound/door.mp3" as door.ogg. "res/" in front
    // says nothing. Gives the full path, or an empty text when there is none. Each name is looked for once:
    // what is packaged or downloaded stays as it is.
    std::string find(const std::string& name) const;
    bool exists(const std::string& name) const { return !find(name).empty(); }
    std::optional<std::string> read(const std::string& name) const;

    // Downloaded content goes in front of the packaged one.
    void addInFront(std::filesystem::path searchPath);
    // Only what was there from the start.
    void dropAdded();
    const std::vector<std::filesystem::path>& searchPaths() const { return searchPaths_; }

    // The writable folder; here a name stands for exactly that file. What the disk refuses is logged.
    //
    // Gives the full path, whether a file is there or not, and an empty one for a name that leads outside.
    std::filesystem::path stored(const std::string& name) const;
    // The file holds all of it or, whatever happens meanwhile, what it held before. Missing folders are made.
    bool write(const std::string& name, std::string_view contents) const;
    bool makeFolder(const std::string& name) const;
    // Replaces the target.
    bool rename(const std::string& from, const std::string& to) const;
    // A file, or a folder with everything in it. What is not there is removed already.
    bool remove(const std::string& name) const;
    // Every file in a folder and the folders in it, as names for the functions above, sorted. Without a name,
    // every file there is.
    std::vector<std::string> list(const std::string& folder) const;

 private:
    std::string lookFor(const std::string& name) const;

    std::vector<std::filesystem::path> searchPaths_;
    const std::vector<std::filesystem::path> packaged_ = searchPaths_;
    std::filesystem::path writable_;
    mutable std::unordered_map<std::string, std::string> found_;
};

// For whoever has a full path. A file is read whole or not at all.
std::optional<std::string> readFile(const std::filesystem::path& path);
// Written beside the old file, brought to the disk, then put in its place. `secret`: for this user alone.
bool writeFile(const std::filesystem::path& path, std::string_view contents, bool secret = false);
// Gives a damaged file another name, so that nothing written later destroys it; the log line says which.
void keepAside(const std::filesystem::path& path, std::string_view damage);
// Relative, and inside whatever folder it is joined to.
bool staysInside(std::string_view name);

}  // namespace engine
