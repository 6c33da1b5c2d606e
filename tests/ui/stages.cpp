#include "app/contests/stage_mgr.h"
#include "hospital_game.h"
#include "ui/contests/stage_ends.h"

namespace {

class Stages : public HospitalGame {
 protected:
    Stages() : HospitalGame(10) {}

    static StageMgr& stages() { return StageMgr::getInstance(); }
};

// The game is closed in the middle of one, and opened again some minutes later.
TEST_F(Stages, GoOnWhereTheyWereLeft) {
    stages().startStage(1);
    play(100);
    const StageTally before = stages().present().tally;
    close();
    for (int i = 0; i < 10; ++i) server_.pass(0.1);  // it sees that the game has gone
    server_.pass(300);
    open();
    ASSERT_TRUE(until([] { return stages().isPlay(); }));
    EXPECT_NEAR(stages().present().pass_time, 100, 10);
    EXPECT_EQ(stages().present().tally.ended, before.ended);
    EXPECT_EQ(stages().present().tally.money, before.money);

    int ends = 0;
    const auto listening = stages().ended.listen([&](const StageMgr::Result&) { ++ends; });
    askToLeaveStage();
    EXPECT_TRUE(find("choices"));
    for (int i = 0; i < 50 && stages().isPlay(); ++i) play(10);
    EXPECT_FALSE(find("choices")) << "there is nothing to leave any more";
    EXPECT_TRUE(until([&] { return ends == 1; }));
}

// The server hears of everything half a minute late.
TEST_F(Stages, AreWonAlthoughTheConnectionHangs) {
    stages().startStage(1);
    const auto& goal = stages().row();
    while (stages().isPlay() && stages().present().tally.cured < goal.num[0] - 1) play(1);
    std::optional<StageMgr::Result> result;
    const auto listening = stages().ended.listen([&](const StageMgr::Result& told) { result = told; });
    const int before = stages().present().pass_time;
    for (int second = 0; second < 35; ++second) {
        engine_->frame(1);
        server_.now += 1;
    }
    while (stages().isPlay()) play(1);
    ASSERT_TRUE(until([&] { return result.has_value(); }));
    EXPECT_EQ(result->how, StageEnds::How::won);
    EXPECT_LT(result->stage.pass_time, before + 35);
}

TEST_F(Stages, HaveTheirTriesBackAtMidnight) {
    for (int i = 0; i < StageMgr::free_tries; ++i) {
        stages().startStage(1);
        stages().quit();
    }
    EXPECT_EQ(stages().triesLeft(), 0) << "at once, and not only when the server has answered";
    const auto today = static_cast<std::int64_t>(server_.now) / 86400;
    server_.pass(static_cast<double>(today + 1) * 86400 - 5 - server_.now);
    play(60);
    EXPECT_TRUE(until([] { return stages().triesLeft() == StageMgr::free_tries; }));
}

}  // namespace
