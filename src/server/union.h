// Who belongs to which union, with which title. What unions do together stands in the files union_*.cpp.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/unions.h"
#include "server/player.h"

namespace server {

using UnionId = std::int64_t;

struct Union {
    UnionId id;
    int level;
    // The player's own, and since when.
    UnionTitle title;
    std::int64_t joined;

    // Leader and deputies look after the others.
    bool mayLead() const { return title < UnionTitle::member; }
};
// Nothing for a player who belongs to none.
std::optional<Union> unionOf(const Player& player);
// The same; and whoever isn't its leader or a deputy is refused.
std::optional<Union> unionLedBy(const Player& player);

// Nothing for a union that is no more.
std::optional<UnionRules> rulesOf(World& world, UnionId id);

// By title, then by how long they have been there.
std::vector<PlayerId> membersOf(World& world, UnionId id);
// What anybody may read of it; nothing when it is no more.
Value summaryOf(World& world, UnionId id);
// To all of them who play at the moment, also to whoever caused it.
void tellUnion(World& world, UnionId id, std::string_view message, const Value& fields);

// Led by its founder, who belongs to no other. Nothing when the name is taken.
std::optional<UnionId> foundUnion(const Player& founder, const std::string& name, const UnionRules& rules,
                                  const UnionBadge& badge, int level = 1);

enum class Joining { done, full, in_a_union, gone };
// Whoever asks has checked whether the player may.
Joining enter(const Player& player, UnionId id);
// A leader is followed by the highest title, then by who has been there longest. The last one closes the
// door: then there is no union any more, unless others still have a share in what it wins in a race.
void leave(const Player& player);
// Once the race is over.
void closeEmptyUnions(World& world);
// What stands on top of its chat, as it travels. An empty text takes it away.
void pinNotice(World& world, UnionId id, const std::string& notice);
// It came first, second or third in a race: 0, 1 or 2.
void winCup(World& world, UnionId id, int place);
// Only one leads. The one before becomes a member.
void giveTitle(const Player& member, UnionTitle title);

}  // namespace server
