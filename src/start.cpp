#include "start.h"

#include <charconv>
#include <filesystem>
#include <optional>
#include <stdexcept>

#include "app/application.h"
#include "app/language.h"
#include "data/table.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/stage.h"
#include "server/server.h"
#include "shell/desktop.h"
#include "ui/scenes.h"
#include "ui/widget_sheet.h"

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

    // A server of the game's own, which keeps the hospital in the game's folder.
    void serve(const Options& options) {
        server::Settings settings;
        settings.data = options.data;
        settings.app_version = shell.getAppVersion().value_or("");
        settings.seed = static_cast<std::uint64_t>(engine::random().between(1, 1'000'000'000));
        server.emplace(application.messages(), settings);
        app().server_ip = "127.0.0.1";
        app().server_port = server->port();
        // After a game that ran fast, the hospital is ahead of today: time goes on from there.
        const double ahead = static_cast<double>(server->livedUntil()) - engine::clock().date();
        if (ahead > 0) engine::clock().advance(ahead);
    }

    DesktopShell shell;
    Application application;
    std::optional<server::Server> server;
};

Game::Game(const Options& options) : parts_(std::make_unique<Parts>(options)) {
    if (!options.widget.empty()) {
        SetLanguage(options.language, false);
        engine::stage().setScene(makeWidgetSheet(options.widget));
        return;
    }
    if (options.server.empty()) {
        parts_->serve(options);
    } else {
        chooseServer(options.server);
    }
    parts_->application.run(options.language);
}

Game::~Game() = default;

bool Game::busy() const {
    return parts_->server && parts_->server->busy();
}

void Game::update() {
    if (parts_->server) parts_->server->update(engine::clock().date());
}
