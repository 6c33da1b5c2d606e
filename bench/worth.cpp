// What it is worth to do something: a challenge that is won for the first time, the same one again, an
// emergency, and a night away in the kept hospitals, each beside the same minutes in which nobody touches
// anything.
//
//     build/game/bench/bench_worth [TRIES [LEVEL ...]]
//
// STAGE=14 plays that challenge instead of the latest one of the level, and PLACE=2 the second emergency.
#include <sqlite3.h>

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/contests/emergencies.h"
#include "app/contests/stage_mgr.h"
#include "app/hospital_info.h"
#include "app/progress/offline_rewards.h"
#include "data/items.h"
#include "data/progress.h"
#include "data/stages.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "engine/registration.h"
#include "evening/hands.h"
#include "figure.h"
#include "levels.h"
#include "play_game.h"

namespace {

// A Wednesday, on which nothing else goes on.
constexpr std::int64_t wednesday = 1'699'952'400 + 86400;

// `nothing` is the idle play with which the others are compared.
enum class What { nothing, first_win, replay, emergency };

struct Held {
    double experience = 0, coins = 0;
};

// What was gained by each second.
struct Minutes {
    // Sums since the beginning, with the second as index: `gained[60]` is all that came in during
    // the first minute, not what the 60th second brought.
    std::vector<Held> gained;
    // How many seconds were noted when the contest ended; 0 as long as it goes on, and always 0 in
    // idle play.
    std::size_t ended = 0;
    // The outcome in words, such as "7/10" for an emergency or "3 stars" for a challenge. It stays
    // blank if the contest didn't end in time.
    std::string how;
    Earnings night;  // what waited the next morning, where nothing else was going on
};

// Without what new levels have given: that comes sooner or later.
class Purse {
 public:
    // The first call sets the starting point and gives zeros. Later calls give the difference from
    // it, so one purse belongs to one run of the game.
    Held gained() {
        const auto& hospital = HospitalInfo::getInstance();
        const Held now{static_cast<double>(hospital.getExperienceVal()),
                       static_cast<double>(hospital.getCoins())};
        if (!level_) level_ = hospital.getLevel(), began_ = now;
        // Moves the starting point for each level reached, also when there are several at once.
        // Say it began with 900 XP in a level that takes 1,000, and now there are 50 in the next:
        // the start becomes -100, and 50 + 100 = 150 were gained. Coins given for the level are
        // added to the start and so drop out of the gain.
        for (; level_ < hospital.getLevel(); ++level_) {
            began_.experience -= HospitalLevelRow::get(level_)->exp;
            const HospitalLevelRow& reached = *HospitalLevelRow::get(level_ + 1);
            if (reached.unlock5 == money_item) began_.coins += reached.num5;
        }
        return {now.experience - began_.experience, now.coins - began_.coins};
    }

 private:
    int level_ = 0;
    Held began_;
};

// The kept hospitals have won those before it with three stars.
int stageAt(int level, What what) {
    // A named challenge is taken for the first win and for the replay alike; play() then decides
    // whether it counts as won before.
    if (const char* const named = std::getenv("STAGE")) return std::atoi(named);
    // The last row that the level has unlocked wins, so this relies on the table being in order.
    int latest = 1;
    for (const StageRow& stage : StageRow::all())
        if (stage.unlock <= level) latest = stage.id;
    return what == What::replay ? latest - 1 : latest;
}

// Only between two runs of the game, when it doesn't have the database open itself.
void change(const std::filesystem::path& folder, const std::string& changes) {
    sqlite3* database = nullptr;
    sqlite3_open((folder / "hospitals.db").c_str(), &database);
    // Several statements may stand in `changes`; the first that fails ends them. A missing file is
    // noticed here too: SQLite would open an empty database, which lacks the tables.
    require(sqlite3_exec(database, changes.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK,
            "no such hospital");
    sqlite3_close(database);
}

// Goes on in the folder that the idle play has left behind. The morning is counted from the start
// of Wednesday, so the 20 minutes of idle play are part of the eight hours.
Earnings sleep(const Options& options, int seed) {
    constexpr int night = 8 * 3600;
    Earnings earned;
    playGame(options, wednesday + night, seed, 600, [&] {
        earned = OfflineRewards::getInstance().earnings();
        return earned.came > 0;
    });
    return earned;
}

Minutes play(int level, What what, int seed) {
    // After a contest the house fills again.
    constexpr std::size_t afterwards = 60, longest = 1200;
    Options options;
    options.data = std::filesystem::temp_directory_path() / ("worth-" + engine::randomHex(8));
    options.language = "en";
    options.neighbours = 0;
    options.hospital = level;
    // Ends as soon as it is asked, for it only has to put up the hospital whose database is
    // changed next.
    playGame(options, wednesday, seed, 600, [] { return true; });
    const int stage = stageAt(level, what);
    std::string won = "DELETE FROM stage_best;";
    // Wins are written for all challenges before the one to be played, and for a replay also for
    // that one. If the latest is 14, the first win plays 14 and the replay plays 13, and both find
    // 1 to 13 won. With STAGE=14 the replay finds 1 to 14 won.
    for (int one = 1; one < stage + (what == What::replay); ++one)
        won += "INSERT INTO stage_best SELECT player, " + std::to_string(one) + ", 1, 0 FROM hospital;";
    change(options.data, won);

    Minutes minutes;
    Purse purse;
    Hands hands(Hands::good);
    std::optional<double> began;
    bool taken_on = false;
    // Out here because the listener has to last from the first call of the function below until
    // the contest ends.
    engine::Registration listening;
    playGame(options, wednesday + 60, seed, 3600, [&] {
        auto& emergencies = Emergencies::getInstance();
        const auto end = [&](std::string how) {
            minutes.ended = minutes.gained.size();
            minutes.how = std::move(how);
        };
        if (!began) {
            began = engine::clock().now();
            if (what == What::emergency) {
                emergencies.askForBatches();
                // Listens before the emergency is created, so its end can't be missed. `end` is
                // copied, as the original is gone when this call returns, while `minutes` lives on
                // in play(). The text is made before claim(), because `over` refers to the present
                // emergency.
                listening = emergencies.ended.listen([&, end] {
                    const Emergency& over = *Emergencies::getInstance().present();
                    end(std::to_string(over.num) + "/" + std::to_string(over.row().num));
                    Emergencies::getInstance().claim();
                });
            } else if (what != What::nothing) {
                listening = StageMgr::getInstance().ended.listen([end](const StageMgr::Result& result) {
                    // A challenge that isn't won counts as 0 stars, whatever its time.
                    const bool won = result.how == StageEnds::How::won;
                    const auto& row = *StageRow::get(result.stage.cur_step);
                    end(std::to_string(won ? row.starsFor(result.stage.pass_time) : 0) + " stars");
                });
                StageMgr::getInstance().startStage(stage);
            }
        }
        // PLACE counts from 1, the batches from 0: PLACE=2 takes `batches()[1]`.
        const char* const place = std::getenv("PLACE");
        const EmergencyBatch& batch =
            emergencies.batches()[place ? static_cast<std::size_t>(std::atoi(place) - 1) : 0];
        // The batches were only asked for in the first call, so this waits until there is a kind,
        // and then creates the emergency just once.
        if (what == What::emergency && !taken_on && batch.kind) {
            taken_on = true;
            emergencies.create(batch.kind, false);
        }
        if (what != What::nothing) hands.play();
        // If more than a second has passed since the last call, the loop fills the gap, so that
        // index and second stay the same: with 5 entries and `second` at 6, two are added.
        const auto second = static_cast<std::size_t>(engine::clock().now() - *began);
        while (minutes.gained.size() <= second) minutes.gained.push_back(purse.gained());
        // A contest that ended after 300 seconds is watched until there are 361 entries. Without
        // an end it stops at 1,201, as idle play does.
        return minutes.gained.size() > (minutes.ended ? minutes.ended + afterwards : longest);
    });
    // Before the folder is removed, since the night needs the same hospital.
    if (what == What::nothing) minutes.night = sleep(options, seed);
    std::filesystem::remove_all(options.data);
    return minutes;
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto [tries, levels] = Levels(count, words, 2, {20, 30, 40, 55});
    constexpr std::pair<What, const char*> contests[] = {
        {What::first_win, "first win"}, {What::replay, "again"}, {What::emergency, "emergency"}};
    std::puts("level             minutes     XP   idle      coins     idle   on top, in minutes of idling");
    for (const int level : levels) {
        for (int seed = 1; seed <= tries; ++seed) {
            // Idle play is repeated for each seed, and the contests below are held against the one
            // with their own seed.
            const Minutes idle = play(level, What::nothing, seed);
            const Held& alone = idle.gained.back();
            const double all = static_cast<double>(idle.gained.size()) / 60;
            const Earnings& night = idle.night;
            // A night is told in minutes of idling: if 20 minutes alone bring 400 XP and the night
            // 3,000, it is worth 3,000 / 400 * 20 = 150 minutes.
            std::printf("%5d %-9s %4d/%-4d      %10lld %20lld            %+5.1f XP %+5.1f coins\n", level,
                        "night", night.cured, night.came, night.experience, night.money,
                        static_cast<double>(night.experience) / alone.experience * all,
                        static_cast<double>(night.money) / alone.coins * all);
            std::fflush(stdout);
            for (const auto& [what, name] : contests) {
                const Minutes played = play(level, what, seed);
                // The last second that both have noted, so that equal times are compared: 361
                // entries beside 1,201 give 360, which is 6 minutes.
                const std::size_t last = std::min(played.gained.size(), idle.gained.size()) - 1;
                const Held &gained = played.gained[last], &without = idle.gained[last];
                const double minutes = static_cast<double>(last) / 60;
                // "On top" is what the contest brought beyond idling, in minutes of idling: 180 XP
                // instead of 120 in 6 minutes are (1.5 - 1) * 6 = +3.0. It is negative where
                // idling would have brought more.
                std::printf("%5d %-9s %-8s %4.1f %11.0f %11.0f %8.0f %8.0f   %+5.1f XP %+5.1f coins\n", level,
                            name, played.how.c_str(), minutes, gained.experience, without.experience,
                            gained.coins, without.coins,
                            (gained.experience / without.experience - 1) * minutes,
                            (gained.coins / without.coins - 1) * minutes);
                std::fflush(stdout);
            }
        }
    }
    figure("measured", static_cast<double>(levels.size()), "");
    return verdict();
}
