#pragma once

#include <array>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace engine {

// Where login tokens and the like are kept: an encrypted file, and beside it the key of this installation,
// both readable by this user alone. That protects them when the file is copied, backed up, indexed or sent in
// without its key. It doesn't protect them from someone who can read both files, nor from other programs of
// the same user.
class Secrets {
 public:
    // Without a file, they are kept until the program ends.
    explicit Secrets(std::filesystem::path file = {});
    ~Secrets();
    Secrets(const Secrets&) = delete;
    Secrets& operator=(const Secrets&) = delete;

    // Empty when there is none.
    std::string get(const std::string& name) const;
    // On the disk when it returns; false when it could not be written. An empty value removes it.
    bool set(const std::string& name, std::string_view value);

 private:
    bool loadKey(bool make);
    void load();
    bool save();

    std::filesystem::path file_;
    std::array<unsigned char, 32> key_{};
    bool hasKey_ = false;
    std::map<std::string, std::string> values_;
};

}  // namespace engine
