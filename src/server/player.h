#pragma once

#include <optional>
#include <string_view>

#include "data/day.h"
#include "server/world.h"

namespace server {

// Of hospitals that the server leads.
constexpr std::int64_t nobodys_account = -1;

// A player, as the handlers see them: the one who asks, or anybody else whom a request touches. Cheap to make
// and to copy; nothing of the player is loaded before somebody asks for it.
class Player {
 public:
    Player(World& world, PlayerId id) : Player(world, id, world.now) {}
    // As it was at that time.
    Player(World& world, PlayerId id, std::int64_t now) : Player(world, id, now, now) {}
    Player(World& world, PlayerId id, std::int64_t now, std::int64_t done)
        : id(id), world(world), database(world.database), now(now), done(done) {}

    const PlayerId id;
    World& world;
    Database& database;
    // The server's time in whole seconds since 1970. A countdown is stored as the time at which it ends.
    const std::int64_t now;
    // When the player did what is being answered, which may have been on its way for a while. What has an end
    // asks whether it was done by then. Nothing is stored by this time: it goes back.
    const std::int64_t done;
    // Counted since 1970 as well, for what starts afresh with each day. Whoever plays is in the day until
    // their game has told of all of it, so that nothing counts for the next one because it is heard late.
    std::int64_t today() const;
    int secondsToNextDay() const;

    // To this player's game, if it is connected. It leaves when everything that the request changed is
    // stored, and in the order of the calls.
    void send(std::string_view message, const Value& fields = Value::table(), std::int64_t number = 0) const;
    bool online() const;

    // Whom they log in as, who may have several hospitals.
    std::int64_t account() const;

    // Whoever has the id that a request names, or nobody. What is read of others may be shown; only a feature
    // that players share (a union, a letter) changes anything of theirs.
    std::optional<Player> find(const Value& id) const;

    // Whose hospital the player sees: their own, or another one that they visit. Whatever is shown of a
    // hospital or done in it is about this one, whoever a request names.
    Player onShow() const;
    void lookAt(const Player& owner) const;
};

// The server leads it itself, as one of the town.
bool isNeighbour(const Player& player);

}  // namespace server
