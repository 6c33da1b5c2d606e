#include "server/run.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <stdexcept>
#include <string>
#include <system_error>
#include <thread>

#include "data/map/ground.h"
#include "data/table.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/log_times.h"
#include "engine/since_boot.h"
#include "framework/game_version.h"
#include "framework/json.h"
#include "server/even_time.h"
#include "server/kept_hospitals.h"
#include "server/post_box.h"
#include "server/server.h"
#include "server/web.h"

namespace server {
namespace {

std::atomic<bool> ending = false;

void endOn(int signal) {
    struct sigaction action {};
    action.sa_handler = [](int) { ending = true; };
    ::sigaction(signal, &action, nullptr);
}

double secondsSince1970() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

// A machine that has slept for a weekend is no clock that is wrong.
double now(EvenTime& time) {
    return time.at(secondsSince1970(), engine::secondsSinceBoot());
}

// The texts as well: some notices and pages are in the language of each player.
bool loadData(const std::filesystem::path& folder) {
    const auto faults = loadTables(folder);
    for (const auto& fault : faults) engine::logError(fault);
    return faults.empty();
}

// The same notice that games look for before they log in. One that nobody can read changes nothing, and the
// log says so once.
class Maintenance {
 public:
    explicit Maintenance(const std::filesystem::path& data) : file_(data / "web/vexa_notice/maintain.json") {}

    // As whoever closed the server wrote it; nothing while it is open.
    const Value& notice() {
        auto words = engine::readFile(file_);
        std::error_code hidden;
        if (!words && (std::filesystem::exists(file_, hidden) || hidden)) words.emplace();
        if (words == words_) return notice_;
        words_ = std::move(words);
        const Value document = words_ ? parseJson(*words_) : Value();
        if (words_ && !document.isTable()) {
            engine::logError(file_.string() + " can't be read as a JSON object: the server stays " +
                             (notice_.exists() ? "closed" : "open"));
        } else {
            notice_ = document["state"].text() == "0" ? Value() : document;
        }
        return notice_;
    }

 private:
    const std::filesystem::path file_;
    std::optional<std::string> words_;
    Value notice_;
};

// The last server is still ending, a connection of another program has been given the port, or the machine
// has just started and gets a tunnel's address later.
bool maySoonBeWell(const std::exception& error) {
    const auto* const refused = dynamic_cast<const std::system_error*>(&error);
    return dynamic_cast<const DatabaseInUse*>(&error) ||
           (refused && (refused->code() == std::errc::address_not_available ||
                        refused->code() == std::errc::address_in_use));
}

// Both or neither: nobody reaches one that doesn't answer yet.
struct Servers {
    Server games;
    Web web;
};

Servers startPatiently(const Protocol& protocol, const Settings& settings, const Web::Settings& web) {
    constexpr int longest_wait = 120;
    for (int second = 0;; ++second) {
        try {
            return {Server(protocol, settings), Web(web)};
        } catch (const std::exception& error) {
            if (second == longest_wait || !maySoonBeWell(error)) throw;
            if (second == 0) engine::logInfo(std::string(error.what()) + ": trying again for two minutes");
        }
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }
}

}  // namespace

void run(const std::filesystem::path& resources, const std::filesystem::path& data, std::uint16_t port,
         const std::string& address, int neighbours) {
    // Whoever reads the log may go away.
    ::signal(SIGPIPE, SIG_IGN);
    // What can't be read would cost nothing, and be missing in every hospital.
    if (!loadData(resources / "data"))
        throw std::runtime_error("no server starts with faulty tables or texts");
    const auto protocol = Protocol::load(resources);
    if (!protocol) throw std::runtime_error("there is no schema of the wire in " + resources.string());

    Settings settings;
    settings.data = data;
    settings.port = port;
    settings.address = address;
    settings.app_version = game_version;
    settings.ground = readGround(resources);
    settings.almanac = resources / "data/almanac.txt";
    settings.kept_hospitals = keptIn(resources);
    settings.neighbours = neighbours;
    const double stored_at = storedAt(data);
    Servers both =
        startPatiently(*protocol, settings,
                       {.documents = data / "web",
                        .port = static_cast<std::uint16_t>(port + 1),
                        .pages = {.data = data, .app_version = settings.app_version, .game_port = port}});
    Server& server = both.games;
    Web& web = both.web;
    engine::tellTimes();
    endOn(SIGINT);
    endOn(SIGTERM);
    // A page that takes its time is nothing that a player waits for.
    std::jthread visitors([&web](const std::stop_token& stop) {
        EvenTime time(0);
        while (!stop.stop_requested()) {
            web.wait(1);
            web.update(now(time));
        }
    });
    engine::logInfo("the game server listens on port " + std::to_string(server.port()) +
                    ", its web server on port " + std::to_string(web.port()) + " of this machine");
    EvenTime time(wokenAt(secondsSince1970(), static_cast<double>(server.livedUntil()), stored_at));
    Maintenance maintenance(data);
    double looks_for_notice = 0, looks_for_letters = 0;
    while (!ending) {
        server.wait(1);
        const double date = now(time);
        if (date >= looks_for_notice) {
            looks_for_notice = date + 1;
            server.setOpen(!maintenance.notice().exists(), maintenance.notice());
        }
        server.update(date);
        if (date < looks_for_letters) continue;
        constexpr double usually = 1, on_a_full_disk = 60;
        looks_for_letters = date + (emptyPostBox(server.world(), data) ? usually : on_a_full_disk);
    }
}

void post(const std::filesystem::path& resources, const std::filesystem::path& data,
          const std::filesystem::path& letter) {
    loadData(resources / "data");
    if (!std::filesystem::exists(data / "hospitals.db"))
        throw std::invalid_argument("no server has its data in " + data.string());
    const auto posted = postLetter(letter, data);
    // The server looks once a second.
    for (int tenth = 0; tenth < 100 && std::filesystem::exists(posted); ++tenth)
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    if (const auto why = refusalOf(posted)) throw std::invalid_argument("the server refuses it: " + *why);
    engine::logInfo(std::filesystem::exists(posted) ? "it goes out once the server runs" : "it went out");
}

}  // namespace server
