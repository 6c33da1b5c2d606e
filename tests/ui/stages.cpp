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

}  // namespace
