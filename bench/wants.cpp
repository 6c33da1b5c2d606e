// What there is to want in the kept hospitals: many patients or few, each room, upgrade, newcomer and
// research, what it takes of an hour's coins, and what it brings.
//
//     build/game/bench/bench_wants [LIVES [LEVEL ...]]
//
// Whoever lives the hour more often leaves less of a gain to luck. Beside each room stands what the game
// itself says of it, and how soon the build menu says all of that. It fails where fewer than two rooms are
// felt.
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <string>

#include "app/life/on_show.h"
#include "app/progress/foresight.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "evening/wants.h"
#include "figure.h"
#include "levels.h"
#include "play_game.h"

namespace {

constexpr std::int64_t wednesday = 1'699'952'400 + 86400;

void visit(int level, int lives) {
    Options options;
    options.data = std::filesystem::temp_directory_path() / ("wants-" + engine::randomHex(8));
    options.language = "en";
    options.neighbours = 0;
    options.hospital = level;
    double began = 0;
    int frames = 0;
    bool is_told = false;
    playGame(options, wednesday, 1, 3600, [&] {
        // As in the build menu, if it opens at once.
        if (!is_told) {
            Foresight::getInstance().hurry();
            foretold();
            ++frames;
            is_told = Foresight::getInstance().hours().usual() && !Foresight::getInstance().isBusy();
            constexpr int a_second = 60;
            if (is_told)
                std::printf("level %d, %zu people: the build menu is complete after %d s\n", level,
                            OnShow::getInstance().own()->people.size(), frames / a_second);
        }
        // Until it is known who mostly works where.
        constexpr double settled = 600;
        if (!began) began = engine::clock().now();
        if (engine::clock().now() < began + settled) return false;
        const int felt = tellWants(lives);
        figure(("level " + std::to_string(level) + ", rooms that are felt").c_str(), felt, "");
        require(felt >= 2, "there is nothing to want among rooms");
        return true;
    });
    std::filesystem::remove_all(options.data);
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto [lives, levels] = Levels(count, words, 3, {12, 20, 30, 40, 55});
    for (const int level : levels) visit(level, lives);
    return verdict();
}
