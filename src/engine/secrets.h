#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "engine/entries.h"

namespace engine {

// Where login tokens and the like are kept: an encrypted file, and beside it the key of this installation,
// both readable by this user alone. That protects them when the file is copied, backed up, indexed or sent in
// without its key. It doesn't protect them from someone who can read both files, nor from other programs of
// the same user.
//
// There are two copies, each with a key: who a guest is stands nowhere else, and one bad byte must not take
// the hospital away.
class Secrets {
 public:
    // Without a file, they are kept until the program ends.
    explicit Secrets(std::filesystem::path file = {});

    // Empty when there is none.
    std::string get(const std::string& name) const;
    // On the disk when it returns; false when it could not be written. An empty value removes it.
    bool set(const std::string& name, std::string_view value);

 private:
    void load();
    bool save() const;

    std::filesystem::path file_;
    Entries values_;
};

}  // namespace engine
