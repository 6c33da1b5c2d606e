// The whole game in a window, as a player starts it: how soon the login and the hospital are there, and what
// the game holds then, after an hour, and after many reloads.
#include <cstdlib>
#include <filesystem>
#include <functional>

#include "app/app.h"
#include "app/application.h"
#include "data/lang.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "figure.h"
#include "start.h"

namespace {

constexpr int reloads = 50;
// A game that takes longer than this for anything has lost its way.
constexpr double patience = 60'000;

engine::Node* shown(const char* widget) {
    engine::Node* const node = engine::stage().scene().find(widget);
    return node && node->shown() ? node : nullptr;
}

void click(const char* widget) {
    dynamic_cast<engine::Button&>(*shown(widget)).click();
}

// The game on its loop, which ends whenever something is so.
class Player {
 public:
    Player(engine::Engine& engine, Game& game) : engine_(engine), game_(game) {}

    // Gives how long it took, in milliseconds.
    double until(const std::function<bool()>& reached, bool headless = false) {
        const auto start = Stopwatch::now();
        engine::RunSettings run;
        run.headless = headless;
        run.waits = [this] { return game_.busy(); };
        run.beside = [&] {
            game_.update();
            if (reached() || milliseconds(start) > patience) run.seconds = engine::clock().now();
        };
        engine::run(engine_, run);
        if (milliseconds(start) > patience) {
            std::puts("the game stands still");
            std::exit(1);
        }
        return milliseconds(start);
    }

 private:
    engine::Engine& engine_;
    Game& game_;
};

bool hospitalStands() {
    return app().login && app().inMainScene && !shown("plunger");
}

void measure(const std::filesystem::path& folder) {
    const auto start = Stopwatch::now();
    Options options;
    options.data = folder;
    options.language = "cn";
    engine::Engine engine({.resources = {GAME_RESOURCES, GAME_ART}, .data = folder, .date = 1'700'000'000});
    loadTexts(GAME_RESOURCES "/data/lang");
    selectLanguage(options.language);
    Game game(options);
    Player player(engine, game);

    player.until([] { return shown("guest"); });
    figure("from the start to the login", milliseconds(start), "ms");
    click("guest");
    player.until([] { return shown("play"); });
    click("play");
    figure("from the login to the running hospital", player.until(hospitalStands), "ms", 3000);
    const double soon = engine::clock().now() + 5;
    player.until([soon] { return engine::clock().now() >= soon; });
    figure("  its memory", megabytes("VmRSS:"), "MB", 300);
    figure("  its timers", static_cast<double>(engine::scheduler().count()), "");

    const double later = engine::clock().now() + 3600;
    const double hour = player.until([later] { return engine::clock().now() >= later; }, true);
    figure("an hour of the game without drawing", hour / 1000, "s", 36);
    figure("  its memory then", megabytes("VmRSS:"), "MB", 300);
    figure("  its timers then", static_cast<double>(engine::scheduler().count()), "");

    for (int i = 0; i < reloads; ++i) {
        application().replaceScene();
        player.until([] { return !app().login; }, true);
        player.until(hospitalStands, true);
    }
    figure("memory after 50 reloads", megabytes("VmRSS:"), "MB", 300);
    figure("  timers then", static_cast<double>(engine::scheduler().count()), "");
}

}  // namespace

int main(int, char**) {
    // Nobody has to look on.
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto folder = std::filesystem::temp_directory_path() / ("hospital-" + engine::randomHex(8));
    measure(folder);
    std::filesystem::remove_all(folder);
    return verdict();
}
