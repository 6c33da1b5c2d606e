#pragma once

#include <string>
#include <string_view>

#include "net/frames.h"
#include "server/aside.h"
#include "server/world.h"

namespace server {

// A game that is connected, logged in or not: what the requests of the login work with.
class Connection {
 public:
    Connection(World& world, Aside& aside, ConnectionId id) : world(world), id(id), aside_(aside) {}

    World& world;
    const ConnectionId id;

    void send(std::string_view message, const Value& fields = Value::table()) const;

    // From now on this game plays for the player, and on no other connection does anybody.
    void enter(PlayerId player);
    // 0 before the login, and when somebody else has taken over.
    PlayerId player() const;

    // The account that a device has logged in with for the first time, until its player has said which
    // hospital belongs to it.
    std::string unbound;

    // Has something slow done beside the server. What follows runs as a request of its own, if the game is
    // still there. While one is under way, or when a crowd waits already, further ones are dropped.
    void doAside(Aside::Work work);

 private:
    friend class Server;

    Aside& aside_;
    std::string address_;
    bool waits_for_aside_ = false;
    // It sent what is no message: nothing more of it is read.
    bool refused_ = false;
    PlayerId player_ = 0;
    FrameReader incoming_{Sender::game};
    // When the last request came: on the server's own count, and by date with how many may follow at once.
    double heard_ = 0;
    double asked_ = 0;
    double allowance_ = 0;
};

// Tells whoever plays for this player that somebody else does now, and disconnects them.
void pushOut(World& world, PlayerId player);

}  // namespace server
