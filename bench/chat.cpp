// How soon a line that somebody says to the world has reached everybody, and what it costs the server.
#include <algorithm>
#include <chrono>
#include <deque>
#include <string>
#include <vector>

#include "data/map/ground.h"
#include "data/table.h"
#include "engine/socket.h"
#include "figure.h"
#include "framework/serialize.h"
#include "net/frames.h"
#include "server/hospital.h"
#include "server/server.h"

namespace {

// Runs a server and 1,000 players in a single thread, so nothing moves unless the server is
// updated and the players are asked in turn. Each player logs in and is brought to level 9; then
// 60 lines are spoken, one after the other, and each is followed until everybody has read it. Wall
// time gives the delay of a line, while processor time, taken around the server's update alone,
// gives its cost.
constexpr int players = 1000, lines = 60;
constexpr double patience = 10'000;  // in milliseconds

// One of the players, in the same thread as the server.
class Player {
 public:
    Player(const Protocol& protocol, std::uint16_t port) : protocol_(&protocol) {
        socket_.connect("127.0.0.1", port);
    }

    void send(const char* request, const Value& fields) {
        socket_.send(*frame(Sender::game, *protocol_->c2s.encode(request, fields, {.session = 1})));
    }
    // Whether that has come by now.
    bool hears(std::string_view message) {
        socket_.update();
        reader_.add(socket_.receive());
        bool heard = false;
        // Goes on after a match, since stopping early would leave packets for the next call.
        // Whatever else comes is dropped, so a message must be asked for before another wait reads
        // past it.
        while (const auto packed = reader_.next()) {
            const auto came = protocol_->s2c.decode(*packed);
            if (came->fields["login_pid"].exists()) id = came->fields["login_pid"].text();
            heard = heard || came->message->name == message;
        }
        return heard;
    }

    std::string id;

 private:
    const Protocol* protocol_;
    engine::Socket socket_;
    FrameReader reader_{Sender::server};
};

}  // namespace

int main(int, char**) {
    loadTables(std::filesystem::path(GAME_RESOURCES) / "data");
    const auto protocol = Protocol::load(GAME_RESOURCES);
    server::Settings settings;
    settings.ground = readGround(GAME_RESOURCES);
    server::Server server(*protocol, std::move(settings));
    double date = 1'700'000'000, served = 0, serving = 0;
    const auto serve = [&] {
        // Only the update lies between the two readings; what the players spend on decoding isn't
        // charged to the server.
        const double before = processorSeconds();
        server.update(date);
        served += processorSeconds() - before;
    };

    // A deque leaves its elements where they are when it grows at the end, so references to
    // players stay good.
    std::deque<Player> all;
    for (int i = 0; i < players; ++i) {
        Player& player = all.emplace_back(*protocol, server.port());
        const std::string id = "the long id of player " + std::to_string(i);
        player.send("login", {{"platform", 2}, {"id", id}, {"mac", id}, {"channel", "demo"}});
        while (!player.hears("login_response")) serve();
        const server::Player known = server.player(std::stoll(player.id));
        exchange(known, {{server::Count::level, 9}}, server::Reason::granted);
        // Who is new isn't heard yet.
        known.database.run("INSERT INTO played VALUES (?, 5, 0)", known.id);
    }

    // Whether it has reached everybody.
    const auto reachesAll = [&](std::string_view message) {
        const auto start = Stopwatch::now();
        std::vector<Player*> waiting;
        for (Player& player : all) waiting.push_back(&player);
        while (!waiting.empty() && milliseconds(start) < patience) {
            serve();
            // Whoever has heard it is no longer asked, and the rest get another turn after the
            // next update. When patience runs out somebody is still in the list, and the result is
            // false.
            std::erase_if(waiting, [&](Player* player) { return player->hears(message); });
        }
        return waiting.empty();
    };

    std::vector<double> times;
    for (int line = 0; line < lines; ++line) {
        // All come from one address, which speaks only now and then.
        date += 6;
        for (Player& player : all) player.send("heartbeat", Value::table());
        require(reachesAll("heartbeat_resp"), "a player has gone");
        // Set back after the heartbeats, so that their cost isn't counted with that of the line.
        served = 0;
        const auto start = Stopwatch::now();
        // Another player speaks each time, the first 60 in order, so there must be at least as
        // many players as lines.
        all[static_cast<std::size_t>(line)].send(
            "chat_send_world",
            {{"msg", serialize({{"tp", 10}, {"msg", "Good morning, everybody, who has a free bed?"}})}});
        if (!reachesAll("recv_msg_in_world")) {
            fault("a line hasn't reached everybody");
            return verdict();
        }
        times.push_back(milliseconds(start));
        serving += served;
    }
    std::ranges::sort(times);
    // The median: of 60 sorted times this is the one at index 30, the upper of the two in the
    // middle.
    figure("A line to the world has reached 1,000 players, who read it, after", times[times.size() / 2], "ms",
           50);
    constexpr double lines_a_minute = 200;
    // With 0.003 s of processor time for a line, 200 lines need 0.6 s of each 60 s, which is 1 %.
    figure("  share of a core for 200 such lines a minute", serving / lines * lines_a_minute / 60 * 100, "%",
           5);
    return verdict();
}
