// The mailbox in front of each hospital: letters wait there until the player has taken what is in them.
#pragma once

#include <cstdint>
#include <string>

#include "server/player.h"

namespace server {

struct Letter {
    // What it says: a row of res/data/system_reward.tsv.
    int words;
    // What is enclosed, by its item id (data/letters.h tells what can be); 0 for nothing.
    int item = 0;
    int number = 0;
    // Whom or what it is about, where its words leave room for a name.
    std::string about = {};
};

// For whatever a feature has for a player who may not be there.
void sendLetter(const Player& player, const Letter& letter);
// Whether one with these words still waits to be read.
bool hasUnread(const Player& player, int words);

// With words of its own, in two languages.
struct LetterToAll {
    std::string title_cn, text_cn, title_en, text_en;
    int item = 0;
    int number = 0;
    std::int64_t ends = 0;
};

// Whoever plays before it ends finds it in the mailbox, and takes what is in it once.
void sendLetterToAll(World& world, const LetterToAll& letter);

}  // namespace server
