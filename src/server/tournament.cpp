// The weekend's tournament: three doors with a hundred patients behind each, fifty hospitals of a tier in a
// group, and a tier to win or lose.
#include <algorithm>
#include <array>
#include <cstddef>
#include <ranges>
#include <string>
#include <utility>
#include <vector>

#include "data/items.h"
#include "data/tournament.h"
#include "server/achievements.h"
#include "server/answers.h"
#include "server/contests.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/rivals.h"
#include "server/treatment.h"
#include "server/until_heard.h"
#include "server/why.h"

namespace server {
namespace {

using namespace tournament;

constexpr int number_of_doors = static_cast<int>(doors.size());

struct Reward {
    int item, number;
};
// By the score, and by the tier in which the match ends: three doors take most of an hour.
constexpr int thick_book = 60012, golden_book = 60015;
constexpr struct {
    int score;
    std::array<Reward, 3> rewards;
} score_rewards[] = {{boxes[2], {{{gem_item, 40}, {crystal_item, 30}, {golden_book, 10}}}},
                     {boxes[1], {{{gem_item, 25}, {crystal_item, 20}, {golden_book, 6}}}},
                     {boxes[0], {{{gem_item, 15}, {crystal_item, 12}, {golden_book, 3}}}}};
// The lowest has none: everybody begins there.
constexpr std::array<Reward, 3> tier_rewards[tiers] = {{},
                                                       {{{gem_item, 20}, {thick_book, 6}, {60016, 2}}},
                                                       {{{gem_item, 30}, {golden_book, 4}, {60017, 1}}},
                                                       {{{gem_item, 45}, {golden_book, 7}, {60017, 2}}},
                                                       {{{gem_item, 60}, {golden_book, 12}, {60018, 2}}}};

// --- The match, and who fights in it

std::optional<Edition> running(const World& world) {
    return world.almanac.running(Occasion::tournament, world.now);
}
std::optional<Edition> presentOrLast(const World& world) {
    const auto now = running(world);
    return now ? now : world.almanac.last(Occasion::tournament, world.now);
}

// A player in a match. The group belongs to it, the tier in which it is fought, and the level that the
// hospital came with.
struct Fighter {
    std::int64_t begins;
    int group, tier, last_tier, level;
};
std::optional<Fighter> fighterOf(const Player& player) {
    return player.database.first<Fighter>(
        "SELECT begins, team, tier, last_tier, level FROM tournament_fighter WHERE player = ?", player.id);
}

std::vector<PlayerId> playersIn(World& world, std::int64_t begins, int group) {
    return world.database.all<PlayerId>(
        "SELECT player FROM tournament_fighter WHERE begins = ? AND team = ? ORDER BY player", begins, group);
}

// Whoever comes to a match for the first time finds a group of the own tier with a free place, or begins one.
Fighter enter(const Player& player, const Edition& match) {
    const auto before = fighterOf(player);
    if (before && before->begins == match.begins) return *before;
    const int tier = before ? before->tier : 1;
    const auto open = player.database.first<int>(
        "SELECT team FROM tournament_fighter WHERE begins = ? AND tier = ? GROUP BY team"
        " HAVING count(*) < ? ORDER BY team DESC",
        match.begins, tier, places_in_a_group);
    const int newest =
        player.database.first<int>("SELECT max(team) FROM tournament_fighter WHERE begins = ?", match.begins)
            .value_or(0);
    const Fighter fighter = {match.begins, open.value_or(newest + 1), tier, before ? before->last_tier : tier,
                             static_cast<int>(held(player, Count::level))};
    player.database.run("INSERT OR REPLACE INTO tournament_fighter VALUES (?, ?, ?, ?, ?, ?)", player.id,
                        fighter.begins, fighter.group, fighter.tier, fighter.last_tier, fighter.level);
    player.database.run("DELETE FROM tournament_door WHERE player = ?", player.id);
    // What went on behind a door of the last match counts no more.
    player.database.run("DELETE FROM tournament_round WHERE player = ?", player.id);
    return fighter;
}

// --- The doors

struct Door {
    int played, best, paid;  // again
};
Door doorOf(const Player& player, int door) {
    return player.database
        .first<Door>("SELECT played, best, paid FROM tournament_door WHERE player = ? AND door = ?",
                     player.id, door)
        .value_or(Door{});
}
void write(const Player& player, int door, const Door& now) {
    player.database.run("INSERT OR REPLACE INTO tournament_door VALUES (?, ?, ?, ?, ?)", player.id, door,
                        now.played, now.best, now.paid);
}

// The first that nobody has opened yet.
int nextDoor(const Player& player) {
    for (int door = 1; door <= number_of_doors; ++door) {
        if (!doorOf(player, door).played) return door;
    }
    return number_of_doors + 1;
}

int scoreOf(const Player& player) {
    return player.database.first<int>("SELECT sum(best) FROM tournament_door WHERE player = ?", player.id)
        .value_or(0);
}

// What goes on behind a door.
struct Round {
    int door;
    std::int64_t begun, ends;
    int gone, cured;

    int score() const { return cured * behind(door).points; }
};
std::optional<Round> roundOf(const Player& player) {
    return player.database.first<Round>(
        "SELECT door, begun, ends, gone, cured FROM tournament_round WHERE player = ?", player.id);
}

// --- The group

struct Place {
    PlayerId player;
    int score;
};

// Neighbours fill it, those who had grown most as it began: whoever grows meanwhile changes no place. They
// are as good as one has to be in this tier with a hospital like theirs, and whoever only looks on takes no
// place from them: nobody wins against idle hospitals.
std::vector<Place> groupOf(World& world, const Edition& match, int group, int tier) {
    std::vector<Place> places;
    for (const PlayerId id : playersIn(world, match.begins, group))
        places.push_back({id, scoreOf({world, id})});
    const auto rivals = neighboursBySize(world, match.begins);
    const auto fighting = std::ranges::count_if(places, [](const Place& one) { return one.score > 0; });
    const auto missing = places_in_a_group - std::max<std::ptrdiff_t>(1, fighting);
    const Term term = {match.begins / seconds_a_day, match.begins, match.ends};
    const double level =
        world.database
            .first<double>("SELECT avg(level) FROM tournament_fighter WHERE begins = ? AND team = ?",
                           match.begins, group)
            .value_or(from_level);
    for (const PlayerId id : rivals | std::views::take(std::max<std::ptrdiff_t>(0, missing))) {
        const auto cured = curedBehindDoors({world, id}, term, tier, level);
        int score = 0;
        for (std::size_t door = 0; door < doors.size(); ++door) score += cured[door] * doors[door].points;
        places.push_back({id, score});
    }
    std::ranges::stable_sort(places, std::greater(), &Place::score);
    return places;
}

Value describe(World& world, const std::vector<Place>& places) {
    std::vector<Value> list;
    for (const auto& [id, score] : places) {
        const Player player(world, id);
        list.push_back({{"pid", std::to_string(id)},
                        {"name", nameOf(player)},
                        {"head", faceOf(player)},
                        {"lv", held(player, Count::level)},
                        {"score", score}});
    }
    return Value::list(std::move(list));
}

// --- What the game is told

Value describeMatch(const World& world) {
    const auto match = presentOrLast(world);
    if (!match) return Value::table();
    const auto next = world.almanac.next(Occasion::tournament, world.now);
    return {{"open", running(world) ? "1" : "0"},
            {"end_time", match->ends},
            {"next_time", next ? next->begins : 0}};
}

Value describeRound(const Player& player) {
    const auto round = roundOf(player);
    if (!round) return {{"now", player.now}};
    return {{"q_id", std::to_string(round->begun)},
            {"pos", round->door},
            {"end_time", round->ends},
            {"now", player.now},
            {"accept", round->gone},
            {"cure", round->cured},
            {"score", round->score()}};
}

Value describe(const std::array<Reward, 3>& rewards) {
    std::vector<Value> all;
    for (const Reward& reward : rewards) {
        if (reward.number) all.push_back({{"item", reward.item}, {"num", reward.number}});
    }
    return Value::list(std::move(all));
}

Value describeStanding(const Player& player, const Fighter& fighter) {
    std::vector<Value> all;
    for (int door = 1; door <= number_of_doors; ++door) {
        const Door now = doorOf(player, door);
        all.push_back({{"num", now.played}, {"score", now.best}, {"gold", now.paid}});
    }
    std::vector<Value> rewards;
    for (const auto& of_a_tier : tier_rewards) rewards.push_back(describe(of_a_tier));
    const int score = scoreOf(player);
    // Whoever has fought gets the reward of a tier.
    return {{"score", score},
            {"step", nextDoor(player)},
            {"door_lst", Value::list(std::move(all))},
            {"title", fighter.tier},
            {"last_title", fighter.last_tier},
            {"reward", score ? "1" : "0"},
            {"reward_lst", Value::list(std::move(rewards))}};
}

void payRewards(const Player& player);

void sendAll(const Player& player, const Value& round_record = {}) {
    constexpr const char* message = "competion_info_resp";
    Value state = {{"match_info", describeMatch(player.world)}, {"quest_info", describeRound(player)}};
    const auto match = presentOrLast(player.world);
    if (held(player, Count::level) >= from_level) {
        // Between matches, newcomers already want to know what can be won.
        constexpr Fighter newcomer = {.begins = 0, .group = 0, .tier = 1, .last_tier = 1, .level = 0};
        const Fighter fighter =
            running(player.world) ? enter(player, *match) : fighterOf(player).value_or(newcomer);
        state.set("competion_info", describeStanding(player, fighter));
        const int tier = running(player.world) ? fighter.tier : fighter.last_tier;
        if (match && fighter.begins == match->begins)
            state.set("rank_info",
                      describe(player.world, groupOf(player.world, *match, fighter.group, tier)));
    }
    std::int64_t number = 0;
    if (round_record.size()) {
        state.set("quest_record", round_record);
        number = untilHeard(player, message, {{"rt", {{"quest_record", round_record}}}});
    }
    player.send(message, {{"rt", std::move(state)}}, number);
    payRewards(player);
}

// --- A round

// The one whose doors can be opened; without it the player is refused.
std::optional<Edition> openMatch(const Player& player) {
    const auto match = running(player.world);
    if (match && player.now < match->ends) return match;
    refuse(player, Why::tournament_is_over);
    return {};
}

void open(Player& player, const Value& request) {
    const auto answer = [&](const char* result) {
        player.send("competion_accept_quest_resp", {{"ret", result}});
    };
    const auto match = openMatch(player);
    const auto door = numberIn(request["pos"], 1, number_of_doors);
    if (!match || !door || held(player, Count::level) < from_level) return answer(refused);
    if (roundOf(player)) {
        refuse(player, Why::tournament_round_runs);
        return answer(refused);
    }
    if (contestOf(player).stage) {
        refuse(player, Why::challenge_runs);
        return answer(refused);
    }
    enter(player, *match);
    Door now = doorOf(player, *door);
    if (*door != nextDoor(player) && !now.paid) return answer(refused);
    now.paid = 0;
    ++now.played;
    write(player, *door, now);
    player.database.run("INSERT INTO tournament_round VALUES (?, ?, ?, ?, 0, 0)", player.id, *door,
                        player.now, std::min(player.now + behind(*door).seconds, match->ends));
    answer(done);
    sendAll(player);
}

Door countFor(const Player& player, const Round& round) {
    Door door = doorOf(player, round.door);
    door.best = std::max(door.best, round.score());
    write(player, round.door, door);
    return door;
}

// Its time is up, or nobody is left whom it was about.
bool isPlayedOut(const Player& player, const Round& round) {
    constexpr int seconds_of_grace = 5;
    return player.now >= round.ends - seconds_of_grace || round.gone >= patients_behind;
}

// Everybody else of the group who plays sees it move.
void tellGroup(const Player& player) {
    const auto match = running(player.world);
    const auto fighter = fighterOf(player);
    if (!match || !fighter || fighter->begins != match->begins) return;
    auto others = playersIn(player.world, match->begins, fighter->group);
    std::erase_if(others, [&](PlayerId id) { return id == player.id || !player.world.online.contains(id); });
    if (others.empty()) return;
    const auto places = groupOf(player.world, *match, fighter->group, fighter->tier);
    player.world.sendTo(others, "update_competion_rank_resp", {{"rt", describe(player.world, places)}});
}

void end(const Player& player, const Round& round) {
    const Door door = countFor(player, round);
    player.database.run("DELETE FROM tournament_round WHERE player = ?", player.id);
    if (isPlayedOut(player, round)) did(player, Deed::tournament_quest_done);
    sendAll(player, {{"pos", round.door},
                     {"score", round.score()},
                     {"best_score", door.best},
                     {"time", std::min(player.now, round.ends) - round.begun},
                     {"accept", round.gone},
                     {"cure", round.cured}});
    tellGroup(player);
}

// The game must know that it is over before it hears the answer: its patients would go on coming. It may have
// ended while it was being asked for that.
void finish(Player& player, const char* answer) {
    if (const auto round = roundOf(player)) end(player, *round);
    player.send(answer, {{"ret", done}});
}

void endInTime(Player& player, const Value&) {
    const auto round = roundOf(player);
    if (round && !isPlayedOut(player, *round))
        return player.send("finish_competion_quest_resp", {{"ret", refused}});
    finish(player, "finish_competion_quest_resp");
}

// Whoever comes back too late hears how it ended. A game that has gone on asks for the end itself, when it
// has told of everybody.
void tellAll(Player& player, const Value&) {
    const auto round = roundOf(player);
    const bool is_over = round && (running(player.world) ? player.done : player.now) > round->ends;
    if (is_over) return finish(player, "finish_competion_quest_resp");
    sendAll(player);
}

void giveUp(Player& player, const Value&) {
    finish(player, "cancle_competion_quest_resp");
}

void payRetry(Player& player, const Value& request) {
    const auto door = numberIn(request["pos"], 1, number_of_doors);
    Door now = door ? doorOf(player, *door) : Door{};
    const bool may = openMatch(player) && now.played && !now.paid && !roundOf(player) &&
                     exchange(player, {{Count::gems, -retry_price}}, Reason::none);
    if (may) {
        now.paid = retry_price;
        write(player, *door, now);
        sendAll(player);
    }
    player.send("competion_retry_resp", {{"ret", may ? done : refused}});
}

// One patient comes each second, and nobody behind a door has a ghost; the last ones may still be in
// treatment when the time is up. When all have gone, there is nothing to wait for.
void countPatient(Player& player, const Value& request) {
    auto round = roundOf(player);
    if (!round || player.done > round->ends || round->gone >= player.now - round->begun) return;
    ++round->gone;
    if (request["action"].text() == "s" && cureWithoutFee(player, request, round->begun)) ++round->cured;
    player.database.run("UPDATE tournament_round SET gone = ?, cured = ? WHERE player = ?", round->gone,
                        round->cured, player.id);
    if (round->gone >= patients_behind) return end(player, *round);
    player.send("competion_info_resp", {{"rt", {{"quest_info", describeRound(player)}}}});
}

int doorOpen(const Player& player) {
    const auto round = roundOf(player);
    return round && player.now <= round->ends ? round->door : 0;
}

// The doors open in the middle of a match, too.
void hear(const Player& player, Deed deed, std::int64_t, int) {
    if (deed == Deed::level_reached && held(player, Count::level) == from_level) sendAll(player);
}

// --- The end of a match

// The tier moves, and what was won waits for the player. Behind an open door everybody hears how it ended:
// at once, or when they come back.
void settle(World& world, const Edition& match) {
    world.database.run("UPDATE tournament_round SET ends = min(ends, ?)", world.now - 1);
    for (const PlayerId id : world.database.all<PlayerId>("SELECT player FROM tournament_round")) {
        const Player player(world, id);
        countFor(player, *roundOf(player));
    }
    struct Group {
        int number, tier;
    };
    for (const Group& group : world.database.all<Group>(
             "SELECT DISTINCT team, tier FROM tournament_fighter WHERE begins = ?", match.begins)) {
        int place = 0;
        for (const auto& [id, score] : groupOf(world, match, group.number, group.tier)) {
            ++place;
            const Player player(world, id);
            const auto fighter = fighterOf(player);
            if (!fighter || fighter->begins != match.begins) continue;
            // Who has only looked on stays where they were.
            const int step = score == 0 ? 0 : place <= last_who_rises ? 1 : place >= first_who_falls ? -1 : 0;
            const int tier = std::clamp(group.tier + step, 1, tiers);
            world.database.run("UPDATE tournament_fighter SET last_tier = tier, tier = ? WHERE player = ?",
                               tier, id);
            if (score)
                world.database.run("INSERT OR REPLACE INTO tournament_prize VALUES (?, ?, ?, ?)", id, score,
                                   tier, tier > group.tier);
        }
    }
}

void tellOfMatch(World& world) {
    world.sendToAll("update_competion_match_resp", {{"rt", describeMatch(world)}});
}

bool pay(const Player& player, const std::array<Reward, 3>& rewards) {
    std::vector<Change> goods;
    for (const Reward& reward : rewards) {
        if (reward.number) goods.push_back({item(reward.item), reward.number});
    }
    return exchange(player, goods, Reason::none);
}

void payRewards(const Player& player) {
    struct Prize {
        int score, tier;
        bool has_risen;
    };
    const auto prize = player.database.first<Prize>(
        "DELETE FROM tournament_prize WHERE player = ? RETURNING score, tier, has_risen", player.id);
    if (!prize) return;
    Value rewards = Value::table();
    const auto by_score =
        std::ranges::find_if(score_rewards, [&](const auto& row) { return prize->score >= row.score; });
    if (by_score != std::end(score_rewards) && pay(player, by_score->rewards))
        rewards.set("rank_reward", {{"score", prize->score}, {"reward", describe(by_score->rewards)}});
    const auto& by_tier = tier_rewards[prize->tier - 1];
    if (pay(player, by_tier))
        rewards.set(
            "title_reward",
            {{"action", prize->has_risen ? 1 : 2}, {"title", prize->tier}, {"reward", describe(by_tier)}});
    player.send("competion_reward_resp", rewards, untilHeard(player, "competion_reward_resp", rewards));
}

const Feature feature({
    .name = "tournament",
    .tables =
        {"CREATE TABLE tournament_fighter (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " begins INTEGER NOT NULL, team INTEGER NOT NULL, tier INTEGER NOT NULL,"
         " last_tier INTEGER NOT NULL);"
         "CREATE INDEX tournament_fighter_team ON tournament_fighter (begins, team);"
         "CREATE TABLE tournament_door (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
         " door INTEGER NOT NULL, played INTEGER NOT NULL, best INTEGER NOT NULL, paid INTEGER NOT NULL,"
         " PRIMARY KEY (player, door)) WITHOUT ROWID;"
         "CREATE TABLE tournament_round (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " door INTEGER NOT NULL, begun INTEGER NOT NULL, ends INTEGER NOT NULL, gone INTEGER NOT NULL,"
         " cured INTEGER NOT NULL);"
         "CREATE TABLE tournament_prize (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
         " score INTEGER NOT NULL, tier INTEGER NOT NULL, has_risen INTEGER NOT NULL)",
         "ALTER TABLE tournament_fighter ADD COLUMN level INTEGER NOT NULL DEFAULT 20"},
    .handlers = {{"competion_info", tellAll},
                 {"competion_between_matches", [](Player& player, const Value&) { sendAll(player); }},
                 {"competion_accept_quest", open},
                 {"finish_competion_quest", endInTime},
                 {"cancle_competion_quest", giveUp},
                 {"competion_retry", payRetry},
                 {"tournament_result", countPatient}},
    .hears = hear,
    // They are reported to nobody but the tournament, so they use up nothing of the day's.
    .brings = {.event = PatientEvent::tournament, .running = doorOpen},
    .holds = {{Occasion::tournament, [](World& world, const Edition&) { tellOfMatch(world); },
               [](World& world, const Edition& match) {
                   settle(world, match);
                   tellOfMatch(world);
               },
               [](World& world, const Edition&) { tellOfMatch(world); }}},
});

}  // namespace
}  // namespace server
