#include "server/rivals.h"

#include <numeric>

#include "server/accounts.h"
#include "test_server.h"

namespace {

using server::Count;

// What a neighbour has reached never shrinks, and never exceeds what can be won.
TEST(Rivals, GetOnWhileTheContestRuns) {
    TestServer server;
    const server::PlayerId id = server::newPlayer(server.running.world());
    server::putUpGrown({server.running.world(), id}, 20);
    const auto begins = static_cast<std::int64_t>(server.now);
    const server::Term term{7, begins, begins + 4 * seconds_a_day};
    const std::vector<int> doors = {1000, 1200, 1400};
    int score = 0, gifts = 0;
    for (int quarter = 0; quarter <= 16; ++quarter, server.pass(seconds_a_day / 4.)) {
        const server::Player rival(server.running.world(), id);
        const auto parts = reached(rival, term, doors);
        const int now = std::accumulate(parts.begin(), parts.end(), 0),
                  given = server::given(rival, term, 100);
        EXPECT_GE(now, score);
        EXPECT_GE(given, gifts);
        score = now;
        gifts = given;
    }
    EXPECT_GT(score, 1000);
    EXPECT_LT(score, 3600);
    EXPECT_GT(gifts, 0);
    EXPECT_LE(gifts, 400);
}

TEST(Rivals, HaveTimesInTheChallengesOfTheirLevel) {
    TestServer server;
    const server::Player young(server.running.world(), server::newPlayer(server.running.world()));
    exchange(young, {{Count::level, 7}}, server::Reason::none);
    for (const auto& stage : StageRow::all()) EXPECT_FALSE(bestTime(young, stage));
    exchange(young, {{Count::level, 192}}, server::Reason::none);
    for (const auto& stage : StageRow::all()) {
        const auto time = bestTime(young, stage);
        if (stage.unlock > 190) continue;
        ASSERT_TRUE(time) << stage.id;
        EXPECT_LT(*time, stage.time[0]);
        EXPECT_GT(*time, stage.time[2] * 0.8);
    }
}

}  // namespace
