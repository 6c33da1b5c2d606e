// One line of the chat, as the game shows it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "data/chat_rules.h"
#include "data/unions.h"
#include "framework/value.h"

enum class ChatChannel { world = 1, members };

struct ChatLine {
    using Kind = ChatKind;
    Kind kind = Kind::text;
    std::int64_t time = 0;  // by the server's clock

    // Who said it. Nobody, for the first two kinds.
    std::string pid = {}, name = {};
    int level = 0;
    bool isOwn() const;
    // Their union, in what is said to the world.
    struct Home {
        std::string id, name;
        UnionBadge badge;
    };
    std::optional<Home> home = {};

    // As it was said: an emoji has its number, a card what stands on it.
    std::string text = {};
    // Or one of the game's texts, said by somebody of the town, and what fills its gap.
    int words = 0;
    std::string about = {};
    std::string shownText() const;
    // The emoji, the achievement, the medal, or the patient's model.
    int what = 0;
    // When the achievement was completed, if it was.
    std::string date = {};
    // What the medal is worth.
    int points = 0, rank = 0;
    // Of a patient: the offer, the affixes as it holds them, and which of those who look alike it is.
    std::string offer = {}, affixes = {};
    int face = 0;
    // Nobody can take them in any more.
    bool isTooLate() const;
};

// Nothing for a record that can't be shown.
std::optional<ChatLine> readChatLine(const Value& record, std::int64_t time);
