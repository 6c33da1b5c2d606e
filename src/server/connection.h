#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

#include "net/frames.h"
#include "server/allowance.h"
#include "server/aside.h"
#include "server/origin.h"
#include "server/world.h"

namespace server {

// A game that is connected, logged in or not: what the requests of the login work with.
class Connection {
 public:
    Connection(World& world, Aside& aside, Origin& origin, ConnectionId id)
        : world(world), id(id), origin(origin), aside_(aside) {}

    World& world;
    const ConnectionId id;
    Origin& origin;

    void send(std::string_view message, const Value& fields = Value::table()) const;

    // From now on this game plays for the player, and on no other connection does anybody.
    void enter(PlayerId player);
    // 0 before the login, and when somebody else has taken over.
    PlayerId player() const;

    // The account that a device has logged in with for the first time, until its player has said which
    // hospital belongs to it.
    std::string unbound;

    // Nothing more of it is answered.
    bool isTurnedAway() const { return turned_away_; }

    // Has something slow done beside the server, one thing at a time, for whoever wants to enter this
    // account, or with 0 a new one. What follows runs as a request of its own, if the game is still there.
    void doAside(std::int64_t account, Aside::Work work);
    // The answer to it is that to whatever else would have to wait.
    bool waitsForAside() const { return waits_for_aside_; }
    // False when too many from the same origin wait for the same: say so.
    bool mayDoAside(std::int64_t account) const { return aside_.hasRoom(origin.line, account); }

 private:
    friend class Connections;

    Aside& aside_;
    bool waits_for_aside_ = false;
    PlayerId player_ = 0;
    // The socket is gone; what was asked before is still answered.
    bool gone_ = false;
    bool turned_away_ = false;
    FrameReader incoming_{Sender::game};
    std::deque<std::string> requests_;
    std::size_t bytes_asked_ = 0;
    // What it has sent and the server still keeps, as it counts in the sum of all.
    std::size_t weight_ = 0;
    // More than any hospital needs: one that is rearranged tells where each plant stands, and there is room
    // for a thousand.
    Allowance asking_{2000, 50};
    // For how many seconds the server has worked for it.
    double served_ = 0;
    // When it came, and when its last request did, on the server's own count.
    double came_ = 0, heard_ = 0;
};

// Tells whoever plays for this player that somebody else does now, and disconnects them.
void pushOut(World& world, PlayerId player);

}  // namespace server
