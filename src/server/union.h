// Who belongs to which union, with which title. What unions do together stands in the files union_*.cpp.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "server/player.h"

namespace server {

using UnionId = std::int64_t;

// The smaller the number, the higher the title.
enum class Title { leader = 1, deputy, member };

struct Union {
    UnionId id;
    int level;
    // The player's own, and since when.
    Title title;
    std::int64_t joined;

    // Leader and deputies look after the others.
    bool mayLead() const { return title < Title::member; }
};
// Nothing for a player who belongs to none.
std::optional<Union> unionOf(const Player& player);

// By title, then by how long they have been there.
std::vector<Player> membersOf(World& world, UnionId id);
// To all of them who play at the moment, also to whoever caused it.
void tellUnion(World& world, UnionId id, std::string_view message, const Value& fields);

inline constexpr int most_members = 30;
// A union's own limit counts from this hospital level on.
inline constexpr int lowest_level = 15;
enum class Joining { done, full, in_a_union, gone };
// Whoever asks has checked whether the player may.
Joining enter(const Player& player, UnionId id);
// A leader is followed by the highest title, then by who has been there longest. The last one closes the
// door: then there is no union any more.
void leave(const Player& player);
// Only one leads. The one before becomes a member.
void giveTitle(const Player& member, Title title);

}  // namespace server
