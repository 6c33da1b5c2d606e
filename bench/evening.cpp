// A player's evenings, played by somebody who plays sensibly: four hours on the first and an hour on each
// after that. How soon each level comes, what is earned, cured and lost, why patients left, and how long
// there is nothing to do.
//
//     build/game/bench/bench_evening [MINUTES [DIR [DAY [SEED]]]]
//
// With a folder, the hospital stays there: build/game/hospital --data DIR goes on in it, and so does this, on
// the day that comes after those it has seen. Another seed is somebody else with other luck; the hospital of
// each level then stays in DIR/levels as well, for tools/town.py.
//
// ALONE=1: whoever takes nothing of what is offered beside the hospital. FROM=40 begins in the kept hospital
// of that level, on an ordinary evening of an hour. LAZY=staff,upgrade,second,board: who from level 10 on
// trains and replaces nobody, upgrades only for quests, builds no second room of a kind and reads no report.
// LAZY=everything has left the game open and isn't there. PACE=1 lets in as many patients as may come, PACE=6
// the fewest. SAVES=1 buys only what quests ask for. WANTS=1 tells at each level from 2 to 12 what there is
// to buy, a minute after it was reached. HOUR=1 tells each minute apart, with the two purchases that the game
// names, and what each upgrade, book and move would bring.
#include <sqlite3.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/advisor/phone_calls.h"
#include "app/app.h"
#include "app/contests/busy.h"
#include "app/events/season_pass.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/tile_mgr.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/progress/foresight.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/main_quests.h"
#include "app/progress/research.h"
#include "app/rooms/builders.h"
#include "app/rooms/room.h"
#include "app/rooms/room_mgr.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "engine/clock.h"
#include "engine/digest.h"
#include "engine/engine.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/unseen.h"
#include "engine/widgets/button.h"
#include "evening/newcomer.h"
#include "evening/wants.h"
#include "figure.h"
#include "start.h"
#include "ui/patients/disease_facts.h"

namespace {

bool click(const char* widget) {
    engine::Node* const node = engine::stage().scene().find(widget);
    if (!node || !node->shown()) return false;
    dynamic_cast<engine::Button&>(*node).click();
    return true;
}

constexpr double first_evening = 240, later_evenings = 60;
// Who leaves out this has left the game open, and is somewhere else.
constexpr const char* everything = "everything";
constexpr std::int64_t first_day = 1'699'952'400, day_seconds = 86400;

// At the end of a minute: what the hospital has learned and what has come in since the beginning, whatever
// for; how much the purse held at most, and what the cheapest purchases cost that are felt, and that are
// great. Nobody buys anything while a contest has sent the day's patients away.
struct Minute {
    int level;
    long long learned, earned, most_held, felt_for, great_for;
    bool in_contest;
};

// What is known of the play so far, in minutes of it.
struct Story {
    std::uint64_t seed = 0;  // 0 keeps nothing
    int begins_at = 1;       // the level of the hospital in which the player begins
    bool takes_offers = true;
    std::string leaves_out = {};  // as in Habits
    Diary diary;
    double played = 0;
    int day = 1, level = 1;
    std::map<int, double> reached;
    // Why patients left, in the words of the report board. These depend on the hospital, which is gone in the
    // end.
    std::map<LeaveReason, std::string> reasons = {{LeaveReason::none, "cured"}};
    // Of the season pass, at the end of each evening.
    std::map<int, int> pass_levels;
    double longest_wait_first = 0, longest_wait_later = 0;
    // All that the hospital had learned at the beginning.
    long long experience_before = 0;
    long long earned = 0, most_held = 0;
    std::vector<Minute> minutes = {};
};

long long experienceSoFar() {
    const auto& hospital = HospitalInfo::getInstance();
    long long all = hospital.getExperienceVal();
    for (int level = 1; level < hospital.getLevel(); ++level) all += HospitalLevelRow::get(level)->exp;
    return all;
}

void tellLine(const Story& story, double minute, const Newcomer& newcomer) {
    std::printf("%4d %7.1f %6d %9lld %9lld %6d %5d %5d  %s\n", story.day, minute, story.level,
                static_cast<long long>(HospitalInfo::getInstance().getCoins()),
                experienceSoFar() - story.experience_before, story.diary.cured(), story.diary.lost(),
                static_cast<int>(TileMgr::getInstance().getUnlockedLands().size()),
                newcomer.savesFor().c_str());
    std::fflush(stdout);
}

// The two that the game names, what they cost and what they bring; then what a cure teaches now, and what
// would make it more, in percent.
void tellWhatTeaches() {
    for (const BestBuy& one : namedBuys())
        std::printf("    %s%s for %lld: %+.1f %%, %.0f coins an hour\n", nameOf(one).c_str(),
                    isTooDear(one) ? " (too dear)" : "", one.cost, one.more.percent, one.coins);
    std::printf("    a cure teaches %.0f;", learnedNow());
    if (const auto move = bestMove()) std::printf(" move +%.1f", move->more.percent);
    if (const auto reader = bestReader()) std::printf(" books +%.1f", reader->more.percent);
    for (const Upgrade& one : upgrades()) {
        if (one.can_begin) std::printf(" %d:+%.1f for %d", one.kind, one.more.percent, one.cost);
    }
    std::puts("");
}

// For each minute: the purse and the rating, what the quest wants, what the coins would buy at once, and who
// has called since the last one.
class Minutes {
 public:
    void look(const Story& story, double minute) {
        if (!calls_)
            calls_ = PhoneCalls::getInstance().rings.listen(
                [this] { rang_ += " " + std::to_string(PhoneCalls::getInstance().events().back().kind); });
        if (minute < next_ || !app().isMyCity) return;
        next_ = std::floor(minute) + 1;
        const auto& quests = MainQuests::getInstance();
        const auto coins = HospitalInfo::getInstance().getCoins();
        const int level = HospitalInfo::getInstance().getLevel();
        std::string buys;
        auto& rooms = RoomMgr::getInstance();
        std::map<int, int> upgrades;
        for (const auto& [id, room] : rooms.getAllRooms()) {
            const auto* const next = roomUpgrade(room->getRoomType(), room->getRoomLevel(), level);
            if (next && next->unlock <= level && room->getRoomStatus() == RoomStatus::active)
                ++upgrades[next->cost];
        }
        for (const auto& [cost, number] : upgrades)
            buys += (cost <= coins ? " +" : " -") + std::to_string(cost) + "x" + std::to_string(number);
        for (const auto& type : RoomTypeRow::all()) {
            const auto price = roomPrice(type.id, 0);
            if (price && type.id >= 99 && type.unlock_lv <= level && !rooms.getRoomCountByType(type.id))
                buys += " room" + std::to_string(type.id) + ":" + std::to_string(price->money);
        }
        for (const auto& line : Research::getInstance().lines()) {
            if (line.state == Research::Line::State::open && line.next && !Research::getInstance().getLevel())
                buys += " tech" + std::to_string(line.reached->id) + ":" +
                        std::to_string(line.reached->upgrade_money);
        }
        std::printf(
            "MIN %3.0f L%d %7lld coins of %lld %3lld gems rating %d q%d %lld/%lld%s builders %d |%s | "
            "calls%s\n",
            minute, story.level, static_cast<long long>(coins), story.earned,
            static_cast<long long>(HospitalInfo::getInstance().getGems()),
            HospitalInfo::getInstance().getPrestige(), quests.quest() ? quests.quest()->id : 0,
            static_cast<long long>(quests.tally().now), static_cast<long long>(quests.tally().needed),
            quests.isDone() ? "!" : "", Builders::getInstance().getIdleNum(), buys.c_str(), rang_.c_str());
        rang_.clear();
        tellWhatTeaches();
    }

 private:
    double next_ = 0;
    std::string rang_;
    std::optional<engine::Registration> calls_;
};

// As it stands at this moment, while its server goes on.
void keepHospital(const std::filesystem::path& folder, int level) {
    std::filesystem::create_directories(folder / "levels");
    const auto file = folder / "levels" / (std::to_string(level) + ".db");
    std::filesystem::remove(file);
    sqlite3* database = nullptr;
    sqlite3_open_v2((folder / "hospitals.db").c_str(), &database, SQLITE_OPEN_READONLY, nullptr);
    const std::string copy = "VACUUM INTO '" + file.string() + "'";
    if (sqlite3_exec(database, copy.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        std::fprintf(stderr, "level %d isn't kept: %s\n", level, sqlite3_errmsg(database));
    sqlite3_close(database);
}

// From some level on there is always something to want: before it, nobody asks.
Minute thisMinute(Story& story) {
    constexpr int from_level = 20;
    constexpr double felt = 5, great = 10;  // percent more experience, or more coins
    constexpr std::array by_themselves = {Busy::summer, Busy::stage, Busy::tournament};
    Minute minute{.level = HospitalInfo::getInstance().getLevel(),
                  .learned = experienceSoFar() - story.experience_before,
                  .earned = story.earned,
                  .most_held = std::exchange(story.most_held, 0),
                  .in_contest = std::ranges::any_of(by_themselves, goesOn)};
    if (minute.level < from_level) return minute;
    minute.felt_for = minute.great_for = std::numeric_limits<long long>::max();
    const hospital::Hour* const hour = Foresight::getInstance().hours().usual();
    const auto add = [&minute, hour](const LearnedMore& more, double coins, long long cost) {
        const double percent = std::max(more.percent, hour ? 100 * coins / hour->coins : 0);
        if (percent >= felt) minute.felt_for = std::min(minute.felt_for, cost);
        if (percent >= great) minute.great_for = std::min(minute.great_for, cost);
    };
    if (app().isMyCity) {
        for (const Upgrade& one : upgrades()) {
            if (one.can_begin) add(one.more, one.coins, one.cost);
        }
        for (const BestBuy& one : bestBuys()) add(one.more, one.coins, one.cost);
    } else if (!story.minutes.empty()) {  // whoever is visiting somebody else doesn't see the own ones
        minute.felt_for = story.minutes.back().felt_for;
        minute.great_for = story.minutes.back().great_for;
    }
    return minute;
}

void playEvening(const std::filesystem::path& folder, double minutes, Story& story) {
    Options options;
    options.data = folder;
    options.language = "en";
    // What a hospital was like is kept, and its neighbours aren't.
    if (story.seed) options.neighbours = 0;
    options.hospital = story.begins_at;
    const engine::Unseen pictures;
    engine::Engine engine({.resources = {GAME_RESOURCES, GAME_ART},
                           .data = folder,
                           .date = first_day + story.day * day_seconds,
                           .seed = story.seed * 1000 + static_cast<std::uint64_t>(story.day)});
    loadTexts(GAME_RESOURCES "/data/lang");
    selectLanguage(options.language);
    Game game(options);

    std::optional<Newcomer> newcomer;
    Minutes minutes_told;
    int wants_told = 1;
    bool started = false;
    double began = 0, next_line = 0;
    long long purse = 0;
    engine::RunSettings run;
    run.headless = true;
    // Nobody sees it: the hospital's own steps stay as small as ever.
    run.step = 1.0 / 15;
    run.waits = [&] { return game.busy(); };
    run.beside = [&] {
        game.update();
        if (!newcomer) {
            click("guest");
            started = started || click("play");
            if (!started || !app().login || !app().inMainScene) return;
            began = engine::clock().now();
            if (story.played == 0) story.experience_before = experienceSoFar();
            purse = HospitalInfo::getInstance().getCoins();
            run.seconds = began + minutes * 60;
            newcomer.emplace(story.diary, run.seconds,
                             Habits{.takes_offers = story.takes_offers,
                                    .leaves_out = story.leaves_out,
                                    .saves = std::getenv("SAVES") != nullptr});
            constexpr int usual_rest = 5;
            if (const char* const pace = std::getenv("PACE"))
                HospitalControls::getInstance().save(std::atoi(pace), usual_rest, false);
        }
        const long long coins = HospitalInfo::getInstance().getCoins();
        story.earned += std::max(0LL, coins - std::exchange(purse, coins));
        story.most_held = std::max(story.most_held, coins);
        if (story.leaves_out != everything) newcomer->play();
        const double minute = story.played + (engine::clock().now() - began) / 60;
        if (std::getenv("HOUR")) minutes_told.look(story, minute);
        if (std::getenv("WANTS") && story.level > wants_told && story.level <= 12 &&
            OnShow::getInstance().own() && minute > story.reached[story.level] + 1) {
            constexpr int lives = 3;
            wants_told = story.level;
            tellWants(lives);
        }
        while (static_cast<double>(story.minutes.size()) < minute) story.minutes.push_back(thisMinute(story));
        const int level = HospitalInfo::getInstance().getLevel();
        if (level <= story.level && minute < next_line) return;
        if (level > story.level) {
            story.reached[level] = minute;
            // Whoever goes on has kept that one before.
            if (story.seed && level == story.level + 1) keepHospital(folder, level);
        }
        story.level = std::max(level, story.level);
        tellLine(story, minute, *newcomer);
        next_line = minute + (story.day == 1 ? 10 : later_evenings);
    };
    engine::run(engine, run);
    story.played += minutes;
    double& longest = story.day == 1 ? story.longest_wait_first : story.longest_wait_later;
    longest = std::max(longest, newcomer->longestWait());
    story.pass_levels[story.day] = SeasonPass::getInstance().level();
    const auto putInWords = [&](const std::map<LeaveReason, int>& reasons) {
        for (const auto& [why, number] : reasons)
            if (why != LeaveReason::none) story.reasons[why] = adviceText(why, 0, 0);
    };
    for (const auto& [tens, chapter] : story.diary.chapters) putInWords(chapter.left);
    putInWords(story.diary.lost_in_emergencies);
    for (const auto& [name, task] : story.diary.longest) putInWords(task.sent_home);
    ++story.day;
}

void tellWhyPatientsLeft(const Story& story) {
    for (const auto& [tens, chapter] : story.diary.chapters) {
        std::printf("levels %d to %d: %d of %d cured\n", std::max(1, 10 * tens), 10 * tens + 9, chapter.cured,
                    chapter.cured + chapter.lost());
        std::multimap<int, LeaveReason, std::greater<>> by_number;
        for (const auto& [why, number] : chapter.left) by_number.emplace(number, why);
        for (const auto& [number, why] : by_number) {
            std::printf("%7d  %s\n", number, story.reasons.at(why).c_str());
        }
    }
}

// How each level felt: whether there was work, a place for a room, a quest on the board, and something new.
void tellLevels(const Diary& diary) {
    std::puts(
        "level  minutes     fees  deeds  firsts  no place  empty board  quest locked  longest with nothing "
        "new");
    for (const auto& [level, felt] : diary.levels) {
        std::printf("%5d %8.1f %8lld %6d %7d %9.1f %12.1f %13.1f %14.1f\n", level, felt.seconds / 60,
                    felt.fees, felt.deeds, felt.firsts, felt.without_place / 60, felt.with_empty_board / 60,
                    felt.longest_locked / 60, felt.longest_with_nothing_new / 60);
    }
}

// How the house was, for each ten levels: whether there was always work, and what the purse held beside the
// fees of an hour.
void tellHouse(const Diary& diary) {
    std::map<int, Diary::Level> tens;
    for (const auto& [level, felt] : diary.levels) {
        Diary::Level& all = tens[level / 10];
        all.seconds += felt.seconds;
        all.fees += felt.fees;
        all.patients += felt.patients;
        all.ordinary += felt.ordinary;
        all.spare += felt.spare;
        all.idle += felt.idle;
        all.often_idle += felt.often_idle;
        all.idle_cleaners += felt.idle_cleaners;
        all.purse += felt.purse;
        all.stars += felt.stars;
        for (const auto& [type, seconds] : felt.waiting) all.waiting[type] += seconds;
    }
    std::puts(
        "levels  minutes  patients  staff spare  idle  more than 2 of 10  cleaners idle  stars  fees an hour"
        "  purse in hours  more than two wait for");
    for (const auto& [ten, all] : tens) {
        std::string crowded;
        for (const auto& [type, seconds] : all.waiting) {
            if (seconds > 2 * all.seconds) crowded += " " + std::to_string(type);
        }
        const double hour = static_cast<double>(all.fees) * 3600 / all.seconds;
        const double ordinary = std::max(1., all.ordinary);
        std::printf("%3d to %2d %6.0f %9.0f %11.0f%% %4.0f%% %17.0f%% %13.0f%% %6.1f %13.0f %15.2f %s\n",
                    std::max(1, 10 * ten), 10 * ten + 9, all.seconds / 60, all.patients / all.seconds,
                    100 * all.spare / ordinary, 100 * all.idle / ordinary, 100 * all.often_idle / ordinary,
                    100 * all.idle_cleaners / all.seconds, all.stars / all.seconds, hour,
                    all.purse / all.seconds / std::max(1., hour), crowded.c_str());
    }
}

void tellContests(const Story& story) {
    const Diary& diary = story.diary;
    for (const auto& [stage, challenge] : diary.challenges)
        std::printf("challenge %d: %d of %d won\n", stage, challenge.won, challenge.played);
    std::printf("emergencies: %d, everybody saved in %d\n", diary.emergencies, diary.perfect);
    for (const auto& [why, number] : diary.lost_in_emergencies)
        std::printf("%7d  %s\n", number, story.reasons.at(why).c_str());
    std::printf("tricky patients: %d called, %d cured, %d lost; boxes opened: %d\n", diary.tricky_offered,
                diary.tricky_cured, diary.tricky_lost, diary.boxes);
    std::printf("tries behind the tournament's doors: %d, for %d points\n", diary.doors, diary.door_points);
    std::printf("shares of neighbours' donation boxes: %d, %lld coins\n", diary.shares, diary.shared);
    int staff = 0, things = 0, items = 0;
    for (const auto& [good, number] : diary.finds) {
        (good.second == GoodsKind::staff ? staff : good.second == GoodsKind::item ? items : things) += number;
    }
    std::printf("of the year's events: %d who work here, %d things, %d items\n", staff, things, items);
    std::printf("quests for the union: %d, for %d points\n", diary.union_quests, diary.union_points);
}

// Where the season pass stood at the end of each of its weeks, and what was left undone.
void tellPass(const Story& story) {
    std::printf("daily quests: %d\n", story.diary.daily_quests);
    std::printf("quests of the season pass: %d; levels by day:", story.diary.pass_quests);
    for (const auto& [day, level] : story.pass_levels) {
        if (day % 7 == 5 || day + 1 == story.day) std::printf(" %d: %d", day, level);
    }
    std::puts("");
}

// Goals are far away by intention, but something of them must come nearer; a quest has to be done.
void tellTasks(const Story& story) {
    const Diary& diary = story.diary;
    constexpr double hours = 3600;
    double quest = 0, goal = 0, whole_goal = 0;
    for (const auto& [name, task] : diary.longest) {
        const bool is_quest = name.starts_with("quest");
        double& longest = is_quest ? quest : goal;
        const double stood = (is_quest ? task.stood : task.stood_still) / hours;
        longest = std::max(longest, stood);
        if (!is_quest) {
            whole_goal = std::max(whole_goal, task.stood / hours);
            std::printf("%s took %.1f hours\n", name.c_str(), task.stood / hours);
            for (const auto& [part, open] : task.parts)
                std::printf("%7.1f  %s\n", open / hours, part.c_str());
        }
        if (stood > 1.5)
            std::printf("%s stood for %.1f hours, at %lld; the player saved for %s\n", name.c_str(), stood,
                        task.progress, task.saves_for.empty() ? "nothing" : task.saves_for.c_str());
        if (stood <= 1.5) continue;
        for (const auto& [why, number] : task.sent_home)
            std::printf("%7d  %s\n", number, story.reasons.at(why).c_str());
    }
    std::printf("now: %s, %s\n", diary.quest.name.c_str(), diary.goal.name.c_str());
    figure("longest time with the same quest", quest, "h", 3);
    double locked = 0;
    for (const auto& [level, felt] : diary.levels) locked = std::max(locked, felt.longest_locked);
    figure("longest time with a quest that waits for a level", locked / 60, "min", 25);
    figure("longest time without a step towards a goal", goal, "h", 3);
    figure("longest time with the same goal", whole_goal, "h");
}

// For how many minutes the purse was too small for any purchase of a kind; then where it was more than
// half of the most that is allowed, by level.
void tellDryStretch(const Story& story, const char* what, long long Minute::*price, double most) {
    int dry = 0, longest = 0;
    std::map<int, int> by_level;
    for (const Minute& minute : story.minutes) {
        if (minute.in_contest) continue;
        dry = minute.*price > minute.most_held ? dry + 1 : 0;
        longest = std::max(longest, dry);
        by_level[minute.level] = std::max(by_level[minute.level], dry);
    }
    std::printf("%s, minutes by level:", what);
    for (const auto& [level, minutes] : by_level) {
        if (minutes > most / 2) std::printf(" %d:%d", level, minutes);
    }
    std::puts("");
    figure(("longest time without anything " + std::string(what) + " within reach").c_str(), longest, "min",
           most);
}

void play(const std::filesystem::path& folder, double minutes, Story& story) {
    std::puts(" day  minute  level     coins   learned  cured  lost lands  saves for");
    const double evening = story.leaves_out == everything ? minutes
                           : story.day == 1               ? first_evening
                                                          : later_evenings;
    while (story.played < minutes) playEvening(folder, std::min(minutes - story.played, evening), story);
}

std::filesystem::path newFolder() {
    return std::filesystem::temp_directory_path() / ("hospital-" + engine::randomHex(8));
}

// From the kept hospital of a level, by what its player leaves out.
std::vector<long long> learnedFrom(int level, const char* leaves_out) {
    const std::filesystem::path folder = newFolder();
    Story story{.begins_at = level, .takes_offers = false, .leaves_out = leaves_out, .day = 2};
    play(folder, 4 * later_evenings, story);
    std::filesystem::remove_all(folder);
    std::vector<long long> learned;
    for (const Minute& minute : story.minutes) learned.push_back(minute.learned);
    return learned;
}

// Whoever stands still falls behind, at every level: what the lazy learn in an hour takes the diligent so
// many minutes.
void tellWhatManagingBrings() {
    constexpr struct {
        const char *who, *leaves_out;
        double slower;
    } players[] = {{"who manages nothing", "staff,upgrade,second,board", 1.5},
                   {"who never trains or replaces", "staff", 1.2},
                   {"who upgrades for quests alone", "upgrade", 1.2},
                   {"who isn't there", everything, 2}};
    for (const int level : {20, 30, 40, 55}) {
        const auto managed = learnedFrom(level, "");
        for (const auto& [who, leaves_out, slower] : players) {
            const auto learned = learnedFrom(level, leaves_out);
            const auto as_much = std::ranges::lower_bound(managed, learned.back()) - managed.begin() + 1;
            figure(("from " + std::to_string(level) + ", an hour of " + who).c_str(),
                   60. * static_cast<double>(as_much) / static_cast<double>(learned.size()), "min",
                   60 / slower);
        }
    }
}

}  // namespace

int main(int count, char** words) {
    ::setenv("SDL_VIDEODRIVER", "dummy", 0);
    const bool stays = count > 2 && *words[2];
    const std::filesystem::path folder = stays ? words[2] : newFolder();
    const auto start = Stopwatch::now();
    const auto setting = [](const char* name) {
        const char* const value = std::getenv(name);
        return std::string(value ? value : "");
    };
    Story story{.begins_at = std::max(1, std::atoi(setting("FROM").c_str())),
                .takes_offers = setting("ALONE").empty(),
                .leaves_out = setting("LAZY")};
    const double minutes = count > 1             ? std::atof(words[1])
                           : story.begins_at > 1 ? later_evenings
                                                 : first_evening;
    if (count > 3)
        story.day = std::max(1, std::atoi(words[3]));
    else if (story.begins_at > 1)
        story.day = 2;
    if (count > 4) story.seed = static_cast<std::uint64_t>(std::atoi(words[4]));
    const bool is_newcomer = story.begins_at == 1 && story.day == 1;
    play(folder, minutes, story);
    if (!stays) std::filesystem::remove_all(folder);

    std::printf("learned every ten minutes:");
    for (std::size_t minute = 9; minute < story.minutes.size(); minute += 10)
        std::printf(" %lld", story.minutes[minute].learned);
    std::printf("\nearned in an hour: %.0f coins\n", static_cast<double>(story.earned) * 60 / minutes);
    tellWhyPatientsLeft(story);
    tellLevels(story.diary);
    tellHouse(story.diary);
    tellContests(story);
    tellPass(story);
    tellTasks(story);
    if (is_newcomer) {
        for (const auto& [wanted, mark] : std::map<int, double>{{2, 3}, {5, 30}, {10, 240}}) {
            if (mark <= minutes)
                figure(("to level " + std::to_string(wanted)).c_str(),
                       story.reached.contains(wanted) ? story.reached[wanted] : minutes, "min", mark);
        }
        figure("longest time without anything to do, first evening", story.longest_wait_first / 60, "min",
               15);
    }
    if (story.day > 2)
        figure("longest time without anything to do, later", story.longest_wait_later / 60, "min", 60);
    if (!story.minutes.empty() && story.minutes.back().felt_for) {
        tellDryStretch(story, "felt", &Minute::felt_for, 15);
        tellDryStretch(story, "great", &Minute::great_for, 35);
    }
    figure("how much faster than a player", minutes * 60'000 / milliseconds(start), "x");
    // Only where nobody asks for something else: it takes five times as long again.
    if (count == 1 && story.begins_at == 1 && story.leaves_out.empty()) tellWhatManagingBrings();
    return verdict();
}
