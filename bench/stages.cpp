// The challenges, each played in a hospital that has just reached its level: how many of the attempts are
// won, and with how many stars.
//
//     build/game/bench/bench_stages [FIRST [LAST [ATTEMPTS [LEVELS]]]]
//
// With LEVELS, the hospital has grown by so many since then. It is another one for each attempt. PLAYER says
// who plays: nobody; slow, ordinary or good, who only tap; or else somebody who builds and hires meanwhile
// too. The good one has prepared: there are two more rooms where patients wait longest, and the staff is
// rested.
//
// Two run at a time, or as many as JOBS says. STORY=1 tells of each. KEPT=DIR keeps the hospitals for the
// next run.
#include <sqlite3.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/contests/stage_mgr.h"
#include "app/hospital_info.h"
#include "data/patients.h"
#include "data/stages.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "evening/grown.h"
#include "evening/hands.h"
#include "evening/newcomer.h"
#include "figure.h"
#include "play_game.h"
#include "ui/patients/disease_facts.h"

namespace {

// On the weekend nobody thinks of challenges.
constexpr std::int64_t saturday = 1'700'298'000, monday = saturday + 2 * 86400;

// The game on this folder, until `done` says so. It is asked once the hospital stands.
template <class Done>
void play(const std::filesystem::path& folder, std::int64_t date, int seed, Done done) {
    Options options;
    options.data = folder;
    options.language = "en";
    options.neighbours = 0;
    playGame(options, date, seed, 3600, std::move(done));
}

// As whoever begins the stage comes to it: the stages before it are won, and the rooms fit its patients.
std::string preparation(const StageRow& stage, int level, const Rooms& rooms) {
    Rooms work;
    for (std::size_t i = 0; i < stage.p.size() && stage.p[i]; ++i) {
        const int disease = PatientRow::get(stage.p[i])->disease;
        addWork(work, level, stage.p[i], stage.r[i], DiseaseRow::get(disease)->stage_factor);
    }
    return "INSERT OR IGNORE INTO stage_best SELECT player, " + std::to_string(stage.id - 1) +
           ", 400, 0 FROM hospital WHERE " + std::to_string(stage.id) + " > 1;" + fit(work, rooms);
}

// --- Whoever prepares has saved for it, sees to the house for twenty minutes (staff for every room, plants,
// heaters and drinks), and gives everybody a good night.

std::string savings(int level) {
    return "UPDATE record SET value = value + " + std::to_string(100 * level * level) + " WHERE key = 'hm';";
}

void change(const std::filesystem::path& folder, const std::string& changes) {
    sqlite3* database = nullptr;
    sqlite3_open((folder / "hospitals.db").c_str(), &database);
    sqlite3_exec(database, changes.c_str(), nullptr, nullptr, nullptr);
    sqlite3_close(database);
}

void prepare(const std::filesystem::path& folder, int seed) {
    constexpr double minutes = 20;
    Diary diary;
    std::optional<Newcomer> player;
    double bedtime = 0;
    play(folder, saturday, seed, [&] {
        if (!player) {
            bedtime = engine::clock().now() + 60 * minutes;
            player.emplace(diary, bedtime, Habits{.takes_offers = false, .goes_out = false});
        }
        player->play();
        return engine::clock().now() > bedtime;
    });
    change(folder, "UPDATE member SET energy = max(energy, 90), morale = max(morale, 90)");
}

// --- An attempt

enum class Who { builder, nobody, slow, ordinary, good };

Who whoPlays() {
    const char* const named = std::getenv("PLAYER");
    const std::string_view name = named ? named : "";
    return name == "nobody"     ? Who::nobody
           : name == "slow"     ? Who::slow
           : name == "ordinary" ? Who::ordinary
           : name == "good"     ? Who::good
                                : Who::builder;
}

// Plain, so that a process of its own can leave it behind.
struct Attempt {
    int stage, seed;
    int level = 0, stars = 0, seconds = 0;
    std::array<int, 2> towards{};  // the goals, at the end
    int taps = 0, asleep = 0;      // seconds that patients have lost so
    std::array<int, 20> why{};     // patients have left, by the numbers of the reasons
};

void keep(Attempt& attempt, const StageMgr::Result& result) {
    const StageRow& row = *StageRow::get(attempt.stage);
    attempt.seconds = result.stage.pass_time;
    attempt.stars = result.how == StageEnds::How::won ? row.starsFor(attempt.seconds) : 0;
    for (std::size_t goal = 0; goal < 2; ++goal)
        attempt.towards.at(goal) = result.stage.tally.towards(row.goal(goal));
    if (const auto worst = StageMgr::getInstance().setbacks().worst(false)) attempt.asleep = worst->asleep;
}

// Begins it, and hears of its end.
class Contest {
 public:
    explicit Contest(Attempt& attempt) {
        attempt.level = HospitalInfo::getInstance().getLevel();
        auto& stages = StageMgr::getInstance();
        ended_ = stages.ended.listen([this, &attempt](const StageMgr::Result& result) {
            keep(attempt, result);
            is_over_ = true;
        });
        stages.startStage(attempt.stage);
    }
    bool isOver() const { return is_over_; }

 private:
    bool is_over_ = false;
    engine::Registration ended_;
};

const std::filesystem::path& hospitals() {
    static const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("stages-" + std::to_string(::getpid()));
    return folder;
}

void putUp(const std::filesystem::path& folder, const Attempt& attempt, int levels, bool prepared) {
    const StageRow& stage = *StageRow::get(attempt.stage);
    const char* const kept = std::getenv("KEPT");
    const auto again =
        std::filesystem::path(kept ? kept : "") /
        (folder.filename().string() + "-" + std::to_string(levels) + (prepared ? "-prepared" : ""));
    constexpr auto whole = std::filesystem::copy_options::recursive;
    if (kept && std::filesystem::exists(again)) return std::filesystem::copy(again, folder, whole);
    if (prepared) ::setenv("UPGRADES", "2", 0);
    putUpHospital(folder, saturday, stage.unlock + levels, attempt.seed, [&](int level, const Rooms& rooms) {
        return preparation(stage, level, rooms) + (prepared ? savings(level) : "");
    });
    if (prepared) prepare(folder, attempt.seed);
    // Nobody begins among withered plants.
    change(folder, "UPDATE device SET since = " + std::to_string(monday));
    if (kept) std::filesystem::copy(folder, again, whole);
}

// Each in a hospital of its own.
void play(Attempt& attempt, int levels) {
    const auto folder = hospitals() / (std::to_string(attempt.stage) + "-" + std::to_string(attempt.seed));
    const Who who = whoPlays();
    putUp(folder, attempt, levels, who == Who::good);
    Diary diary;
    std::optional<Newcomer> player;
    std::optional<Contest> contest;
    Hands hands(who == Who::slow ? Hands::slow : who == Who::good ? Hands::good : Hands::ordinary);
    play(folder, monday, attempt.seed, [&] {
        if (!contest) {
            player.emplace(diary, engine::clock().now() + 1e6);
            contest.emplace(attempt);
        }
        if (who == Who::builder) {
            player->play();
        } else if (who != Who::nobody) {
            hands.play();
        }
        attempt.taps = hands.taps();
        if (contest->isOver()) return true;
        for (const auto& [tens, chapter] : diary.chapters)
            for (const auto& [why, number] : chapter.left)
                attempt.why.at(static_cast<std::size_t>(why)) = number;
        return false;
    });
    std::filesystem::remove_all(folder);
}

// Each in a process of its own, several at a time.
void playAll(std::span<Attempt> all, int levels) {
    const char* const jobs = std::getenv("JOBS");
    const int most = jobs ? std::max(1, std::atoi(jobs)) : 2;
    int running = 0;
    for (Attempt& one : all) {
        if (running == most) ::wait(nullptr), --running;
        if (::fork() == 0) {
            play(one, levels);
            ::_exit(0);
        }
        ++running;
    }
    while (running-- > 0) ::wait(nullptr);
}

void tell(const Attempt& played) {
    std::printf("        %d stars %4d s, %d and %d, %d taps, asleep for %d s\n", played.stars, played.seconds,
                played.towards[0], played.towards[1], played.taps, played.asleep);
    for (std::size_t analysis = 0; analysis < played.why.size(); ++analysis)
        if (played.why[analysis])
            std::printf("%17d  %s\n", played.why[analysis], adviceText(LeaveReason(analysis), 0, 0).c_str());
}

void tell(std::span<const Attempt> of_a_stage, bool with_story) {
    const StageRow& row = *StageRow::get(of_a_stage.front().stage);
    std::array<int, 4> with_stars{};
    std::string times;
    for (const Attempt& played : of_a_stage) {
        ++with_stars.at(static_cast<std::size_t>(played.stars));
        times += " " + (played.stars ? std::to_string(played.seconds) : "-");
    }
    const int number = static_cast<int>(of_a_stage.size());
    std::printf("%5d %5d %5d/%d %5d %5d   %4d %4d %4d  %s\n", row.id, of_a_stage.front().level,
                number - with_stars[0], number, with_stars[2], with_stars[3], row.time[0], row.time[1],
                row.time[2], times.c_str());
    if (with_story)
        for (const Attempt& played : of_a_stage) tell(played);
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const auto number = [&](int word, int otherwise) {
        return count > word ? std::atoi(words[word]) : otherwise;
    };
    const int first = number(1, 1), last = number(2, 45), tries = number(3, 3), grown = number(4, 0);
    loadTables(GAME_RESOURCES "/data");
    loadTexts(GAME_RESOURCES "/data/lang");
    selectLanguage("en");
    const std::size_t all = static_cast<std::size_t>((last - first + 1) * tries);
    void* const shared =
        ::mmap(nullptr, all * sizeof(Attempt), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (shared == MAP_FAILED) return 1;
    const std::span attempts(static_cast<Attempt*>(shared), all);
    for (std::size_t i = 0; i < all; ++i)
        attempts[i] = {.stage = first + static_cast<int>(i) / tries, .seed = 1 + static_cast<int>(i) % tries};
    std::filesystem::create_directories(hospitals());
    playAll(attempts, grown);
    std::filesystem::remove_all(hospitals());
    std::puts("stage level  won  two three   time1 2 3   each win took");
    for (std::size_t i = 0; i < all; i += static_cast<std::size_t>(tries))
        tell(attempts.subspan(i, static_cast<std::size_t>(tries)), std::getenv("STORY"));
    const auto played = std::ranges::count_if(attempts, [](const Attempt& one) { return one.seconds > 0; });
    figure("attempts that were played", static_cast<double>(played), "");
    require(played == std::ssize(attempts), "some were never begun");
    return verdict();
}
