#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "data/map/tiles.h"
#include "net/schema.h"
#include "server/aside.h"
#include "server/connections.h"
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
    // What a game must be, word for word, to play here.
    std::string app_version = "1.0";
    // For tests alone: the same chances each time.
    std::optional<std::uint64_t> seed = {};
    // For tests alone: the address of whoever connects, which else is their own.
    const std::string* from = nullptr;
    // The ground of every hospital before anything stands on it: readGround().
    Tiles ground = {};
    // Says what runs when, unless `data` has its own: res/data/almanac.txt. Without one, nothing ever does.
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
    Server(const Protocol& protocol, Settings settings);
    ~Server();

    std::uint16_t port() const { return connections_.port(); }
    // For whoever runs the server and changes something without being asked by a game.
    Player player(PlayerId id) { return {world_, id}; }
    // When the stored hospitals were last alive. A game whose clock runs fast goes on from there.
    std::int64_t livedUntil() const { return lived_until_; }

    // What it keeps, for whoever runs it: so a test gives its player a fortune.
    World& world() { return world_; }

    // Closed for maintenance: whoever plays reads so, and whoever comes, in the words of the notice if it has
    // any: its "content" in "cn" and "en".
    void setOpen(bool open, const Value& notice = {});

    // Answers what has arrived. `date` is in seconds since 1970.
    void update(double date);
    // Returns as soon as there is something to answer.
    void wait(double seconds) const;
    // False while what players do can't be stored, because the disk is full, say.
    bool stores() const { return stores_; }
    // Requests so far.
    std::size_t answered() const { return answered_; }
    // It works on what somebody has asked, which takes its time whatever the clock says.
    bool busy() const { return connections_.areAsking() || aside_.busy(); }

 private:
    // A request, or what follows from work beside the server.
    struct Task {
        Connection* asker;
        std::string packed;
        Aside::Then then;
    };

    void take(const Feature& feature);
    void start();

    void answerAll();
    // Adds what it begins to answer: when that can't be stored, each has to be answered again.
    void answerSome(std::vector<Task>& begun);
    void answerAlone(const Task& task);
    void answer(const Task& task);
    void answer(Connection& connection, const std::string& packed);
    void tellWhoIsThere();
    void deliver();
    void remember();

    const Schema& requests_;
    const Settings settings_;
    World world_;
    Occasions occasions_;
    Aside aside_;
    Connections connections_;

    // By the number of the request.
    std::unordered_map<int, const Handler*> handlers_;
    std::size_t answered_ = 0;
    // Requests that nobody answers yet, each logged once.
    std::set<int> unanswered_;

    double date_ = 0;
    std::int64_t lived_until_ = 0;
    bool started_ = false, stores_ = true;
};

}  // namespace server
