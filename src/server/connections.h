// All games that are connected, by where they come from (origin.h). Whoever takes most gives way: of places,
// of memory, and of the server's time.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/socket.h"
#include "server/aside.h"
#include "server/connection.h"
#include "server/origin.h"
#include "server/world.h"

namespace server {

class Connections {
 public:
    // So many at once; Settings::from says what the last one is for.
    Connections(World& world, Aside& aside, std::size_t most, const std::string* from);

    // engine::SocketServer::listen() tells what an address can be.
    bool listen(std::uint16_t port, const std::string& address) { return sockets_.listen(port, address); }
    std::uint16_t port() const { return sockets_.port(); }
    // Returns as soon as something has arrived.
    void wait(double seconds) const;

    // While it is closed, those who are here read so and can't go on, and nobody logs in. All of them connect
    // anew once it is open again.
    void setOpen(bool open, const Value& words);
    bool isOpen() const { return is_open_; }
    // How a connection begins: whether the server is open, and for whom.
    void greet(const Connection& connection) const;

    // Takes in what has arrived, after so many more seconds.
    void hear(double passed);
    bool areAsking() const { return !asking_.empty(); }
    // The origins take turns by the time that their requests take, and so do the connections of each: a
    // crowd, or somebody who asks for much, holds up only itself. Ends after so many requests or seconds.
    using Answer = std::function<void(Connection&, std::string request)>;
    void takeTurns(std::size_t most, double seconds, const Answer& answer);
    // Whoever has asked enough is heard again when that is answered.
    void endTurns();

    // What it had done beside the server is ready. Null when it has gone meanwhile.
    Connection* backFromAside(ConnectionId id);

    void send(ConnectionId to, std::string_view frame) { sockets_.send(to, frame); }
    void close(ConnectionId id) { sockets_.close(id); }
    // Nothing more is read of it, and nothing of what it has sent counts. The log says why, if there is a
    // reason.
    void turnAway(Connection& connection, std::string_view reason);
    // Those for whose players somebody else plays by now.
    void turnAwayReplaced();

    // After the answers: those that have gone are forgotten, and what waits for all together has an end.
    void tidy();

 private:
    void welcome(ConnectionId id, const std::string& address);
    void read(ConnectionId id, std::string_view bytes);
    // There are requests that can be answered at once.
    bool isAsked(const Connection& connection) const;
    Connection* nextOf(Origin& origin);

    // What connections have sent and not fetched is kept in memory, and that has an end.
    void weigh(Connection& connection);
    std::size_t kept() const { return weight_ + sockets_.unsent(); }
    void makeRoom();
    // All places are taken, and somebody knocks.
    void makePlace();
    std::optional<ConnectionId> whoGivesWay();
    void leave(Connection& connection);

    World& world_;
    Aside& aside_;
    bool is_open_ = true;
    // Why it is closed, by language.
    Value words_;
    engine::SocketServer sockets_;
    // By their lines.
    std::unordered_map<std::string, Origin> origins_;
    // Those from which games are connected, by how many.
    std::set<std::pair<std::size_t, Origin*>> crowds_;
    std::unordered_map<ConnectionId, Connection> connections_;
    // Those that haven't logged in, as far as is known.
    std::set<ConnectionId> strangers_;
    // Of everything that connections have sent and that waits, in bytes.
    std::size_t weight_ = 0;

    // Those at which requests wait.
    std::vector<Origin*> asking_;
    // What the origin whose turn it was last had been served until then.
    double served_ = 0;
    // Closed, with requests that may still wait.
    std::vector<ConnectionId> gone_;
    // Seconds for which the server has listened: those that it slept through are nobody's silence.
    double listened_ = 0;
    double closed_since_ = 0;
    double next_look_ = 0;
};

}  // namespace server
