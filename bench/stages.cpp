// The challenge stages, each played in a hospital that has just reached its level, by somebody who plays
// sensibly: how many of the attempts are won, and with how many stars.
//
//     build/game/bench/bench_stages [FIRST [LAST [ATTEMPTS [LEVELS]]]]
//
// With LEVELS, the hospital has grown by so many since then. The hospitals are the kept ones. For stages
// beyond their levels, the largest has to do.
#include <sqlite3.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <utility>

#include "app/contests/stage_mgr.h"
#include "app/dataModel/hospital_info.h"
#include "data/stages.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "evening/newcomer.h"
#include "figure.h"
#include "play_game.h"

namespace {

constexpr std::int64_t date = 1'699'952'400;

// The game on this folder for at most so many seconds, until `done` says so. It is asked once the hospital
// stands.
template <class Done>
void play(const std::filesystem::path& folder, int level, int seed, Done done) {
    Options options;
    options.data = folder;
    options.language = "en";
    options.neighbours = 0;
    options.hospital = level;
    playGame(options, date, seed, 3600, std::move(done));
}

// The stages before it are won.
void openStage(const std::filesystem::path& folder, int stage) {
    sqlite3* database = nullptr;
    sqlite3_open((folder / "hospitals.db").c_str(), &database);
    const std::string wins = "INSERT INTO stage_best SELECT player, " + std::to_string(stage - 1) +
                             ", 400, 0 FROM hospital WHERE " + std::to_string(stage) + " > 1";
    char* error = nullptr;
    if (sqlite3_exec(database, wins.c_str(), nullptr, nullptr, &error) != SQLITE_OK)
        std::fprintf(stderr, "stage %d isn't open: %s\n", stage, error);
    sqlite3_close(database);
}

struct Attempt {
    int level = 0;
    stageData end;
    bool won = false;
    std::string story;  // towards the first goal, and lost, after each minute
};

Attempt attempt(const vexa_table_stage& stage, int level, int seed) {
    const auto folder = std::filesystem::temp_directory_path() / ("stage-" + engine::randomHex(8));
    play(folder, level, seed, [] { return true; });
    openStage(folder, stage.id);
    Attempt attempt;
    Diary diary;
    std::optional<Newcomer> player;
    int minutes = 0;
    engine::Registration ended;
    play(folder, level, seed, [&] {
        if (!player) {
            player.emplace(diary, engine::clock().now() + 1e6);
            attempt.level = HospitalInfo::getInstance().GetLevel();
            ended = StageMgr::getInstance().ended.listen([&](const StageMgr::Result& result) {
                attempt.end = result.stage;
                attempt.won = result.how == StageEnds::How::won;
            });
        }
        player->play();
        const stageData& now = StageMgr::getInstance().present();
        if (now.isOn() && now.pass_time / 60 > minutes) {
            ++minutes;
            attempt.story += " " + std::to_string(now.tally.towards(stage.goal(0))) + "-" +
                             std::to_string(now.tally.lost + now.tally.died);
        }
        return attempt.end.isOn();
    });
    std::filesystem::remove_all(folder);
    return attempt;
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto number = [&](int word, int otherwise) {
        return count > word ? std::atoi(words[word]) : otherwise;
    };
    const int first = number(1, 1), last = number(2, 9), attempts = number(3, 3), grown = number(4, 0);
    loadTables(GAME_RESOURCES "/data");
    std::puts("stage level  won seconds  towards its goals  cured lost died of  minute by minute");
    for (int step = first; step <= last; ++step) {
        const auto& stage = *vexa_table_stage::get_data(step);
        std::array<int, 4> with_stars{};
        for (int seed = 1; seed <= attempts; ++seed) {
            const Attempt played = attempt(stage, stage.unlock + grown, seed);
            const StageTally& tally = played.end.tally;
            const int stars = played.won ? stage.starsFor(played.end.pass_time) : 0;
            ++with_stars.at(static_cast<std::size_t>(stars));
            std::printf("%5d %5d %4d %7d  %8d/%d %6d/%d  %5d %4d %4d %d %s\n", step, played.level, stars,
                        played.end.pass_time, tally.towards(stage.goal(0)), stage.num[0],
                        tally.towards(stage.goal(1)), stage.num[1], tally.cured, tally.lost, tally.died,
                        tally.ended, played.story.c_str());
            std::fflush(stdout);
        }
        std::printf("%5d: %d of %d won, %d with two stars, %d with three\n", step, attempts - with_stars[0],
                    attempts, with_stars[2], with_stars[3]);
    }
}
