// Some evening on one server: games that play their hospitals there, while connections break and the server
// is killed now and then. Afterwards the books have to be right.
//
//     build/game/bench/bench_together [GAMES [MINUTES [KILLS [SPEED]]]]
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <thread>

#include "data/map/ground.h"
#include "data/table.h"
#include "engine/digest.h"
#include "engine/log.h"
#include "engine/random.h"
#include "figure.h"
#include "server/kept_hospitals.h"
#include "server/server.h"
#include "together/books.h"
#include "together/journal.h"
#include "together/player.h"

namespace {

// Somebody's connection breaks every so many real seconds; when the server is killed, all do.
constexpr double between_losses = 15;

// A process of its own, which ends with this one.
pid_t begin(const std::function<void()>& work) {
    // The parent returns with the child's id, and only the child goes on below. It leaves by _exit
    // whether work returns or throws, so it can't run on into the caller's code or run the exit
    // handlers inherited from the parent.
    const pid_t process = ::fork();
    if (process < 0) throw std::runtime_error("there is no room for another process");
    if (process > 0) return process;
    ::prctl(PR_SET_PDEATHSIG, SIGKILL);
    try {
        work();
    } catch (const std::exception& error) {
        engine::logError(error.what());
        ::_exit(1);
    }
    ::_exit(0);
}

// Used by each server process and, at the end, by main itself to look into what the killed servers
// have left in the folder.
std::unique_ptr<server::Server> makeServer(const Together& evening) {
    static const auto protocol = [] {
        loadTables(GAME_RESOURCES "/data");
        return Protocol::load(GAME_RESOURCES);
    }();
    server::Settings settings;
    settings.data = evening.folder / "server";
    // beginServer puts the reported port into evening, so a server that follows a killed one asks
    // for the same port and the games find it where they left it.
    settings.port = evening.port;
    settings.ground = readGround(GAME_RESOURCES);
    settings.almanac = evening.folder / "almanac.txt";
    settings.kept_hospitals = server::keptIn(GAME_RESOURCES);
    settings.neighbours = 60;
    settings.first_level = 20;
    auto server = std::make_unique<server::Server>(*protocol, settings);
    server->update(evening.date());
    return server;
}

// Doesn't return by itself: the loop runs until the process is killed. Errors are heard from
// before the server is made, so those of its start reach the journal too, where main counts them
// as faults.
void serve(const Together& evening, const std::function<void(std::uint16_t)>& listens) {
    Journal journal(evening.folder / "server");
    const auto complains = engine::logLines().listen([&](engine::LogLevel level, std::string_view line) {
        if (level == engine::LogLevel::error) journal.write("fault", line);
    });
    const auto server = makeServer(evening);
    openLedger(server->world().database);
    listens(server->port());
    // Somebody's connection breaks.
    engine::Random chance(static_cast<std::uint64_t>(evening.now() * 1000));
    for (auto last = Stopwatch::now();;) {
        server->wait(0.01);
        server->update(evening.date());
        // At bedtime no more connections are broken, so that the games can finish their accounts
        // undisturbed.
        if (milliseconds(last) < between_losses * 1000 || evening.isBedtime()) continue;
        last = Stopwatch::now();
        // The ids are gathered first, so that closing one can't disturb the walk through the
        // players online.
        std::vector<server::ConnectionId> connections;
        for (const auto& [player, game] : server->world().online) connections.push_back(game.connection);
        if (!connections.empty()) server->world().close(chance.oneOf(connections));
    }
}

// Until it listens; its port comes back.
pid_t beginServer(Together& evening) {
    // The pipe serves as the sign that the server is ready: the child writes its port only after
    // the database and the ledger are open, and the parent waits in read until then.
    int ends[2];
    if (::pipe(ends) != 0) throw std::runtime_error("there is no pipe to the server");
    const pid_t process = begin([&] {
        serve(evening, [&](std::uint16_t port) {
            if (::write(ends[1], &port, sizeof port) != sizeof port) ::_exit(1);
        });
    });
    ::close(ends[1]);
    // The parent has closed its own writing end by now. Otherwise read would wait forever for a
    // child that died before writing; so it gets 0 bytes, and the start counts as failed.
    const bool listens = ::read(ends[0], &evening.port, sizeof evening.port) == sizeof evening.port;
    ::close(ends[0]);
    if (!listens) throw std::runtime_error("the server doesn't start");
    return process;
}

// How long answers took, and how long it was until a game that had lost its connection went on.
void tellDelays(const Together& evening) {
    std::vector<double> answers, returns;
    for (int game = 0; game < evening.games; ++game) {
        double lost = 0;
        for (const Journal::Line& line : Journal::read(evening.folderOf(game))) {
            if (line[0] == "answered") answers.push_back(std::stod(line[1]));
            if (line[0] == "connects") lost = std::stod(line[1]);
            // Both times are the evening's, which runs faster, so the speed is divided out:
            // connected at 600 and playing at 610 with speed 5 makes 2 real seconds. After several
            // attempts in a row the last one counts.
            if (line[0] == "plays") returns.push_back((std::stod(line[1]) - lost) / evening.speed);
        }
    }
    const auto tell = [](const char* what, std::vector<double>& all, const char* unit) {
        // An empty list has no middle element to read, so it is reported as a fault instead. Of
        // 200 values, the two figures below are those at index 100 and 198 after sorting.
        if (all.empty()) return fault(std::string("never came: ") + what);
        std::ranges::sort(all);
        figure((std::string(what) + ", half of them").c_str(), all[all.size() / 2], unit);
        figure("  99 of 100", all[all.size() * 99 / 100], unit);
    };
    tell("an answer", answers, "ms");
    tell("from a new connection to the hospital", returns, "s");
}

}  // namespace

int main(int count, char** words) {
    const auto number = [&](int word, double otherwise) {
        return count > word ? std::atof(words[word]) : otherwise;
    };
    constexpr std::int64_t saturday = 1'700'298'000;
    Together evening{.folder = std::filesystem::temp_directory_path() / ("together-" + engine::randomHex(8)),
                     .games = static_cast<int>(number(1, 20)),
                     .speed = number(4, 5),
                     .seconds = number(2, 30) * 60,
                     .begins = saturday};
    // The last one when all are in bed.
    const int kills = std::max(1, static_cast<int>(number(3, 5)));
    std::filesystem::create_directories(evening.folder / "server");
    // Has to be there before the first server starts, which is given its path. The evening begins
    // on a Saturday, so both contests fall on it.
    std::ofstream(evening.folder / "almanac.txt") << "race Saturday Sunday\ntournament Saturday Sunday\n";

    pid_t server = beginServer(evening);
    // Set before the games are forked: each takes a copy of evening with it, including this start
    // and the server's port, and later changes here don't reach that copy.
    evening.start = Stopwatch::now();
    std::vector<pid_t> games;
    for (int game = 0; game < evening.games; ++game)
        games.push_back(begin([&] { playTogether(evening, game); }));
    const auto sleepUntil = [](const auto& reached) {
        while (!reached()) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    };
    // Gives up after the patience, in real seconds, so that one game that hangs or has died can't
    // hold up the whole run.
    const auto awaitAll = [&](const char* point) {
        const auto start = Stopwatch::now();
        sleepUntil(
            [&] { return evening.allHaveReached(point) || milliseconds(start) > 1000 * Together::patience; });
    };
    // Waiting for the process makes sure that it is gone, and with it its hold on the port and the
    // database, before another server opens them.
    const auto killServer = [&] {
        ::kill(server, SIGKILL);
        ::waitpid(server, nullptr, 0);
    };
    awaitAll(Together::plays);
    const double all_play = evening.now();
    for (int kill = 1; kill <= kills; ++kill) {
        // Counted from when all play, in the evening's time. With 30 minutes and 5 kills they come
        // 360, 720, 1080, 1440 and 1800 seconds after that.
        sleepUntil([&] { return evening.now() > all_play + evening.seconds * kill / kills; });
        if (kill == kills) {
            // Who was away for long has as much of the evening as all others.
            awaitAll(Together::has_played);
            // The order matters: all have played their time, then they are called to bed, then
            // they have told what they did, and only then does the last kill come.
            evening.callToBed();
            awaitAll(Together::has_told);
        }
        killServer();
        // Also after the last kill, since games that are still running need a server until they
        // end.
        server = beginServer(evening);
    }
    std::vector<std::string> faults;
    for (const pid_t game : games) {
        int status = 0;
        ::waitpid(game, &status, 0);
        // This is the raw status of waitpid: a game that left with 1 shows as 256, one killed by
        // signal 9 as 9.
        if (status) faults.push_back("a game ended with " + std::to_string(status));
    }
    killServer();

    // It never serves anybody. It only loads what was on disk after the kill, so that deeds and
    // books are checked against what really lasted.
    const auto last = makeServer(evening);
    std::ranges::copy(tellDeeds(*last), std::back_inserter(faults));
    std::ranges::copy(checkBooks(*last, evening), std::back_inserter(faults));
    for (const Journal::Line& line : Journal::read(evening.folder / "server")) {
        if (line[0] == "fault") faults.push_back("the server: " + line[1]);
    }
    tellDelays(evening);
    for (const std::string& fault : faults) std::puts(fault.c_str());
    figure("faults", static_cast<double>(faults.size()), "", 1);
    // With faults the folder stays, because its journals and database are what they can be traced
    // with.
    if (faults.empty()) {
        std::filesystem::remove_all(evening.folder);
    } else {
        std::printf("all of it is in %s\n", evening.folder.c_str());
    }
    return verdict();
}
