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
#include "temporary_folder.h"

namespace {

using namespace server;

// A new request with fields needs a line among the `examples` of liar.cpp.
TEST(Lies, KnowEveryRequest) {
    EXPECT_EQ(Liar(1).withoutExample(), std::vector<std::string_view>());
}

// All in one second: somebody who owns nothing gets the presents of the day, and that was it.
TEST(Lies, MakeNobodyRich) {
    constexpr int requests = 20'000, presents = 5;
    TestServer server;
    TestGame game(server), stranger(server);
    game.logIn();
    stranger.logIn("the long id of somebody else");
    game.give({{Count::level, 29}, {Count::money, -40000}, {Count::gems, -50}, {item(11000), 1}});
    stranger.give({{Count::money, 1'000'000}, {item(452), 3}, {item(63104), 1}, {device(418), 1}});
    server.pass(86400);

    Player player = server.player(game.player);
    const Wealth others = wealthOf(server.player(stranger.player));
    Liar liar(1);
    std::map<std::string_view, int> gains;
    Wealth before = wealthOf(player);
    for (int i = 0; i < requests; ++i) {
        if (i % 100 == 0) liar.look({player, server.player(stranger.player)});
        const auto [name, fields] = liar.next();
        if (name == "reset_game") continue;
        const std::size_t sent = player.world.sent();
        std::get<void (*)(Player&, const Value&)>(handlerOf(name).handle)(player, fields);
        player.world.takeBack(sent);
        Wealth now = wealthOf(player);
        gains[name] += hasGained(before, now);
        before = std::move(now);
    }
    // These return what was paid a moment ago.
    for (const auto refund : {"build_upgrade_cancel", "tech_cancel", "build_remove"}) gains.erase(refund);
    for (const auto& [request, times] : gains) EXPECT_LE(times, presents) << request;
    EXPECT_EQ(wealthOf(server.player(stranger.player)), others);
}

// FUZZ_RUNS=1000000 FUZZ_SEED=2 tells others, and more of them.
TEST(Lies, ChangeNothingThatTheyShouldNot) {
    const char *const other_seed = std::getenv("FUZZ_SEED"), *const other_runs = std::getenv("FUZZ_RUNS");
    const int runs = other_runs ? std::atoi(other_runs) : 3000;
    Liar liar(other_seed ? static_cast<unsigned>(std::atoi(other_seed)) : 1);
    const TemporaryFolder start;
    Evening::prepare(start.path, liar);
    const ErrorLines errors;
    constexpr int in_an_evening = 1500;
    for (int run = 0; run < runs && !testing::Test::HasFailure(); run += in_an_evening) {
        const TemporaryFolder folder;
        std::filesystem::copy(start.path, folder.path);
        Evening::Belongings left;
        double date = Evening::first;
        {
            Evening evening(folder.path, date, liar);
            for (int i = 0; i < in_an_evening; ++i) evening.lie();
            evening.enterAll();
            left = evening.belongings();
            date = evening.date();
        }
        EXPECT_EQ(Evening(folder.path, date, liar).belongings(), left) << "after a new start of the server";
    }
    for (const auto& line : errors) EXPECT_EQ(line.find("failed"), std::string::npos) << line;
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
        if (safe < 0) continue;
        const auto isLeft = [&](std::size_t state) {
            return state < states.size() &&
                   Evening(folder.path, states[state].date, liar).belongings() == states[state].belongings;
        };
        const auto last = static_cast<std::size_t>(safe);
        EXPECT_TRUE(isLeft(last) || isLeft(last + 1)) << "after " << safe;
    }
}

}  // namespace
