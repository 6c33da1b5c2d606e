// The runs of the summer event, played by somebody who plays sensibly, in the kept hospitals of some levels:
// how many of the ten guests go home cured at each star level, and how long that takes.
//
//     build/game/bench/bench_summer [FIRST [LAST [STEP [SEED]]]]
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "app/contests/busy.h"
#include "app/events/seasons.h"
#include "app/events/summer_run.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "evening/newcomer.h"
#include "figure.h"
#include "play_game.h"

namespace {

constexpr std::int64_t in_july = 1'784'541'600;  // 20 July 2026
// Seconds on the engine's clock: the first run waits for five minutes, and at least one minute
// lies between a run's end and the next start.
constexpr double prepares = 300, rests = 60;

struct Run {
    SummerResult result;
    double seconds;
};

// One run at each of these levels.
class Holidays {
 public:
    // The player's end is set 1e6 seconds ahead, so that it doesn't stop before the runs are
    // through. The listener keeps this object's address, which is why it has to be built in place
    // and must not move.
    explicit Holidays(std::vector<int> stars)
        : stars_(std::move(stars)),
          player_(diary_, engine::clock().now() + 1e6),
          next_(engine::clock().now() + prepares) {
        ended_ = SummerRun::getInstance().ended.listen([this](const SummerResult& result) {
            runs.push_back({result, engine::clock().now() - begun_});
            next_ = engine::clock().now() + rests;
        });
    }

    // False when all have been played.
    bool plays() {
        // The player goes on in every call, also during a run and between runs, since the hospital
        // needs tending all the time.
        player_.play();
        SummerRun& run = SummerRun::getInstance();
        if (runs.size() == stars_.size()) return false;
        if (engine::clock().now() < next_ || run.isOn() || goesOn(Busy::emergency) || goesOn(Busy::stage))
            return true;
        // The number of finished runs is also the index of the next star level: with 4, 5, 6 and
        // one run done, 5 is chosen. Should a start not take, runs doesn't grow, and the same
        // level is tried again a minute later.
        run.choose(stars_.at(runs.size()));
        run.start();
        begun_ = engine::clock().now();
        next_ = begun_ + rests;
        return true;
    }

    std::vector<Run> runs;

 private:
    std::vector<int> stars_;
    // Has to stand before player_, which is built from it: members are built in the order of their
    // declaration.
    Diary diary_;
    Newcomer player_;
    double next_, begun_ = 0;
    engine::Registration ended_;
};

std::vector<Run> spend(int level, int seed, const std::vector<int>& stars) {
    const auto folder = std::filesystem::temp_directory_path() / ("summer-" + engine::randomHex(8));
    Options options;
    options.data = folder;
    options.language = "en";
    options.hospital = level;
    std::vector<Run> runs;
    std::optional<Holidays> holidays;
    playGame(options, in_july, seed, 3 * 3600, [&] {
        // Made in the first call and not before playGame, because it needs the clock and the
        // SummerRun of the running game.
        if (!holidays) holidays.emplace(stars);
        if (holidays->plays()) return false;
        // Copied only when all runs are over, so a game that ends earlier returns an empty list.
        // The reset then takes the listener away while the game still stands.
        runs = holidays->runs;
        holidays.reset();
        return true;
    });
    std::filesystem::remove_all(folder);
    return runs;
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto number = [&](int word, int otherwise) {
        return count > word ? std::atoi(words[word]) : otherwise;
    };
    const int first = number(1, 10), last = number(2, 40), step = number(3, 10), seed = number(4, 1);
    std::size_t played = 0;
    std::puts("level  star  cured  points  minutes");
    for (int level = first; level <= last; level += step) {
        // Each set gets a fresh hospital of the same level and seed, so one set's runs don't
        // burden the next. By default that is levels 10, 20, 30 and 40 with three sets each: 12
        // hospitals, 36 runs.
        for (const auto& stars : {std::vector{1, 2, 3}, {4, 5, 6}, {7, 9, 12}}) {
            const std::vector<Run> runs = spend(level, seed, stars);
            require(runs.size() == stars.size(), "not all runs were played");
            for (const Run& run : runs)
                std::printf("%5d %5d %6d %7d %8.0f\n", level, run.result.star, run.result.cured,
                            run.result.points(), run.seconds / 60);
            played += runs.size();
        }
    }
    figure("runs that were played", static_cast<double>(played), "");
    return verdict();
}
