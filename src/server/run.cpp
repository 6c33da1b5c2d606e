#include "server/run.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <stdexcept>
#include <string>
#include <thread>

#include "data/lang.h"
#include "data/map/ground.h"
#include "data/table.h"
#include "engine/files.h"
#include "engine/log.h"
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

template <class Clock>
double secondsOf() {
    return std::chrono::duration<double>(Clock::now().time_since_epoch()).count();
}

double secondsSince1970() {
    return secondsOf<std::chrono::system_clock>();
}

double now(EvenTime& time) {
    return time.at(secondsSince1970(), secondsOf<std::chrono::steady_clock>());
}

// The texts as well: some notices and pages are in the language of each player.
void loadData(const std::filesystem::path& folder) {
    for (const auto& fault : loadTables(folder)) engine::logError(fault);
    for (const auto& fault : loadTexts(folder / "lang")) engine::logError(fault);
}

// The same notice that games look for before they log in.
bool isClosed(const std::filesystem::path& data) {
    const auto notice = engine::readFile(data / "web/vexa_notice/maintain.json");
    const Value document = notice ? parseJson(*notice) : Value();
    return document.isTable() && document["state"].text() != "0";
}

}  // namespace

void run(const std::filesystem::path& resources, const std::filesystem::path& data, std::uint16_t port,
         const std::string& address, int neighbours) {
    loadData(resources / "data");
    const auto protocol = proto::load(resources);
    if (!protocol) throw std::runtime_error("there is no schema of the wire in " + resources.string());

    Settings settings;
    settings.data = data;
    settings.port = port;
    settings.address = address;
    settings.ground = readGround(resources);
    settings.almanac = resources / "data/almanac.txt";
    settings.kept_hospitals = keptIn(resources);
    settings.neighbours = neighbours;
    Server server(*protocol, settings);
    Web web({.documents = data / "web",
             .port = static_cast<std::uint16_t>(port + 1),
             .pages = {.data = data, .app_version = settings.app_version}});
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
    EvenTime time(static_cast<double>(server.livedUntil()));
    double looks_for_notice = 0, looks_for_letters = 0;
    while (!ending) {
        server.wait(1);
        const double date = now(time);
        if (date >= looks_for_notice) {
            looks_for_notice = date + 1;
            server.setOpen(!isClosed(data));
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
    postLetter(letter, data);
}

}  // namespace server
