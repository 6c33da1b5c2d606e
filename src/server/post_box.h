// Whoever runs the server writes to all players, gives them something, tells them something at once, or looks
// after one of them, with a document (docs/server.md).
// Only the server itself may touch its database: the document waits in a folder beside it until the server
// takes it out.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "framework/value.h"
#include "server/mail.h"
#include "server/system_rewards.h"

namespace server {

// Whom nobody wants to hear in the chat, and for how long.
struct Silence {
    PlayerId player;
    int hours;  // 0 lets them speak again
};

// Who may not log in, and reads why.
struct ShutOut {
    PlayerId player;
    int days;  // 0 lets them in again
    std::string reason;
};

// Nothing of the account stays.
struct Deletion {
    PlayerId player;
};

// For whoever has forgotten theirs: under the name that they log in with, and as it is stored.
struct NewPassword {
    std::string name, hash;
};

// What everybody who plays now reads at once.
struct Notice {
    Value fields;  // of notice_system
};

// Throws a std::invalid_argument that says what is wrong with the document. `now` is in seconds since 1970.
using Posted = std::variant<LetterToAll, GiftToAll, Silence, ShutOut, Deletion, NewPassword, Notice>;
Posted readLetter(std::string_view json, std::int64_t now);

// Puts the letter in this file into the box of the server whose data this is, and tells where it lies there.
// Root is the server's own user afterwards, and in that folder. Throws what readLetter throws.
std::filesystem::path postLetter(const std::filesystem::path& file, const std::filesystem::path& data);
// Why the server has refused it; nothing when it went out, or still waits.
std::optional<std::string> refusalOf(const std::filesystem::path& posted);

// Sends what lies in the box, each letter once. One that can't be read is put aside, and the log says why.
// False when they have to wait, because the disk is full, say.
bool emptyPostBox(World& world, const std::filesystem::path& data);

}  // namespace server
