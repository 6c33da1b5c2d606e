#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "net/frames.h"
#include "server/world.h"

namespace server {

// A game that is connected, logged in or not.
class Connection {
 public:
    Connection(World& world, ConnectionId id) : world(world), id(id) {}

    World& world;
    const ConnectionId id;

    void send(std::string_view message, const Value& fields = Value::table()) const;
    // From now on this game plays for the player. Whoever did so until now is told, and disconnected.
    void enter(PlayerId player);
    // 0 before the login.
    PlayerId player() const { return player_; }

 private:
    friend class Server;

    PlayerId player_ = 0;
    FrameReader incoming_{Sender::game};
    // When the game was last heard, and how many requests it may send at once.
    double heard_ = 0;
    double allowance_ = 0;
};

}  // namespace server
