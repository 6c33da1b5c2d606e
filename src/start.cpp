#include "start.h"

#include <charconv>
#include <filesystem>
#include <stdexcept>

#include "app/application.h"
#include "data/table.h"
#include "engine/log.h"
#include "framework/pending.h"
#include "shell/desktop.h"
#include "ui/scenes.h"

namespace {

DesktopShell::Answers deviceAnswers(const Options& options) {
    DesktopShell::Answers answers;
    answers.platform = options.platform;
    answers.channel = options.channel;
    answers.language = options.language;
    return answers;
}

Application::Settings applicationSettings() {
    const std::filesystem::path resources = GAME_RESOURCES;
    for (const auto& fault : loadTables(resources / "data")) engine::logError(fault);
    auto messages = proto::load(resources);
    if (!messages) throw std::runtime_error("without its messages, the game can't talk to a server");
    return {.messages = std::move(*messages), .scenes = allScenes()};
}

// "host", "host:port", "address" or "[address]:port": only the last form tells an IPv6 address from its port.
void chooseServer(std::string name) {
    const auto colon = name.rfind(':');
    const bool has_port = colon != std::string::npos && (name.find(':') == colon || name[colon - 1] == ']');
    if (has_port) {
        const char *first = name.data() + colon + 1, *last = name.data() + name.size();
        const auto read = std::from_chars(first, last, app().server_port);
        if (read.ec != std::errc() || read.ptr != last || app().server_port == 0) {
            throw BadOption("\"" + name + "\" has no port that fits");
        }
        name.resize(colon);
    }
    if (name.starts_with('[') && name.ends_with(']')) name = name.substr(1, name.size() - 2);
    app().server_ip = name;
}

}  // namespace

struct Game::Parts {
    explicit Parts(const Options& options)
        : shell(deviceAnswers(options)), application(shell, applicationSettings()) {}

    DesktopShell shell;
    Application application;
};

Game::Game(const Options& options) : parts_(std::make_unique<Parts>(options)) {
    if (options.server.empty()) {
        pending("server::Server");
    } else {
        chooseServer(options.server);
    }
    parts_->application.run(options.language);
}

Game::~Game() = default;

void Game::update() {}
