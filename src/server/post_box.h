// Whoever runs the server writes to all players, gives them something, tells them something at once, or
// silences one of them, with a document (docs/server.md).
// Only the server itself may touch its database: the document waits in a folder beside it until the server
// takes it out.
#pragma once

#include <filesystem>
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

// What everybody who plays now reads at once.
struct Notice {
    Value fields;  // of notice_system
};

// Throws a std::invalid_argument that says what is wrong with the document. `now` is in seconds since 1970.
std::variant<LetterToAll, GiftToAll, Silence, Notice> readLetter(std::string_view json, std::int64_t now);

// Puts the letter in this file into the box of the server whose data this is. Throws what readLetter throws.
void postLetter(const std::filesystem::path& file, const std::filesystem::path& data);

// Sends what lies in the box, each letter once. One that can't be read is put aside, and the log says why.
// False when they have to wait, because the disk is full, say.
bool emptyPostBox(World& world, const std::filesystem::path& data);

}  // namespace server
