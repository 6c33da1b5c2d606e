#include "start.h"

#include <cstdint>
#include <exception>
#include <filesystem>
#include <functional>
#include <optional>
#include <stdexcept>
#include <vector>

#include "app/application.h"
#include "app/controls/confirm_box.h"
#include "app/language.h"
#include "app/scenes/channel_login.h"
#include "app/scenes/login_data.h"
#include "app/scenes/update_scene.h"
#include "app/server_name.h"
#include "app/start_reports.h"
#include "app/update/new_content.h"
#include "data/lang.h"
#include "data/map/ground.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/scheduler.h"
#include "engine/secrets.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "framework/game_version.h"
#include "server/database.h"
#include "server/even_time.h"
#include "server/kept_hospitals.h"
#include "server/server.h"
#include "server/web.h"
#include "shell/desktop.h"
#include "ui/scenes.h"
#include "ui/widget_sheet.h"

namespace {

constexpr int too_new = 696350, already_open = 670090, nothing_stored = 670091, was_mended = 670092,
              read_it = 502602;

// A login that can't be shown has ended the game by then, and a hospital with what opens in it by itself.
constexpr double login_stands_after = 0.5, hospital_stands_after = 10;

// An id that nobody else knows, and that stays as long as the game is installed.
std::string idOfInstallation() {
    constexpr const char* key = "device";
    std::string id = engine::secrets().get(key);
    if (id.empty()) engine::secrets().set(key, id = engine::randomHex(16));
    return id;
}

// Every shop has somebody who logs in, so that each can be played.
DesktopShell::Answers deviceAnswers(const Options& options) {
    const std::string id = idOfInstallation();
    DesktopShell::Answers answers;
    answers.platform = options.platform;
    answers.channel = options.channel;
    answers.version = game_version;
    answers.language = deviceCodeOf(options.language);
    answers.guest = answers.mac = answers.vendorId = id;
    answers.weChat = "token$$$$wx-" + id + "$$$$阳光$$$$";
    answers.store = "1$$$$ysdk-" + id + "$$$$阳光$$$$";
    answers.aggregator = "quick-" + id + "$阳光$" + id + "$24";
    return answers;
}

ServerName readServer(const std::string& name) {
    const auto server = readServerName(name, server::WebPages::usual_port);
    if (!server) throw BadOption("\"" + name + "\" has no port that fits");
    return *server;
}

}  // namespace

struct Game::Parts {
    explicit Parts(const Options& options);

    void start();
    void attempt(const std::function<void()>& step);
    void serveWeb();
    void begin(const Update& update);
    void makeApplication(const std::vector<std::filesystem::path>& content);
    void serveGame();
    void watchHospital();

    const Options options;
    const ServerName chosen;
    DesktopShell shell;
    WebHosts hosts;
    // Where the list of servers is asked for first.
    std::string servers_from = options.web;
    std::optional<server::Web> web;
    std::optional<StartReports> reports;
    std::optional<NewContent> new_content;
    engine::Registration stands;
    bool content_works = false;
    std::optional<Application> application;
    std::optional<server::Server> server;
    bool failed = false;
};

Game::Parts::Parts(const Options& options)
    : options(options),
      chosen(readServer(options.server)),
      shell(deviceAnswers(options)),
      hosts{options.web, options.web, options.web + options.server} {
    attempt([this] { start(); });
}

void Game::Parts::start() {
    if (!options.widget.empty()) {
        makeApplication({});
        setLanguage(options.language, false);
        engine::stage().setScene(makeWidgetSheet(options.widget));
        return;
    }
    if (options.data_in_use) throw server::DatabaseInUse("another game uses " + options.data.string());
    // Whoever names a server plays there, whatever list another web server has.
    if (options.web.empty() || !chosen.host.empty()) serveWeb();
    reports.emplace(hosts.web);
    engine::stage().setScene(engine::make<UpdateScene>(
        shell, hosts, [this](const Update& update) { attempt([&] { begin(update); }); }));
}

// A hospital that can't be opened says why in the window, where the player looks.
void Game::Parts::attempt(const std::function<void()>& step) {
    const auto tell = [this](const std::exception& error, int text) {
        engine::logError(error.what());
        failed = true;
        auto scene = engine::make<engine::Node>();
        engine::Panel& plate = engine::loadLayout(*scene, "ui/start_fault.layout");
        engine::widget<engine::Label>(plate, "text").setText(getlang(text));
        engine::stage().setScene(std::move(scene));
        stands = engine::engine().backKey.listen([] { engine::engine().quit(); });
    };
    try {
        step();
    } catch (const server::DatabaseInUse& error) {
        tell(error, already_open);
    } catch (const server::DatabaseTooNew& error) {
        tell(error, too_new);
    } catch (const server::DatabaseError& error) {
        tell(error, nothing_stored);
    } catch (const std::filesystem::filesystem_error& error) {
        tell(error, nothing_stored);
    }
}

// Where nobody else does, the game itself answers what it asks the web for.
void Game::Parts::serveWeb() {
    // What lies in the folder is for those who play here: another server has its own prices, and is open when
    // this one is closed. It may also be started in this very folder, once the game is open.
    const bool here = chosen.host.empty();
    web.emplace(server::Web::Settings{.documents = here ? options.data / "web" : "",
                                      .pages = {.data = here ? options.data : options.data / "elsewhere",
                                                .damaged = server::Database::Damaged::mended,
                                                .app_version = shell.getAppVersion().value_or(""),
                                                .game_server = chosen.host}});
    servers_from = "http://127.0.0.1:" + std::to_string(web->port());
    if (options.web.empty()) hosts.cdn = hosts.web = servers_from;
}

void Game::Parts::makeApplication(const std::vector<std::filesystem::path>& content) {
    new_content.emplace(std::filesystem::path(GAME_RESOURCES) / "data", content);
    auto messages = Protocol::load(GAME_RESOURCES);
    if (!messages) throw std::runtime_error("without its messages, the game can't talk to a server");
    application.emplace(shell, Application::Settings{.messages = std::move(*messages),
                                                     .web = hosts.web,
                                                     .chosen_web = hosts.chosen,
                                                     .cdn = servers_from,
                                                     .scenes = allScenes()});
}

void Game::Parts::begin(const Update& update) {
    makeApplication(update.content());
    reports->stop();
    app().g_review = update.inReview();
    app().record<LoginData>();
    app().record<AggregatorAccount>();
    app().server_ip = chosen.host;
    app().server_port = chosen.port;
    // A list of servers from elsewhere names other ones.
    if (chosen.host.empty() && options.web.empty()) serveGame();
    engine::store().setText("pelmora-game_updateVersion", new_content->isWhole() ? update.version() : "");
    application->run(options.language);
    if (server && server->world().database.wasMended())
        ConfirmBox::show(engine::stage().scene(),
                         {.text = std::string(getlang(was_mended)),
                          .choices = {{.text = std::string(getlang(read_it)), .action = [] {}}},
                          .closes = false});
    stands = engine::scheduler().once(login_stands_after, [] { NewContent::rests(); });
}

// A server of the game's own, which keeps the hospital in the game's folder.
void Game::Parts::serveGame() {
    server::Settings settings;
    settings.data = options.data;
    settings.damaged = server::Database::Damaged::mended;
    settings.app_version = shell.getAppVersion().value_or("");
    if (options.seed) settings.seed = static_cast<std::uint64_t>(engine::random().between(1, 1'000'000'000));
    settings.ground = readGround(GAME_RESOURCES);
    settings.almanac = engine::files().find("data/almanac.txt");
    settings.kept_hospitals = server::keptIn(GAME_RESOURCES);
    settings.neighbours = options.neighbours;
    settings.first_level = options.hospital;
    // Whoever names a date means it: that clock isn't wrong.
    const double stored_at = options.date ? engine::clock().date() : server::storedAt(options.data);
    server.emplace(application->messages(), settings);
    app().server_ip = MyApp::own_server;
    app().own_server_port = server->port();
    constexpr const char* key = "clock_behind_for";
    // Before the game remembered this, a hospital may have been ahead for long.
    constexpr auto for_long = static_cast<std::int64_t>(server::longest_wait);
    std::int64_t behind_for = options.date ? for_long : engine::store().integer(key, for_long);
    engine::clock().advance(server::aheadOf(engine::clock().date(), static_cast<double>(server->livedUntil()),
                                            stored_at, behind_for));
    engine::store().setInteger(key, behind_for);
}

void Game::Parts::watchHospital() {
    if (content_works || !application || !app().inMainScene) return;
    content_works = true;
    stands = engine::scheduler().once(hospital_stands_after, [this] { new_content->works(); });
}

Game::Game(const Options& options) : parts_(std::make_unique<Parts>(options)) {}

Game::~Game() {
    // Whoever leaves at once has seen nothing fall.
    if (parts_->new_content && std::uncaught_exceptions() == 0) NewContent::rests();
}

bool Game::failed() const {
    return parts_->failed;
}

bool Game::busy() const {
    return parts_->server && parts_->server->busy();
}

void Game::update() {
    const double date = engine::clock().date();
    if (parts_->web) parts_->web->update(date);
    parts_->watchHospital();
    if (!parts_->server) return;
    parts_->server->update(date);
    app().own_server_stores = parts_->server->stores();
}
