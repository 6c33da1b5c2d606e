/*
 * Turns the command line into one run of the program: the help, a letter for server::post(), the
 * server, or play(). play() sets things up in a fixed order: the folder's lock, the engine, texts
 * and language, the script, and then either the game or a single layout. It hands them to
 * engine::run() in RunSettings, which points to play()'s own variables, so these have to live
 * until run() returns. What goes wrong on the way is thrown, and main() makes a message and an
 * exit code of it.
 */
#include <fcntl.h>
#include <sys/file.h>

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <iostream>
#include <new>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <thread>
#include <vector>

#include "app/language.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "data/lang.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/script.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/unseen.h"
#include "engine/window.h"
#include "framework/text.h"
#include "options.h"
#include "server/run.h"
#include "start.h"

namespace {

engine::Engine::Settings engineSettings(const Options& options) {
    engine::Engine::Settings settings;
    // The stage is always 640 units high, and its width follows the window's shape: a window of
    // 1440 by 960 gets the scale 1.5 and a stage of 960 by 640.
    settings.scale = static_cast<float>(options.height) / 640;
    settings.size = {static_cast<float>(options.width) / settings.scale, 640};
    settings.resources = {GAME_RESOURCES, GAME_ART};
    settings.data = options.data;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    // A date or seed of 0 counts as not given. The date is then the present time in whole seconds,
    // while the seed takes the clock's raw count, which also differs between most starts within
    // one second.
    settings.date =
        options.date ? options.date : std::chrono::duration_cast<std::chrono::seconds>(now).count();
    settings.seed = options.seed ? options.seed : static_cast<std::uint64_t>(now.count());
    settings.sound = !options.headless;
    return settings;
}

// One window alone, over the colour of the grass.
void showLayout(const std::string& file) {
    engine::engine().samples = true;
    engine::engine().texts = [](int id) { return std::string(getlang(id)); };
    engine::Node& scene = engine::stage().scene();
    const engine::Size size = engine::stage().size();
    scene.add<engine::ColorLayer>(engine::Color{174, 217, 130, 255}, size);
    loadLayout(scene, file).setPosition({size.width / 2, size.height / 2});
}

// Where a tile of the hospital's map is on the screen: for scripts that play.
std::optional<engine::Point> tileOnScreen(const std::vector<std::string>& words) {
    // The size is checked before either word is read, and y is only tried when x is a number. So a
    // missing y below covers a wrong count of words and both bad numbers.
    const auto x = words.size() == 2 ? toNumber(words[0]) : std::nullopt;
    const auto y = x ? toNumber(words[1]) : std::nullopt;
    const auto* map = MapMgr::getInstance().getMap();
    if (!y || !map) return std::nullopt;
    const Tile tile{static_cast<int>(*x), static_cast<int>(*y)};
    return map->toScreen(TileMgr::getInstance().tileToPixel(tile));
}

// "# hospital: 30" on top of a script: it begins in one of that level.
int hospitalFor(std::string_view script) {
    constexpr std::string_view wish = "# hospital: ";
    if (!script.starts_with(wish)) return 1;
    // The wish is 12 characters long. In "# hospital: 30" with a line break at 14, the length is
    // 14 - 12 = 2, which gives "30". Without a line break, npos less 12 is still longer than any
    // script, and substr() takes the rest.
    const auto line = script.substr(wish.size(), script.find('\n') - wish.size());
    const auto level = toNumber(line);
    if (!level) throw BadOption("\"" + std::string(line) + "\" is no hospital's level");
    return static_cast<int>(*level);
}

constexpr const char* no_screen =
    "there is no screen here, and nobody would see the game. What works without one:\n"
    "  ./play --headless --script FILE                    a script plays (docs/playing.md)\n"
    "  ./play --headless --seconds 10 --picture FILE.png  a picture of what a player sees\n"
    "  ./play server                                      the server, for games on other machines";

// Two games would write over what each of them remembers in the folder: it is held until the program has
// ended. A server there has files of its own. The last game may still be storing, its window long gone.
bool takeFolder(const std::filesystem::path& folder) {
    std::error_code told_later;
    std::filesystem::create_directories(folder, told_later);
    // The handle is not closed, because the lock goes with it. O_CLOEXEC keeps a program started
    // from this one from inheriting the handle and holding the lock on.
    const int handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Only EWOULDBLOCK means that somebody else holds the folder. Any other failure, such as a
    // folder that could not be opened, ends the loop and returns true.
    for (int tenth = 0; ::flock(handle, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++tenth) {
        // Fifty waits of 100 milliseconds give the other game about five seconds to finish.
        if (tenth == 50) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    return true;
}

int play(Options options) {
    // A picture of a single layout or widget needs no window, so it counts as headless without the
    // option.
    const bool headless =
        options.headless || (!options.picture.empty() && !(options.layout + options.widget).empty());
    // What the system's volume control calls it.
    ::setenv("SDL_APP_NAME", "Sunny Hospital", 0);
    if (!headless && !engine::hasScreen()) throw BadOption(no_screen);
    // Showing a layout or widget doesn't take the folder at all, since && stops before
    // takeFolder().
    options.data_in_use = (options.layout + options.widget).empty() && !takeFolder(options.data);
    // Stands before the engine, so that it is made first and destroyed after it. The script and
    // the game come later and go before the engine does.
    std::optional<engine::Unseen> pictures;
    if (headless) pictures.emplace();
    engine::Engine engine(engineSettings(options));
    for (const auto& fault : loadTexts(std::filesystem::path(GAME_RESOURCES) / "data/lang"))
        engine::logError(fault);
    if (options.language.empty()) options.language = languageAtStart();
    selectLanguage(options.language);

    std::optional<engine::Script> script;
    if (!options.script.empty()) {
        const auto text = engine::readFile(options.script);
        if (!text) throw BadOption("there is no script " + options.script);
        // Replaces the level from the options, with 1 when the script names none. This has to
        // happen before the game is made from them.
        options.hospital = hospitalFor(*text);
        script.emplace(*text);
        script->addTarget("tile", tileOnScreen);
    }
    std::optional<Game> game;
    if (options.layout.empty()) {
        game.emplace(options);
    } else {
        showLayout(options.layout);
    }

    engine::RunSettings run;
    run.headless = headless;
    run.window = {selectedLanguage() == "cn" ? "阳光医院" : "Sunny Hospital", options.width, options.height,
                  options.fullScreen};
    run.speed = options.speed;
    // Given seconds count first. Without them, a headless run that has no script gets 1, and
    // everything else gets 0.
    run.seconds = options.seconds > 0 ? options.seconds : run.headless && !script ? 1 : 0;
    run.picture = options.picture;
    run.script = script ? &*script : nullptr;
    if (game) {
        run.beside = [&game] { game->update(); };
        run.waits = [&game] { return game->busy(); };
    }
    // Reads the options at the time of the call, not now, as they are captured by reference.
    run.realTime = [&options] { return !options.server.empty() || !options.web.empty(); };
    const bool well = engine::run(engine, run);
    // The exit code is 0 only when the run went well and the game, if there is one, has not
    // failed.
    return well && !(game && game->failed()) ? 0 : 1;
}

// One without room for another thread only says that something is unavailable.
bool isLackOfMemory(const std::exception& error) {
    const auto* const refused = dynamic_cast<const std::system_error*>(&error);
    return dynamic_cast<const std::bad_alloc*>(&error) ||
           (refused && refused->code() == std::errc::resource_unavailable_try_again);
}

}  // namespace

int main(int count, char** words) {
    try {
        const Options options = readOptions(count, words);
        if (options.help) {
            std::cout << optionsHelp();
            return 0;
        }
        if (options.serverOnly && !options.letter.empty()) {
            server::post(GAME_RESOURCES, options.data, options.letter);
            return 0;
        }
        if (options.serverOnly) {
            server::run(GAME_RESOURCES, options.data, static_cast<std::uint16_t>(options.port),
                        options.address, options.neighbours);
            return 0;
        }
        return play(options);
    } catch (const BadOption& error) {
        // Also reached from play(), for a missing screen or script or a bad level. Wrong options
        // end with 2, other errors with 1, so that a caller can tell them apart.
        std::cerr << error.what() << "\n";
        return 2;
    } catch (const std::exception& error) {
        engine::logError(isLackOfMemory(error) ? "there is too little memory" : error.what());
        return 1;
    }
}
