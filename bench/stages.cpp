// The challenge stages, each played in a hospital that has just reached its level, by somebody who plays
// sensibly: how many of the attempts are won, and with how many stars.
//
//     build/game/bench/bench_stages [FIRST [LAST [ATTEMPTS [LEVELS]]]]
//
// With LEVELS, the hospital has grown by so many since then. The hospitals are the kept ones, another for
// each attempt. Two run at a time, or as many as JOBS says. With STORY=1 each of them is told as well. With
// UPGRADES=2 there are two more rooms where the patients wait longest.
#include <sqlite3.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "app/contests/emergencies.h"
#include "app/contests/stage_mgr.h"
#include "app/dataModel/hospital_info.h"
#include "app/life/on_show.h"
#include "app/people/role_manger.h"
#include "app/rooms/constructs_mgr.h"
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
void play(const std::filesystem::path& folder, int seed, Done done) {
    Options options;
    options.data = folder;
    options.language = "en";
    options.neighbours = 0;
    playGame(options, monday, seed, 3600, std::move(done));
}

// As whoever begins the stage comes to it: the stages before it are won, and the rooms fit its patients.
std::string preparation(const vexa_table_stage& stage, int level, const Rooms& rooms) {
    Rooms work;
    for (std::size_t i = 0; i < stage.p.size() && stage.p[i]; ++i) {
        const int disease = vexa_table_patient::get_data(stage.p[i])->disease;
        addWork(work, level, stage.p[i], stage.r[i], vexa_table_disease::get_data(disease)->vod_index);
    }
    return "INSERT INTO stage_best SELECT player, " + std::to_string(stage.id - 1) +
           ", 400, 0 FROM hospital WHERE " + std::to_string(stage.id) + " > 1;" + fit(work, rooms) +
           (std::getenv("PREPARE")
                ? std::string("UPDATE record SET value = value + ") + std::getenv("PREPARE") + " * " +
                      std::to_string(level * level) + " WHERE key = 'hm';"
                : std::string());
}

// Plain, so that a process of its own can leave it behind.
struct Attempt {
    int stage, seed;
    int level = 0, stars = 0, seconds = 0;
    std::array<int, 2> towards{};
    int cured = 0, lost = 0, died = 0;
    std::array<int, 20> why{};           // patients have left, by the numbers of the reasons
    std::array<StageTally, 80> after{};  // each quarter of a minute
    UseOfTime use{};
};

void keep(Attempt& attempt, const StageMgr::Result& result) {
    const vexa_table_stage& row = *vexa_table_stage::get_data(attempt.stage);
    const StageTally& tally = result.stage.tally;
    attempt.seconds = result.stage.pass_time;
    attempt.stars = result.how == StageEnds::How::won ? row.starsFor(attempt.seconds) : 0;
    attempt.towards = {tally.towards(row.goal(0)), tally.towards(row.goal(1))};
    attempt.cured = tally.cured;
    attempt.lost = tally.lost;
    attempt.died = tally.died;
}

// Named after the process that asks first: the others come from it.
const std::filesystem::path& hospitals() {
    static const auto folder =
        std::filesystem::temp_directory_path() / ("stages-" + std::to_string(::getpid()));
    return folder;
}

// Half an hour of looking after the house alone: staff for every room, plants, heaters and drinks.
void prepare(const std::filesystem::path& folder, int seed) {
    Diary diary;
    std::optional<Newcomer> player;
    double bedtime = 0;
    Options options;
    options.data = folder;
    options.language = "en";
    options.neighbours = 0;
    playGame(options, saturday, seed, 3600, [&] {
        if (!player) {
            bedtime = engine::clock().now() + 1200;
            player.emplace(diary, bedtime, Habits{.takes_offers = false, .goes_out = false});
        }
        player->play();
        return engine::clock().now() > bedtime;
    });
    // Nobody begins with tired staff.
    sqlite3* database = nullptr;
    sqlite3_open((folder / "hospitals.db").c_str(), &database);
    sqlite3_exec(database, "UPDATE member SET energy = max(energy, 90), morale = max(morale, 90)", nullptr,
                 nullptr, nullptr);
    sqlite3_close(database);
}

// The batch for which there are the most rooms, and the easiest of these.
int easiestBatch() {
    int best = 0;
    std::pair<int, int> best_worth;
    for (const EmergencyBatch& batch : Emergencies::getInstance().batches()) {
        const auto* const kind = vexa_table_patient::get_data(batch.kind);
        if (!kind) return 0;
        const auto& disease = *vexa_table_disease::get_data(kind->disease);
        int fewest = ConstructsMgr::getInstance().getRoomCountByType(disease.heal);
        for (const int room : disease.lv)
            if (room) fewest = std::min(fewest, ConstructsMgr::getInstance().getRoomCountByType(room));
        const std::pair worth{std::min(fewest, 2), -disease.vod};
        if (fewest == 0 || (best && worth <= best_worth)) continue;
        best = batch.kind;
        best_worth = worth;
    }
    return best;
}

void playEmergency(const std::filesystem::path& folder, Attempt& attempt, Hands& hands) {
    bool asked = false, taken = false, is_over = false;
    engine::Registration ended;
    auto keepIt = [&] {
        const auto& now = Emergencies::getInstance().present();
        attempt.towards = {now->num, now->row().num};
        attempt.seconds = now->row().time - now->secondsLeft();
        attempt.stars = now->isPerfect() ? 3 : 0;
        is_over = true;
    };
    play(folder, attempt.seed, [&] {
        auto& emergencies = Emergencies::getInstance();
        if (!asked) {
            asked = true;
            attempt.level = HospitalInfo::getInstance().GetLevel();
            ended = emergencies.ended.listen(keepIt);
            emergencies.askForBatches();
        }
        if (!taken && easiestBatch()) {
            taken = true;
            emergencies.create(easiestBatch(), false);
        }
        hands.play();
        attempt.use = hands.use;
        return is_over;
    });
    std::filesystem::remove_all(folder);
}

// Each in a hospital of its own.
void play(Attempt& attempt, int levels) {
    const auto folder = hospitals() / (std::to_string(attempt.stage) + "-" + std::to_string(attempt.seed));
    const vexa_table_stage& stage = *vexa_table_stage::get_data(attempt.stage);
    const char* const kept = std::getenv("KEPT");
    const char* const more = std::getenv("UPGRADES");
    const auto cached =
        std::filesystem::path(kept ? kept : "/nowhere") /
        (std::to_string(attempt.stage) + "-" + std::to_string(attempt.seed) + "-" + (more ? more : "0") +
         (std::getenv("PREPARE") ? "p" : "") + "-" + std::to_string(levels));
    if (std::filesystem::exists(cached)) {
        std::filesystem::copy(cached, folder, std::filesystem::copy_options::recursive);
    } else {
        putUpHospital(folder, saturday, stage.unlock + levels, attempt.seed,
                      [&](int level, const Rooms& rooms) { return preparation(stage, level, rooms); });
        if (std::getenv("PREPARE")) prepare(folder, attempt.seed);
        if (kept) std::filesystem::copy(folder, cached, std::filesystem::copy_options::recursive);
    }
    const Hands::Kind kind = Hands::kindOf(std::getenv("PLAYER"));
    Hands hands(kind);
    if (std::getenv("EMERGENCY")) return playEmergency(folder, attempt, hands);
    Diary diary;
    std::optional<Newcomer> player;
    bool is_over = false;
    engine::Registration ended;
    play(folder, attempt.seed, [&] {
        if (!player) {
            attempt.level = HospitalInfo::getInstance().GetLevel();
            player.emplace(diary, engine::clock().now() + 1e6);
            ended = StageMgr::getInstance().ended.listen([&](const StageMgr::Result& result) {
                keep(attempt, result);
                is_over = true;
            });
            StageMgr::getInstance().startStage(attempt.stage);
        }
        if (kind == Hands::Kind::builder) player->play();
        hands.play();
        attempt.use = hands.use;
        const stageData& now = StageMgr::getInstance().present();
        const auto quarter = static_cast<std::size_t>(now.pass_time / 15);
        if (now.isOn() && quarter < attempt.after.size()) attempt.after[quarter] = now.tally;
        if (!is_over)
            for (const auto& [tens, chapter] : diary.chapters)
                for (const auto& [why, number] : chapter.left)
                    attempt.why.at(static_cast<std::size_t>(why)) = number;
        return is_over;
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
    std::printf("        %d stars %4d s, %d and %d, cured %d lost %d died %d\n", played.stars, played.seconds,
                played.towards[0], played.towards[1], played.cured, played.lost, played.died);
    played.use.tell();
    for (std::size_t analysis = 0; analysis < played.why.size(); ++analysis)
        if (played.why[analysis])
            std::printf("%17d  %s\n", played.why[analysis], adviceText(LeaveReason(analysis), 0).c_str());
}

void tell(std::span<const Attempt> of_a_stage, bool with_story) {
    const vexa_table_stage& row = *vexa_table_stage::get_data(of_a_stage.front().stage);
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
}
