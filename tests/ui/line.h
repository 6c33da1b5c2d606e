#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/socket.h"

// What lies between a game and its server. A test makes it slow, or lets it hang: then nothing comes through
// in either direction, until all of it does at once. A game that has connected anew doesn't stop what its
// last connection still holds.
class Line {
 public:
    explicit Line(std::uint16_t server) : server_(server) { games_.listen(0); }

    std::uint16_t port() const { return games_.port(); }
    // For how long everything is on its way, in each direction.
    double delay = 0;
    // What a game hears in place of what its server has said.
    std::function<std::string(engine::SocketServer::Id, std::string)> retell;

    // The connections that stand now.
    void hang() {
        for (auto& [id, connection] : connections_) connection.hangs = true;
    }
    void goOn() {
        for (auto& [id, connection] : connections_) connection.hangs = false;
    }
    // What hangs is lost.
    void cut() {
        for (auto& [id, connection] : connections_) games_.drop(id);
        connections_.clear();
    }

    void update(double now) {
        now_ = now;
        games_.update(now);
        for (auto next = connections_.begin(); next != connections_.end();) {
            const auto here = next++;
            auto& [id, connection] = *here;
            connection.server.update();
            if (std::string said = connection.server.receive(); !said.empty())
                connection.answered.push_back({now, retell ? retell(id, std::move(said)) : std::move(said)});
            if (connection.hangs) continue;
            pass(connection.asked, [&](std::string_view bytes) { connection.server.send(bytes); });
            pass(connection.answered, [&](std::string_view bytes) { games_.send(id, bytes); });
            const bool is_over = connection.game_has_gone
                                     ? connection.asked.empty()
                                     : connection.server.state() == engine::Socket::State::closed &&
                                           connection.answered.empty();
            if (!is_over) continue;
            games_.close(id);
            connections_.erase(here);
        }
    }

 private:
    struct Piece {
        double sent;
        std::string bytes;
    };
    struct Connection {
        engine::Socket server = {};
        std::deque<Piece> asked = {}, answered = {};
        bool hangs = false, game_has_gone = false;
    };
    template <class Send>
    void pass(std::deque<Piece>& pieces, const Send& send) const {
        for (; !pieces.empty() && pieces.front().sent + delay <= now_; pieces.pop_front())
            send(pieces.front().bytes);
    }

    std::uint16_t server_;
    double now_ = 0;
    std::map<engine::SocketServer::Id, Connection> connections_;
    engine::SocketServer games_{{
        .connected = [this](auto id,
                            const std::string&) { connections_[id].server.connect("127.0.0.1", server_); },
        .received =
            [this](auto id, std::string_view bytes) {
                connections_.at(id).asked.push_back({now_, std::string(bytes)});
            },
        .closed =
            [this](auto id) {
                const auto found = connections_.find(id);
                if (found != connections_.end()) found->second.game_has_gone = true;
            },
    }};
};
