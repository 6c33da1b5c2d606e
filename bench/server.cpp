// The game server alone, with players from this process: how long they wait, how long its log grows when they
// ask as fast as they can, and what it keeps when 10,000 connections mean no good.
#include "server/server.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <deque>
#include <functional>
#include <stdexcept>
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

constexpr int players = 1000, requests_a_second = 2000, seconds = 20, seconds_at_full_load = 60;
// One of its own, below those that systems lend to whoever connects. The web has the next one.
const std::uint16_t port = static_cast<std::uint16_t>(20000 + ::getpid() % 5000 * 2);

// From the steady clock, so that setting the system's time cannot spoil a measurement.
double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// In a process of its own.
class OwnServer {
 public:
    // The child becomes the server and leaves through _exit, so that it never runs on into the
    // benchmark or cleans up what belongs to the parent. Whether it had faults is known in that
    // process alone, and its exit code is what carries the news over. The parent waits until
    // somebody answers at the port.
    OwnServer() : process_(::fork()) {
        if (process_ == 0) {
            server::run(GAME_RESOURCES, folder_, port, {}, 0);
            ::_exit(findings().faults > 0);
        }
        while (!listens()) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    // The exit code is 0 only if the server ended by itself and without faults; being killed by a
    // signal gives another result. The folder goes last, when the server has let go of it.
    ~OwnServer() {
        ::kill(process_, SIGTERM);
        int result = 0;
        ::waitpid(process_, &result, 0);
        require(result == 0, "the server had a fault");
        std::filesystem::remove_all(folder_);
    }

    // VmHWM is the most memory the process has ever held, so a short peak still shows after it has
    // been given back.
    double memory() const { return megabytes("VmHWM:", std::to_string(process_)); }
    // The size of the write-ahead log in megabytes, or 0 while there is no such file: with the
    // error code, file_size does not throw.
    double log() const {
        std::error_code none;
        const auto size = std::filesystem::file_size(folder_ / "hospitals.db-wal", none);
        return none ? 0 : static_cast<double>(size) / (1 << 20);
    }

 private:
    // A trial connection, which is dropped again as soon as its outcome is known.
    static bool listens() {
        engine::Socket knock;
        knock.connect("127.0.0.1", port);
        while (knock.state() == engine::Socket::State::connecting) knock.update();
        return knock.state() == engine::Socket::State::connected;
    }

    // Must stay before process_. Members are made in the order of their declaration, and the fork
    // has to come after the name is drawn, or parent and child would each have a folder of their
    // own.
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("hospital-" + engine::randomHex(8));
    const pid_t process_;
};

struct Request {
    // Only pointed to, so names and answers should be literals or something else that outlives the
    // request.
    const char* name;
    // Many reports have none: then a heartbeat behind them tells when they are done with.
    const char* answer;
    Value fields;
};

// What every player has: somebody who works there, and where it stands.
struct Workplace {
    int type;
    const char* staff;
    int x, y;
};
// The order counts: the same index is used for the members and rooms of each player, and the
// requests below ask for 0, 1 and 2 by number.
constexpr Workplace workplaces[] = {{99, "n_rt", 18, 46}, {100, "d_rt", 18, 22}, {200, "n_rt", 30, 22}};
constexpr int first_disease = 200006;

class Player {
 public:
    // The connection is just begun here and moves on with each call of answered().
    explicit Player(const Protocol& protocol) : protocol_(&protocol) { socket_.connect("127.0.0.1", port); }

    void ask(const Request& request) {
        // There is room for one open question. A player may ask again only after answered() has
        // given a time, or the earlier question's time is lost.
        awaited_ = request.answer ? request.answer : "heartbeat_resp";
        asked_ = now();
        send(request);
        if (!request.answer) send({"heartbeat", nullptr, Value::table()});
    }
    // How long the answer took, in milliseconds, once it is there.
    std::optional<double> answered() {
        // Never waits: it takes what has arrived and returns nothing until the awaited message is
        // complete.
        socket_.update();
        reader_.add(socket_.receive());
        while (const auto packed = reader_.next()) {
            const auto message = protocol_->s2c.decode(*packed);
            const std::string& name = message->message->name;
            // Noted before the name is compared with the awaited one, because these messages are
            // often the awaited ones themselves. Members and rooms are added in the order of their
            // answers, which is what lets both lists share an index.
            if (name == "get_recruitlist_resp") applicants = message->fields;
            if (name == "get_recruit_resp") members.push_back(message->fields["id"]);
            if (name == "build_create_resp") rooms.push_back(message->fields["id"]);
            if (name == "home_main_info") hospital = message->fields["rt"];
            // What came in behind the answer stays in the reader for the next call.
            if (name == awaited_) return (now() - asked_) * 1000;
        }
        return std::nullopt;
    }
    // A closed socket will bring no more answers, so play() has to give up on it.
    bool lost() const { return socket_.state() == engine::Socket::State::closed; }

    Value applicants, hospital;
    std::vector<Value> members, rooms;
    int turn = 0;

 private:
    void send(const Request& request) {
        // Agrees to whatever it costs.
        const Heading heading{.session = 1, .money = 1'000'000, .gems = 1'000};
        socket_.send(*frame(Sender::game, *protocol_->c2s.encode(request.name, request.fields, heading)));
    }

    const Protocol* protocol_;
    engine::Socket socket_;
    FrameReader reader_{Sender::server};
    std::string awaited_;
    double asked_ = 0;
};

// Lets everybody ask one thing, at the given pace, and gives how long each answer took.
template <class Choose>
std::vector<double> play(std::vector<Player>& all, int requests, double pace, Choose choose) {
    std::vector<double> times;
    // Both are queues, and whoever is done goes to the back. So the first 1,000 requests go to
    // 1,000 different players, and a round of as many requests as players asks everybody exactly
    // once. The callers rely on this.
    std::deque<Player*> free, waiting;
    // The queues point into the vector, which therefore must not grow or shrink while this runs.
    for (Player& player : all) free.push_back(&player);
    const double start = now();
    // Runs until every answer is in, not just until every request is out.
    for (int sent = 0; static_cast<int>(times.size()) < requests;) {
        // Request number n is due n / pace seconds after the start: at 2,000 a second, number 500
        // after a quarter of a second. If nobody is free by then it goes out later, and those
        // overdue follow in a burst as players come back.
        while (sent < requests && !free.empty() && now() >= start + sent / pace) {
            free.front()->ask(choose(*free.front()));
            ++sent;
            waiting.push_back(free.front());
            free.pop_front();
        }
        // The count is fixed before the loop, since players without an answer go to the back of
        // the same queue. So everybody is looked at once a round.
        for (std::size_t left = waiting.size(); left > 0; --left) {
            Player* const player = waiting.front();
            waiting.pop_front();
            if (const auto time = player->answered()) {
                times.push_back(*time);
                free.push_back(player);
            } else if (player->lost()) {
                // Without this the loop would wait for ever for an answer that cannot come.
                throw std::runtime_error("the server has hung up");
            } else {
                waiting.push_back(player);
            }
        }
        // Leaves the processor to the server for a moment. A measured time can be longer than the
        // true one by about this pause and the round that follows.
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    // In rising order, as the callers read the median, the 99th of 100 and the slowest by index.
    std::ranges::sort(times);
    return times;
}

Request logIn(const Player&) {
    // A fresh id for each login, so that no two connections come in as the same player.
    const std::string id = engine::randomHex(16);
    return {"login", "login_response", {{"platform", 2}, {"id", id}, {"mac", id}, {"channel", "demo"}}};
}

// Everybody hires, builds and opens.
void furnish(std::vector<Player>& all) {
    // As many requests as players, so everybody has one turn, and a step begins only when all
    // answers to the last are in. At 2,000 a second it takes at least about half a second.
    const auto everybody = [&](auto choose) { play(all, players, 2000, choose); };
    everybody([](const Player&) {
        return Request{"get_recruitlist", "get_recruitlist_resp", Value::table()};
    });
    for (std::size_t place = 0; place < std::size(workplaces); ++place) {
        const Workplace& work = workplaces[place];
        everybody([&](const Player& player) {
            const Value applicants = unserialize(player.applicants[work.staff]);
            return Request{
                "get_recruit", "get_recruit_resp", {{"id", applicants[1. + static_cast<double>(place)]}}};
        });
        everybody([&](const Player&) {
            return Request{"build_create",
                           "build_create_resp",
                           {{"tp", std::to_string(work.type)},
                            {"x", std::to_string(work.x)},
                            {"y", std::to_string(work.y)},
                            {"dr", "f"}}};
        });
        // The id of the room is known only from the answer to the step before, so these two cannot
        // change places.
        everybody([&](const Player& player) {
            return Request{"build_killcd", "build_killcd_resp", {{"id", player.rooms[place]}}};
        });
        // Needs both the member and the room of this place, hence the last step.
        everybody([&](const Player& player) {
            return Request{"member_place_update",
                           nullptr,
                           {{"mem_id", player.members[place]}, {"room_id", player.rooms[place]}}};
        });
    }
}

Request treatment(const Player& player, const char* action, std::size_t place) {
    return {"role_event",
            nullptr,
            {{"action", action},
             {"t_id", player.members[place]},
             {"bid", player.rooms[place]},
             {"m", first_disease}}};
}

// A busy evening: most of it changes something.
Request anything(Player& player) {
    // Each player counts its own turns and so goes through the eight kinds in the same order.
    // Turns 1 to 3 carry one illness through the workplaces 0, 1 and 2; turns 0 and 7 have an
    // answer of their own, and the others are timed by the heartbeat behind them.
    switch (player.turn++ % 8) {
        case 0:
            return {"home_main", "home_main_info", {{"hr", 1}}};
        case 1:
            return {"reception_done",
                    nullptr,
                    {{"mem_id", player.members[0]}, {"bid", player.rooms[0]}, {"m", first_disease}}};
        case 2:
            return treatment(player, "c", 1);
        case 3:
            return treatment(player, "s", 2);
        case 4: {
            std::vector<Value> feelings;
            for (const Value& member : player.members)
                feelings.push_back({{"mem_id", member}, {"a1", 10}, {"a3", 10}});
            return {"member_values", nullptr, {{"r_t", Value::list(feelings)}}};
        }
        case 5:
            return {"item_grant", nullptr, {{"m_id", "60001"}}};
        case 6:
            return {"role_event", nullptr, {{"action", "e"}, {"t", "p"}, {"m", first_disease}}};
        default:
            return {"get_limit_data", "get_limit_data_resp", Value::table()};
    }
}

double moneyOf(std::vector<Player>& all) {
    // Asks everybody for a new report first, as the one a player holds may be from long before.
    play(all, players, 2000, [](const Player&) {
        return Request{"home_main", "home_main_info", {{"hr", 1}}};
    });
    double sum = 0;
    for (const Player& player : all) sum += unserialize(player.hospital)["hm"].number();
    return sum;
}

// The bare bytes of a request, for connections that have no Player behind them.
std::string packed(const Protocol& protocol, const Request& request) {
    return *frame(Sender::game, *protocol.c2s.encode(request.name, request.fields, {.session = 1}));
}

std::vector<Player> enter(const Protocol& protocol) {
    std::vector<Player> all;
    // All players are added before play() is called, because adding one can move the others in
    // memory.
    for (int i = 0; i < players; ++i) all.emplace_back(protocol);
    play(all, players, 2000, logIn);
    furnish(all);
    // Looks at the last room of each player. There is one, as furnish() returns only when all the
    // answers have come.
    require(std::ranges::all_of(all, [](const Player& player) { return player.rooms.back().number() > 0; }),
            "not everybody could build");
    return all;
}

void waitForAnswers(const Protocol& protocol) {
    // Declared before the players, so it is destroyed after them: they hang up first, and then the
    // server is told to stop.
    const OwnServer server;
    auto all = enter(protocol);
    // Compared with the sum after the load. If it has not grown, the requests were answered but
    // had no effect, and the times would mean nothing.
    const double money = moneyOf(all);
    // 40,000 requests, so 40 for each player, which is five times through the eight kinds.
    const auto times = play(all, requests_a_second * seconds, requests_a_second, anything);
    require(moneyOf(all) > money, "nobody has cured anybody");
    figure("1,000 players, 2,000 requests a second: half within", times[times.size() / 2], "ms");
    figure("  99 of 100 within", times[times.size() * 99 / 100], "ms", 2);
    figure("  the slowest", times.back(), "ms");
    figure("  the server's memory", server.memory(), "MB", 200);
}

// Everybody changes something, again and again, nearly as often as the server lets anybody ask.
void fillTheLog(const Protocol& protocol) {
    const OwnServer server;
    auto all = enter(protocol);
    double longest = 0, answers = 0;
    std::vector<double> times;
    for (const double end = now() + seconds_at_full_load; now() < end;) {
        // Batches of 10,000, about 18 requests a second for each player if the server keeps up.
        // The size of the log is read between them.
        const auto some = play(all, 10'000, 18'000, anything);
        times.insert(times.end(), some.begin(), some.end());
        longest = std::max(longest, server.log());
        answers += static_cast<double>(some.size());
    }
    require(longest > 0, "nothing was written");
    // The batches are each sorted, but not their sum, and the percentile needs one order for all.
    std::ranges::sort(times);
    figure("full load for a minute: requests a second", answers / seconds_at_full_load, "");
    figure("  99 of 100 answers within", times[times.size() * 99 / 100], "ms");
    figure("  the slowest", times.back(), "ms");
    figure("  the log at its longest", longest, "MB", 300);
}

// 10,000 connections from five addresses, which say this and never listen.
void crowd(const Protocol& protocol, const char* what, int times, const std::function<std::string()>& words) {
    constexpr int most = 10'000, from_one_address = 2000;
    // Who asks without end is turned away for it, or for the answers that pile up: whichever is first.
    findings().expected = {"leaves too much for later", "a game asks too much"};
    // The fork copies the expected findings into the server's process. Set after this line, they
    // would never get there.
    const OwnServer server;
    std::vector<std::pair<int, std::string>> all;
    for (int i = 0; i < most; ++i) {
        const int handle = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        // The port is zero for the bind, so the system picks one for each connection.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        // The number divided by 2,000 gives 0 to 4, so the connections are spread over the five
        // loopback addresses behind the usual one, 2,000 on each.
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK + 1 + i / from_one_address);
        ::bind(handle, reinterpret_cast<sockaddr*>(&address), sizeof address);
        // From here on the same structure names the server instead of the sender.
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(port);
        ::connect(handle, reinterpret_cast<sockaddr*>(&address), sizeof address);
        ::fcntl(handle, F_SETFL, O_NONBLOCK);
        // The words are made once for each connection, so each can have an id of its own, and are
        // then repeated unchanged in every round.
        all.emplace_back(handle, words());
    }
    for (int time = 0; time < times; ++time) {
        // The sockets do not block: what finds no room in the buffers is dropped, and a slow
        // reader cannot hold up the rest. A connection that the server has closed gives an error
        // here, not a signal that would end the benchmark.
        for (const auto& [handle, said] : all) ::send(handle, said.data(), said.size(), MSG_NOSIGNAL);
    }
    // Gives the server time to take in what was sent before its memory is read.
    std::this_thread::sleep_for(std::chrono::seconds(2));
    figure(what, server.memory(), "MB", 200);
    // The crowd is still connected while this one logs in, and its connections are closed only
    // afterwards.
    std::vector<Player> newcomer;
    newcomer.emplace_back(protocol);
    const auto waited = play(newcomer, 1, 1, logIn);
    figure("  somebody else is in within", waited.empty() ? 1e9 : waited.front(), "ms", 100);
    for (const auto& [handle, said] : all) ::close(handle);
}

}  // namespace

int main(int, char**) {
    rlimit handles{};
    ::getrlimit(RLIMIT_NOFILE, &handles);
    // As many handles as the system grants without special rights. 10,000 connections need one
    // each on this side and one each in the server, which inherits the limit through the fork.
    handles.rlim_cur = handles.rlim_max;
    ::setrlimit(RLIMIT_NOFILE, &handles);
    const auto protocol = Protocol::load(GAME_RESOURCES);
    waitForAnswers(*protocol);
    fillTheLog(*protocol);
    crowd(*protocol, "10,000 connections that say nothing: memory", 1, [] { return std::string(); });
    crowd(*protocol, "10,000 connections with half a message: memory", 1,
          [] { return std::string("\xff\xff") + std::string(60'000, 'x'); });
    // A login and a question behind it, 1,000 times over: up to 2,000 requests from each
    // connection, and no answer is ever read.
    crowd(*protocol, "10,000 connections that ask and never read: memory", 1000, [&protocol] {
        const std::string id = engine::randomHex(16);
        return packed(*protocol,
                      {"login", "", {{"platform", 2}, {"id", id}, {"mac", id}, {"channel", "demo"}}}) +
               packed(*protocol, {"home_main", "", {{"hr", 1}}});
    });
    return verdict();
}
