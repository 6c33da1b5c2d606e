#include "server/run.h"

#include <chrono>
#include <csignal>
#include <stdexcept>
#include <string>

#include "data/map/ground.h"
#include "data/table.h"
#include "engine/log.h"
#include "server/server.h"
#include "server/web.h"

namespace server {
namespace {

volatile std::sig_atomic_t ending = 0;

void endOn(int signal) {
    struct sigaction action {};
    action.sa_handler = [](int) { ending = 1; };
    ::sigaction(signal, &action, nullptr);
}

double secondsSince1970() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

}  // namespace

void run(const std::filesystem::path& resources, const std::filesystem::path& data, std::uint16_t port) {
    for (const auto& fault : loadTables(resources / "data")) engine::logError(fault);
    const auto protocol = proto::load(resources);
    if (!protocol) throw std::runtime_error("there is no schema of the wire in " + resources.string());

    Settings settings;
    settings.data = data;
    settings.port = port;
    settings.everyone = true;
    settings.ground = readGround(resources);
    settings.seed = static_cast<std::uint64_t>(secondsSince1970() * 1e6);
    Server server(*protocol, settings);
    Web web({.documents = data / "web",
             .port = static_cast<std::uint16_t>(port + 1),
             .pages = {.data = data, .app_version = settings.app_version}});
    endOn(SIGINT);
    endOn(SIGTERM);
    engine::logInfo("the game server listens on port " + std::to_string(server.port()) +
                    ", its web server on port " + std::to_string(web.port()) + " of this machine");
    while (!ending) {
        server.wait(1, &web.sockets());
        server.update(secondsSince1970());
        web.update(secondsSince1970());
    }
}

}  // namespace server
