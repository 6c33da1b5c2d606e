#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "data/map/ground.h"
#include "data/table.h"
#include "framework/serialize.h"
#include "net/frames.h"
#include "net/schema.h"
#include "patience.h"
#include "server/hospital.h"
#include "server/kept_hospitals.h"
#include "server/server.h"

// A game server of the test's own, whose clock the test turns, and games that play on it:
//
//     TestServer server;
//     TestGame anna(server), ben(server);
//     anna.logIn();
//     EXPECT_EQ(anna.ask("get_recruit", {{"id", 11000}}, "get_recruit_resp")["tmp_id"], Value("11000"));
//     server.pass(3600);
class TestServer {
 public:
    // In this folder, so that a second server can go on with it; without one, nothing is kept.
    explicit TestServer(const std::filesystem::path& data = {},
                        server::Database::Damaged damaged = server::Database::Damaged::refused)
        : TestServer(settings(data, damaged)) {}

    explicit TestServer(server::Settings settings) : running(protocol(), heardAt(std::move(settings))) {
        running.update(now);
    }

    void pass(double seconds) { running.update(now += seconds); }

    // The player as the server's own functions take one, to bring a hospital where the test begins:
    //     exchange(server.player(anna.player), {{Count::gems, 1000}}, Reason::granted);
    server::Player player(const std::string& id) {
        if (id.empty())
            throw std::logic_error("this game hasn't logged in: a guest's id has 16 letters or more");
        return {running.world(), std::stoll(id)};
    }

    static const Protocol& protocol() {
        static const Protocol loaded = [] {
            loadTables(std::filesystem::path(GAME_RESOURCES) / "data");
            return Protocol::load(GAME_RESOURCES).value();
        }();
        return loaded;
    }
    static const Tiles& ground() {
        protocol();  // the lands stand in the tables
        static const Tiles read = readGround(GAME_RESOURCES);
        return read;
    }

    // Where games come from that connect from now on.
    std::string from = "127.0.0.1";
    double now = 1'700'000'000;
    server::Server running;

 private:
    server::Settings heardAt(server::Settings settings) const {
        settings.from = &from;
        return settings;
    }
    static server::Settings settings(const std::filesystem::path& data, server::Database::Damaged damaged) {
        server::Settings settings;
        settings.data = data;
        settings.damaged = damaged;
        settings.ground = ground();
        settings.almanac = std::filesystem::path(GAME_RESOURCES) / "data/almanac.txt";
        settings.kept_hospitals = server::keptIn(GAME_RESOURCES);
        settings.seed = 1;
        return settings;
    }
};

// A game, as far as the wire knows it.
class TestGame {
 public:
    explicit TestGame(TestServer& server) : server_(server) { connect(); }

    void connect() {
        socket.connect("127.0.0.1", server_.running.port());
        reader_ = FrameReader(Sender::server);
        heard_.clear();
    }

    // As a guest with this id; the player's id is then in `player`.
    Value logIn(const std::string& id = "a guest's long id") {
        const Value answer =
            ask("login", {{"platform", 2}, {"id", id}, {"mac", id}, {"channel", "demo"}}, "login_response");
        player = answer["login_pid"].text();
        return answer;
    }

    // Comes to somebody's hospital, or home again.
    void visit(const std::string& owner) { ask("zone_all_unlock", {{"pid", owner}}, "zone_all_unlock_resp"); }

    void send(std::string_view request, const Value& fields = Value::table()) {
        const auto packed = TestServer::protocol().c2s.encode(
            request, fields,
            {.session = ++session_,
             .money = agreed.money,
             .gems = agreed.gems,
             .time = late ? static_cast<std::int64_t>(server_.now) - late : 0});
        ASSERT_TRUE(packed) << request;
        socket.send(frame(Sender::game, *packed).value());
    }

    // The fields of the next message with this name; those that came before it stay for later. The test fails
    // when none comes.
    Value wait(std::string_view message) {
        for (Patience patience; !patience.ends(server_.running.busy());) {
            for (auto heard = heard_.begin(); heard != heard_.end(); ++heard) {
                if (heard->first != message) continue;
                Value fields = std::move(heard->second);
                heard_.erase(heard);
                return fields;
            }
            if (closed()) break;
            listen();
        }
        ADD_FAILURE() << "no " << message << " has come";
        return {};
    }
    Value ask(std::string_view request, const Value& fields, std::string_view answer) {
        send(request, fields);
        return wait(answer);
    }

    // Whether such a message has come by the time when everything that was sent is answered.
    bool hears(std::string_view message) {
        ask("heartbeat", Value::table(), "heartbeat_resp");
        for (const auto& [name, fields] : heard_) {
            if (name == message) return true;
        }
        return false;
    }

    // Everything that has come by the time when all that was sent is answered, and that nobody waited for.
    std::deque<std::pair<std::string, Value>> hearAll() {
        ask("heartbeat", Value::table(), "heartbeat_resp");
        return std::exchange(heard_, {});
    }

    // What the game knows of its hospital: the whole record.
    Value record() {
        ask("heartbeat", Value::table(), "heartbeat_resp");
        std::erase_if(heard_, [](const auto& heard) { return heard.first == "home_main_info"; });
        return unserialize(ask("home_main", {{"hr", 1}}, "home_main_info")["rt"]);
    }

    // Makes a hospital what the test needs: give({{server::Count::level, 10}}).
    void give(const std::vector<server::Change>& changes) {
        server::exchange(server_.player(player), changes, server::Reason::granted);
    }

    // The server has ended the connection.
    bool closed() const { return socket.state() == engine::Socket::State::closed; }

    void listen() {
        server_.running.wait(0.001);
        server_.running.update(server_.now);
        socket.update();
        reader_.add(socket.receive());
        while (const auto packed = reader_.next()) {
            const auto received = TestServer::protocol().s2c.decode(*packed);
            ASSERT_TRUE(received);
            heard_.emplace_back(received->message->name, received->fields);
        }
    }

    std::string player;
    // To what the player agrees with each request.
    Price agreed = {1'000'000'000, 1'000'000'000};
    // How long ago, as it says, it has asked for what it sends: its connection has hung. An older game says
    // nothing.
    int late = 0;
    engine::Socket socket;

 private:
    TestServer& server_;
    FrameReader reader_{Sender::server};
    std::deque<std::pair<std::string, Value>> heard_;
    std::int64_t session_ = 0;
};
