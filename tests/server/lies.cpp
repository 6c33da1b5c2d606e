/*
 * Throws pseudo-random requests at the server and checks that nobody grows rich, nothing stored is
 * lost and no failure is logged. A Liar learns from look() which ids the players own now, and
 * next() then makes up a request. The requests reach the server by a direct call of the handler,
 * over a game's connection, or through an Evening that plays on a folder and can be opened there
 * again. The seeds are fixed unless the environment sets one, so a failure can be repeated.
 */
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "evening.h"
#include "killed.h"
#include "log_lines.h"
#include "net/report_number.h"
#include "server/deeds.h"
#include "server/union.h"
#include "temporary_folder.h"

namespace {

using namespace server;

// A new request with fields needs a line among the `examples` of liar.cpp.
TEST(Lies, KnowEveryRequest) {
    EXPECT_EQ(Liar(1).withoutExample(), std::vector<std::string_view>());
}

// As the server does, but nobody hears the answer.
void answer(const Player& asker, const Liar::Request& request) {
    // std::get throws std::bad_variant_access if the handler takes other arguments than a Player
    // and the fields. The mark is set just before the handler runs, so takeBack() removes what the
    // handler has sent and leaves what was waiting earlier.
    World& world = asker.world;
    const auto& [name, fields] = request;
    const auto done = world.hear(asker.id, {TestServer::protocol().c2s.find(name), {}, fields});
    Player player(world, asker.id, world.now, done);
    const std::size_t sent = world.sent();
    std::get<void (*)(Player&, const Value&)>(handlerOf(name).handle)(player, fields);
    world.takeBack(sent);
}

// Somebody who owns nothing plays for one second of each occasion, and says then that they have played all
// the time since the last. They get the presents of the days on which they were there, and that was it.
TEST(Lies, MakeNobodyRich) {
    // There are 1500 requests on each occasion, of which the first 50 are late reports. One kind
    // of request may bring a gain at most 5 times a day.
    constexpr int requests = 1500, late_reports = 50, presents = 5;
    TestServer server;
    TestGame game(server), stranger(server);
    game.logIn();
    stranger.logIn("the long id of somebody else");
    game.give({{Count::level, 29}, {Count::money, -40000}, {Count::gems, -50}, {item(11000), 1}});
    did(server.player(game.player), Deed::cured, 1'000'000);
    // The stranger owns things worth taking, and look() below names them to the liar. The wealth
    // noted before the first lie must be the same at the end.
    stranger.give({{Count::money, 1'000'000}, {item(452), 3}, {item(63104), 1}, {device(418), 1}});

    const Wealth others = wealthOf(server.player(stranger.player));
    Liar liar(1);
    // By the day for which they count.
    std::map<std::int64_t, std::map<std::string_view, int>> gains;
    for (std::size_t occasion = 0; occasion < occasion_names.size(); ++occasion) {
        // The connection ends before the clock jumps, so the time up to the occasion is spent
        // away. The moment of leaving is kept as the start of the time that the reports will
        // claim.
        const auto left = static_cast<std::int64_t>(server.now);
        game.socket.close();
        server.pass(0);
        server.pass(secondsTo(static_cast<Occasion>(occasion), server));
        game.connect();
        game.logIn();
        const Player player = server.player(game.player);
        Wealth before = wealthOf(player);
        for (int i = 0; i < requests; ++i) {
            // Requests that succeed change what the players own, so the liar has to look again
            // from time to time or it would name things long gone.
            if (i % 100 == 0) liar.look({player, server.player(stranger.player)});
            Liar::Request request = liar.next();
            if (i < late_reports) {
                while (!request.isReport()) request = liar.next();
                // Spreads the reports evenly from the moment of leaving up to just before now.
                // Left at 1000 and back at 6000, report 10 says 1000 + 5000 * 10 / 50 = 2000, and
                // the last one, 49, says 5900.
                const std::int64_t said = left + (player.now - left) * i / late_reports;
                request.fields.set("report", said * reports_in_a_second);
            }
            if (request.name == "reset_game") continue;
            answer(player, request);
            Wealth after = wealthOf(player);
            // Each request is measured against the wealth right before it. The entry is made even
            // without a gain, so the days in the map are the days on which something was answered.
            // The name is only a view that is kept as a key, so its text must outlive the request.
            gains[player.today()][request.name] += hasGained(before, after);
            before = std::move(after);
        }
    }
    // A report that could move the player to another day would add a key here.
    EXPECT_LE(gains.size(), 1 + occasion_names.size()) << "more days than they have played on";
    for (auto& [day, of_day] : gains) {
        // These return what was paid a moment ago.
        for (const auto refund : {"build_upgrade_cancel", "tech_cancel", "build_remove"})
            of_day.erase(refund);
        for (const auto& [request, times] : of_day) EXPECT_LE(times, presents) << request;
    }
    EXPECT_EQ(wealthOf(server.player(stranger.player)), others);
}

// FUZZ_RUNS=1000000 FUZZ_SEED=2 tells others, and more of them.
TEST(Lies, ChangeNothingThatTheyShouldNot) {
    const char *const other_seed = std::getenv("FUZZ_SEED"), *const other_runs = std::getenv("FUZZ_RUNS");
    const int runs = other_runs ? std::atoi(other_runs) : 3000;
    // Text that is no number becomes 0 in atoi, and with 0 runs the loop below doesn't begin.
    Liar liar(other_seed ? static_cast<unsigned>(std::atoi(other_seed)) : 1);
    const TemporaryFolder start;
    Evening::prepare(start.path, liar);
    const ErrorLines errors;
    constexpr int in_an_evening = 1500;
    // Runs are rounded up to whole evenings: 3000 make two, 4000 make three. The first evening
    // with a failure is the last.
    for (int run = 0; run < runs && !testing::Test::HasFailure(); run += in_an_evening) {
        const TemporaryFolder folder;
        // Every evening begins with the same files. Without options, copy takes only what lies
        // directly in the folder, not what is in its subfolders.
        std::filesystem::copy(start.path, folder.path);
        Evening::Belongings left;
        double date = Evening::first;
        {
            // The block ends this server before the next one opens the same folder, so the
            // comparison shows what was stored and not what was still in memory.
            Evening evening(folder.path, date, liar);
            for (std::size_t occasion = 0; occasion < occasion_names.size(); ++occasion) {
                evening.sleepUntil(static_cast<Occasion>(occasion));
                // The division drops the rest: seven occasions would get 214 lies each, 1498 in
                // all.
                for (std::size_t i = 0; i < in_an_evening / occasion_names.size(); ++i) evening.lie();
            }
            evening.enterAll();
            left = evening.belongings();
            // The new server starts at the date where this one stopped, so that no passing of time
            // can explain a difference.
            date = evening.date();
        }
        EXPECT_EQ(Evening(folder.path, date, liar).belongings(), left) << "after a new start of the server";
    }
    for (const auto& line : errors) EXPECT_EQ(line.find("failed"), std::string::npos) << line;
}

// Updates bring new quests, rooms and levels. Whoever goes back to an older game still has them, and whatever
// is asked then is answered.
TEST(Lies, FindNothingOfANewerGameThatTheServerStumblesOver) {
    constexpr int requests = 4000;
    // Plants ids and levels that the server's data shouldn't know. Where only each third id is
    // changed, known things stay beside the unknown ones. The daily quests fall on two days:
    // 1700000000 / 86400 is 19675, so place 2 gets day 19675 and places 1 and 3 get 19674.
    constexpr Sql left[] = {
        "UPDATE record SET value = 999 WHERE key = 'hl'",
        "UPDATE players_union SET level = 99",
        "UPDATE wheel SET prize = 99999",
        "UPDATE quest SET id = 99999",
        "UPDATE goal SET id = 99999",
        "UPDATE room SET type = 99999 WHERE id % 3 = 0",
        "UPDATE device SET type = 99999 WHERE id % 3 = 0",
        "UPDATE member SET kind = 99999 WHERE id % 3 = 0",
        "UPDATE gear SET model = 99999 WHERE id % 3 = 0",
        "INSERT INTO boost SELECT player, 99999, 1800000000 FROM hospital",
        "INSERT INTO garage SELECT player, 99999, 1 FROM hospital",
        "INSERT INTO parking SELECT player, 1, 99999, 1, 0 FROM hospital",
        "INSERT INTO trait_box (player, kind, level, traits) SELECT player, 99999, 99, '' FROM hospital",
        "INSERT INTO letter (player, words, item, number, ends) SELECT player, 0, 99999, 3, 1800000000 FROM"
        " hospital",
        "INSERT OR REPLACE INTO research_running SELECT player, 99999, 1, 0, 0 FROM hospital",
        "INSERT INTO emergency SELECT player, 1, 99999, 99999, 1700000000, 0, 0, 0 FROM hospital",
        "INSERT INTO pass_quest (player, quest, before, state) SELECT player, 99999, 0, 1 FROM hospital",
        "INSERT INTO daily_quest (player, day, place, quest, needed, before, level)"
        " SELECT player, 1700000000 / 86400 - place % 2, place, 99999, 0, 0, 1 FROM hospital,"
        " (SELECT 1 AS place UNION SELECT 2 UNION SELECT 3)",
        "INSERT INTO stage_best SELECT player, 99999, 9, 0 FROM hospital",
        "INSERT INTO stage_ended SELECT player, 1, 99999, 3, 9, 0, 0 FROM hospital",
        "INSERT INTO stage_try SELECT player, 99999, 1700000000, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0 FROM "
        "hospital",
        "INSERT INTO union_slot SELECT id, 1, 99999, '', 0 FROM players_union",
        "INSERT INTO union_quest SELECT player, home, 99999, '', 1700000000, 1800000000, 0, 0 FROM"
        " union_member"};
    TestServer server;
    TestGame game(server);
    game.logIn();
    const Player player = server.player(game.player);
    // The hospital, the union and the question about the gamble come first, because the statements
    // need rows to change or to select from.
    putUpGrown(player, 30);
    foundUnion(player, "Larks", {}, {}, 1);
    game.ask("get_gamble_info", {}, "get_gamble_info_resp");
    // A statement that touches no row would plant nothing, and the test would pass without testing
    // it.
    for (const Sql& one : left) EXPECT_GT(player.database.run(one), 0) << one.words;

    Liar liar(1);
    const ErrorLines errors;
    for (int i = 0; i < requests; ++i) {
        if (i % 100 == 0) liar.look({player});
        // A day passes four times in the 4000 requests, after which the game may have to connect
        // again.
        if (i % 1000 == 999) server.pass(86400);
        const auto [name, fields] = liar.next();
        if (name == "reset_game") continue;
        if (game.closed()) game.connect(), game.logIn();
        game.send(name, fields);
        game.hearAll();
        server.pass(0.1);
    }
    for (const auto& line : errors) EXPECT_EQ(line.find("failed"), std::string::npos) << line;
    EXPECT_EQ(game.ask("get_sys_reward_lst", {}, "get_sys_reward_lst_resp")["rt"].text().find("99999"),
              std::string::npos);
}

// The same evening, again and again: killed in the middle of a request, the server has done it or not.
TEST(Lies, OutliveBeingKilled) {
    struct State {
        double date;
        Evening::Belongings belongings;
    };
    constexpr int lies = 300;
    Liar liar(1);
    const TemporaryFolder start;
    Evening::prepare(start.path, liar);
    // Plays the same lies on a copy of the start. The copy of the liar has the same random state
    // each time and is declared before the evening, which uses it. The callback runs once before
    // the first lie, so number 0 is the untouched start.
    const auto play = [&](const std::filesystem::path& folder,
                          const std::function<void(Evening&)>& answered) {
        Liar same = liar;
        std::filesystem::copy(start.path, folder);
        Evening evening(folder, Evening::first, same);
        evening.answered = [&] { answered(evening); };
        answered(evening);
        for (int i = 0; i < lies; ++i) evening.lie();
    };
    std::vector<State> states;
    const TemporaryFolder whole;
    play(whole.path, [&](Evening& evening) { states.push_back({evening.date(), evening.belongings()}); });
    for (int time = 0; time < kills(); ++time) {
        const TemporaryFolder folder;
        const int safe = killedDuring(
            [&](const auto& report) {
                int answered = 0;
                play(folder.path, [&](Evening&) { report(answered++); });
            },
            time);
        // Reports count from 0, so a negative number is none, and there is no state to compare
        // with.
        if (safe < 0) continue;
        // Opens the folder at the date of that state. The check of the size matters when the last
        // report was the final one, as last + 1 is then past the end.
        const auto isLeft = [&](std::size_t state) {
            return state < states.size() &&
                   Evening(folder.path, states[state].date, liar).belongings() == states[state].belongings;
        };
        const auto last = static_cast<std::size_t>(safe);
        // After report 7 the folder must hold state 7, or state 8 if the next request was stored
        // but not yet reported. Anything between them is half a request.
        EXPECT_TRUE(isLeft(last) || isLeft(last + 1)) << "after " << safe;
    }
}

}  // namespace
