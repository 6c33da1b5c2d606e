#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "data/map/tiles.h"
#include "data/prices.h"
#include "engine/socket.h"
#include "framework/value.h"
#include "net/schema.h"
#include "server/allowance.h"
#include "server/almanac.h"
#include "server/chance.h"
#include "server/database.h"

namespace server {

enum class Why : int;
class Origin;
using PlayerId = std::int64_t;
using ConnectionId = engine::SocketServer::Id;

// What all handlers share: what is stored, what time it is, who is online, and the messages that wait until
// the changes which they tell of are stored.
class World {
 public:
    World(const Schema& messages, const std::filesystem::path& file, Database::Damaged damaged,
          std::optional<std::uint64_t> seed, Tiles ground)
        : database(file, damaged), random(seed), ground(std::move(ground)), messages_(messages) {}

    Database database;
    Chance random;
    // Of every hospital, before anything stands on it; all lands are locked.
    const Tiles ground;
    // What a game must be, word for word, to play here.
    std::string app_version;
    // Where kept_hospitals.h finds them, how many neighbours live in them, and the level of the one in which
    // a new player begins: tests skip the first evenings.
    std::filesystem::path kept_hospitals;
    int neighbours = 0;
    int first_level = 1;
    // Whole seconds since 1970, the same for a whole request.
    std::int64_t now = 0;
    // What runs when, for everybody.
    Almanac almanac;
    // Everybody who plays: on which connection, and whose hospital their game shows. Features hear who comes
    // and goes.
    struct Game {
        ConnectionId connection;
        Origin& origin;
        PlayerId on_show;
        std::int64_t came;
        std::int64_t heard;  // last of it, by now
        // The last time that nothing came of it, for longer than anything is on its way: the connection hung,
        // or was lost and replaced.
        struct {
            std::int64_t since, until;
        } silence;
        // It is heard in the order in which it speaks: of everything until then it has told. Nothing before
        // it speaks, unless an earlier connection has told of something.
        std::optional<std::int64_t> told = {};
    };
    static constexpr std::int64_t longest_way = 10;
    std::map<PlayerId, Game> online;
    void enter(PlayerId player, ConnectionId connection, Origin& origin);
    // Answers when that was done.
    std::int64_t hear(PlayerId player, const Schema::Received& request);
    void leave(PlayerId player);

    // While a request is answered: what its player has agreed to pay for it, less what has been taken.
    std::optional<Price> agreed;
    // Why it isn't done: why.h.
    std::optional<Why> refused;

    // With a number, the game says that it was heard: until_heard.h.
    void send(ConnectionId to, std::string_view message, const Value& fields, std::int64_t number = 0);
    // To all of a group who play: a union, say, or a chat. Players of a group are the rows of its feature.
    void sendTo(std::span<const PlayerId> group, std::string_view message, const Value& fields);
    void sendToAll(std::string_view message, const Value& fields);
    // After what was sent to it before.
    void close(ConnectionId connection);

    // Does it in a transaction of its own: when it fails, the log says so, and nothing of it has happened.
    void attempt(const std::string& what, const std::function<void()>& work);
    // In the log. Nobody fills the disk with that: it takes so many lines, and then one a second.
    void complain(std::string_view reason);

    // What has been sent since then tells of something that has not happened after all.
    std::size_t sent() const { return outbox_.size(); }
    void takeBack(std::size_t sent) { outbox_.resize(sent); }

 private:
    friend class Server;

    static constexpr ConnectionId everybody = 0;
    struct Letter {
        ConnectionId to;
        std::string frame;  // empty: nothing more, and the connection ends
    };

    std::optional<std::string> framed(std::string_view message, const Value& fields,
                                      std::int64_t number = 0) const;

    const Schema& messages_;
    Allowance complaints_{100, 1};
    std::vector<Letter> outbox_;
    // What no feature has heard of yet.
    struct Move {
        PlayerId player;
        bool came;
        std::int64_t when;
    };
    std::vector<Move> moves_;
};

}  // namespace server
