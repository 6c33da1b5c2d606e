// The game server alone, with 1,000 players and 2,000 requests a second from this process: 99 of 100 answers
// must be here within 20 ms, and the server must stay under 200 MB.
#include "server/server.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <deque>
#include <string>
#include <thread>
#include <vector>

#include "engine/digest.h"
#include "engine/socket.h"
#include "figure.h"
#include "framework/serialize.h"
#include "net/frames.h"
#include "server/run.h"

namespace {

constexpr int players = 1000, requests_a_second = 2000, seconds = 20;
constexpr std::uint16_t port = 52799;

double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

struct Request {
    const char* name;
    const char* answer;
    Value fields;
};

class Player {
 public:
    explicit Player(const proto& protocol) : protocol_(&protocol) { socket_.connect("127.0.0.1", port); }

    void ask(const Request& request) {
        awaited_ = request.answer;
        asked_ = now();
        socket_.send(*frame(Sender::game, *protocol_->c2s.encode(request.name, request.fields, 1)));
    }
    // How long the answer took, in milliseconds, once it is there.
    std::optional<double> answered() {
        socket_.update();
        reader_.add(socket_.receive());
        while (const auto packed = reader_.next()) {
            const auto message = protocol_->s2c.decode(*packed);
            if (awaited_ == "get_recruitlist_resp") candidate_ = unserialize(message->fields["n_rt"])[1];
            if (awaited_ == "get_recruit_resp") member_ = message->fields["id"];
            if (message->message->name == awaited_) return (now() - asked_) * 1000;
        }
        return std::nullopt;
    }
    bool lost() const { return socket_.state() == engine::Socket::State::closed; }
    const Value& candidate() const { return candidate_; }
    const Value& member() const { return member_; }

 private:
    const proto* protocol_;
    engine::Socket socket_;
    FrameReader reader_{Sender::server};
    std::string awaited_;
    double asked_ = 0;
    Value candidate_, member_;
};

// Lets everybody ask one thing, at the given pace, and gives how long each answer took.
template <class Choose>
std::vector<double> play(std::vector<Player>& all, int requests, double pace, Choose choose) {
    std::vector<double> times;
    std::deque<Player*> free, waiting;
    for (Player& player : all) free.push_back(&player);
    const double start = now();
    for (int sent = 0; static_cast<int>(times.size()) < requests;) {
        while (sent < requests && !free.empty() && now() >= start + sent / pace) {
            free.front()->ask(choose(*free.front(), sent++));
            waiting.push_back(free.front());
            free.pop_front();
        }
        for (std::size_t left = waiting.size(); left > 0; --left) {
            Player* const player = waiting.front();
            waiting.pop_front();
            if (const auto time = player->answered()) {
                times.push_back(*time);
                free.push_back(player);
            } else if (player->lost()) {
                std::puts("the server has hung up");
                return {};
            } else {
                waiting.push_back(player);
            }
        }
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    std::ranges::sort(times);
    return times;
}

Request logIn(const Player&, int) {
    const std::string id = engine::randomHex(16);
    return {"login", "login_response", {{"platform", 2}, {"id", id}, {"mac", id}, {"channel", "demo"}}};
}

// What a hospital asks in a minute, but for what the simulation will report: half of it changes something.
Request anything(const Player& player, int turn) {
    switch (turn % 4) {
        case 0:
            return {"home_main", "home_main_info", {{"hr", 1}}};
        case 1:
            return {"heartbeat", "heartbeat_resp", Value::table()};
        default:
            return {"member_place_update",
                    "get_member_update_resp",
                    {{"mem_id", player.member()}, {"salary", 100}}};
    }
}

}  // namespace

int main() {
    const auto folder = std::filesystem::temp_directory_path() / ("hospital-" + engine::randomHex(8));
    const pid_t process = ::fork();
    if (process == 0) {
        server::run(GAME_RESOURCES, folder, port);
        return 0;
    }
    std::this_thread::sleep_for(std::chrono::seconds(1));
    const auto protocol = proto::load(GAME_RESOURCES);
    std::vector<Player> all;
    for (int i = 0; i < players; ++i) all.emplace_back(*protocol);

    play(all, players, 2000, logIn);
    play(all, players, 2000, [](const Player&, int) {
        return Request{"get_recruitlist", "get_recruitlist_resp", Value::table()};
    });
    play(all, players, 2000, [](const Player& player, int) {
        return Request{"get_recruit", "get_recruit_resp", {{"id", player.candidate()}}};
    });
    const auto times = play(all, requests_a_second * seconds, requests_a_second, anything);
    const double memory = megabytes("VmHWM:", std::to_string(process));
    ::kill(process, SIGTERM);
    ::waitpid(process, nullptr, 0);
    std::filesystem::remove_all(folder);
    if (times.empty()) return 1;
    figure("1,000 players, 2,000 requests a second: half within", times[times.size() / 2], "ms");
    figure("  99 of 100 within", times[times.size() * 99 / 100], "ms", 20);
    figure("  the slowest", times.back(), "ms");
    figure("  the server's memory", memory, "MB", 200);
    return missedMarks();
}
