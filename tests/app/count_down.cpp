/*
 * Checks how CountDownNode counts by its own clock or by the server's, and what it tells its
 * listeners. The fixture puts nodes into the running scene and collects their reports, while
 * play() moves the time. A node with LineType::online runs without a server time; the others here
 * wait until one is known. The last test checks the text of the clock alone.
 */
#include "app/controls/count_down_node.h"

#include <string>
#include <vector>

#include "app/hospital_time.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "game.h"

namespace {

using LineType = CountDownNode::LineType;

class CountDownTest : public GameTest {
 protected:
    // Both listeners write into the fixture, so a test that makes two nodes gets their reports
    // mixed in one list.
    CountDownNode& add(int seconds, CountDownNode::Style style = CountDownNode::Style::seconds) {
        auto& made = engine::stage().scene().add<CountDownNode>(seconds, style);
        made.setProgressCallBack([this](int left, int) { told_.push_back(left); });
        made.setCallBack([this] { ++ends_; });
        return made;
    }

    std::vector<int> told_;
    int ends_ = 0;
};

TEST_F(CountDownTest, TellsEverySecondAndEndsOnce) {
    auto& count = add(3);
    count.setLineType(LineType::online);
    count.startTicker(true);
    EXPECT_EQ(count.lbTimer().text(), "3");
    // The extra tenth carries the count clearly past the full second, as time comes in frames of
    // at most 0.1.
    play(1.1);
    EXPECT_EQ(count.lbTimer().text(), "2");
    play(5);
    // Three seconds give 2, 1 and 0, and the end tells 0 once more. A progress listener must
    // therefore bear a repeated zero; only the other callback marks the end once.
    EXPECT_EQ(told_, (std::vector{2, 1, 0, 0}));
    EXPECT_EQ(ends_, 1);
    EXPECT_FALSE(count.lbTimer().visible());

    count.setSeconds(1);
    count.startTicker(true);
    play(1.1);
    EXPECT_EQ(ends_, 1) << "its listener was for the first end";
}

TEST_F(CountDownTest, FollowsTheServersClockFromWhenItIsKnown) {
    auto& count = add(7200, CountDownNode::Style::clock);
    count.startTicker(true);
    play(2);
    EXPECT_EQ(count.secondLeft(), 7200);
    // The first server time that is seen becomes the start. Counting from zero instead would use
    // up the 7200 seconds at once.
    app().server_time = 1'700'000'000;
    play(1);
    EXPECT_EQ(count.secondLeft(), 7200);

    count.setPassTime(100);
    app().server_time += 5;
    play(2);
    // 7200 less 100 already passed and 5 on the server's clock leaves 7095, which is one hour, 58
    // minutes and 15 seconds.
    EXPECT_EQ(told_, std::vector{7095}) << "a jump is told once, and a clock that stands still not at all";
    EXPECT_EQ(count.lbTimer().text(), "01:58:15");
}

TEST_F(CountDownTest, CatchesUpWhatItMissedInTheBackground) {
    auto& own = add(60);
    own.setLineType(LineType::online);
    own.startTicker(true);
    HospitalTime::getInstance().setServerTime(1'700'000'000);
    auto& servers = engine::stage().scene().add<CountDownNode>(60);
    servers.startTicker(true);
    play(5.05);
    app().background_time(30);
    play(1);
    // Five seconds played, 30 in the background and one more make 36, and 60 less 36 is 24,
    // whichever clock the node follows.
    EXPECT_EQ(own.secondLeft(), 24);
    EXPECT_EQ(servers.secondLeft(), 24);
}

TEST_F(CountDownTest, LeavesNothingBehindWhenItsOwnListenerRemovesIt) {
    // Taken before the node exists, so that equality at the end proves its ticker is gone too.
    const auto before = engine::scheduler().count();
    auto& count = add(2);
    count.setLineType(LineType::online);
    count.setProgressCallBack([&](int left, int) {
        // The node goes while it is still calling this listener, so it must not go on to count or
        // to report an end afterwards.
        if (left == 1) count.remove();
    });
    count.startTicker(true);
    play(3);
    EXPECT_EQ(ends_, 0);
    EXPECT_EQ(engine::scheduler().count(), before);
}

// Hours aren't wrapped at 24 and may take a third digit: 360000 / 3600 is 100. Less than nothing
// left shows as zero.
TEST(ClockTest, HoursGoOnAfterADay) {
    for (const auto& [seconds, text] : std::vector<std::pair<int, std::string>>{{0, "00:00:00"},
                                                                                {3661, "01:01:01"},
                                                                                {86400, "24:00:00"},
                                                                                {360000, "100:00:00"},
                                                                                {-5, "00:00:00"}}) {
        EXPECT_EQ(clockText(seconds), text);
    }
}

}  // namespace
