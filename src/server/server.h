#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "data/map/tiles.h"
#include "engine/socket.h"
#include "net/schema.h"
#include "server/aside.h"
#include "server/connection.h"
#include "server/feature.h"
#include "server/occasions.h"
#include "server/world.h"

namespace server {

struct Settings {
    // The folder where the players' hospitals are kept; without one they live as long as the server.
    std::filesystem::path data;
    Database::Damaged damaged = Database::Damaged::refused;
    // 0 takes a free one.
    std::uint16_t port = 0;
    std::size_t most_connections = 10'000;
    // In seconds. Whoever asks meanwhile waits for its end.
    double longest_round = 0.005;
    // Where it is reached: engine::SocketServer::listen() tells. Without one, only by this machine.
    std::string address = {};
    // What the app of a phone must be, word for word, to play here.
    std::string app_version = "1.0";
    // For tests alone: the same chances each time.
    std::optional<std::uint64_t> seed = {};
    // The ground of every hospital before anything stands on it: readGround().
    tiles ground = {};
    // The file that says what runs when: res/data/almanac.txt. Without one, nothing ever does.
    std::filesystem::path almanac = {};
    // What World says of them.
    std::filesystem::path kept_hospitals = {};
    int neighbours = 0;
    int first_level = 1;
};

// The game server. It never waits and has no clock of its own: whoever runs it says what time it is, so that
// a test or a fast game can let hours pass in no time. The tables of data/ must be loaded.
class Server {
 public:
    // Throws a std::runtime_error that says what is in the way: a port or a folder that is in use.
    Server(const proto& protocol, Settings settings);
    ~Server();

    std::uint16_t port() const { return sockets_.port(); }
    // For whoever runs the server and changes something without being asked by a game.
    Player player(PlayerId id) { return {world_, id}; }
    // When the stored hospitals were last alive. A game whose clock runs fast goes on from there.
    std::int64_t livedUntil() const { return lived_until_; }

    // What it keeps, for whoever runs it: so a test gives its player a fortune.
    World& world() { return world_; }

    // Answers what has arrived. `date` is in seconds since 1970.
    void update(double date);
    // Returns as soon as there is something to answer.
    void wait(double seconds) const;
    // False while what players do can't be stored, because the disk is full, say.
    bool stores() const { return stores_; }
    // Requests so far.
    std::size_t answered() const { return answered_; }
    // Something is under way that takes its time whatever the clock says.
    bool busy() const { return aside_.busy(); }

 private:
    // A request, or what follows from work beside the server.
    struct Task {
        ConnectionId asker;
        std::string packed;
        Aside::Then then;
    };

    void take(const Feature& feature);
    void start();

    void greet(ConnectionId id, const std::string& address);
    void hear(ConnectionId id, std::string_view bytes);
    void answerAll();
    // Adds what it begins to answer: when that can't be stored, each has to be answered again.
    void answerSome(std::vector<Task>& begun);
    std::optional<Task> nextOf(Origin& origin);
    void answerAlone(const Task& task);
    void answer(const Task& task);
    void answer(Connection& connection, const std::string& packed);
    // Nothing more is read of it, and nothing of what it has sent counts. The log says why, if there is a
    // reason.
    void turnAway(Connection& connection, std::string_view reason);
    // There are requests that can be answered at once.
    bool isAsked(const Connection& connection) const;
    void tellWhoIsThere();
    void deliver();
    void clear();
    // What connections have sent and not fetched is kept in memory, and that has an end.
    void weigh(Connection& connection);
    std::size_t kept() const { return weight_ + sockets_.unsent(); }
    void makeRoom();
    // All places are taken, and somebody knocks.
    void makePlace();
    std::optional<ConnectionId> whoGivesWay();
    void leave(Connection& connection);
    void remember();

    const Schema& requests_;
    const Settings settings_;
    World world_;
    Occasions occasions_;
    Aside aside_;
    engine::SocketServer sockets_;
    // By their addresses.
    std::unordered_map<std::string, Origin> origins_;
    // Those from which games are connected, by how many.
    std::set<std::pair<std::size_t, Origin*>> crowds_;
    std::unordered_map<ConnectionId, Connection> connections_;
    // Those that haven't logged in, as far as is known.
    std::set<ConnectionId> strangers_;
    // Of everything that connections have sent and that waits, in bytes.
    std::size_t weight_ = 0;

    // By the number of the request.
    std::unordered_map<int, const Handler*> handlers_;
    std::size_t answered_ = 0;
    // Requests that nobody answers yet, each logged once.
    std::set<int> unanswered_;

    // Those at which requests wait.
    std::vector<Origin*> asking_;
    // What the origin whose turn it was last had been served until then.
    double served_ = 0;
    // Closed, with requests that may still wait.
    std::vector<ConnectionId> gone_;
    double date_ = 0;
    // Seconds for which the server has listened: those that it slept through are nobody's silence.
    double listened_ = 0;
    double next_look_ = 0;
    std::int64_t lived_until_ = 0;
    bool started_ = false, stores_ = true;
};

}  // namespace server
