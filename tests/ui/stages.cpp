#include "app/contests/stage_mgr.h"
#include "hospital_game.h"
#include "ui/contests/stage_ends.h"

namespace {

using How = StageEnds::How;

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
    server_.pass(300);
    open();
    ASSERT_TRUE(until([] { return stages().isPlay(); }));
    EXPECT_NEAR(stages().present().pass_time, 100, 10);
    EXPECT_EQ(stages().present().tally.ended, before.ended);
    EXPECT_EQ(stages().present().tally.money, before.money);

    std::vector<How> ends;
    const auto listening =
        stages().ended.listen([&](const StageMgr::Result& result) { ends.push_back(result.how); });
    askToLeaveStage();
    EXPECT_TRUE(find("choices"));
    for (int i = 0; i < 50 && stages().isPlay(); ++i) play(10);
    EXPECT_FALSE(find("choices")) << "there is nothing to leave any more";
    ASSERT_TRUE(until([&] { return !ends.empty(); }));
    EXPECT_EQ(ends, std::vector{How::won});
    EXPECT_GT(stages().starsOf(1), 0);
}

}  // namespace
