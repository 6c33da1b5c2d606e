/*
 * Presses a button for different times and notes in one text what the long press control and the
 * button's own click report, in their order. The control is registered beside the click handler
 * and doesn't replace it, so a single touch can lead to both.
 */
#include "app/controls/long_press_control.h"

#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "game.h"

namespace {

using engine::Touch;

class LongPressTest : public GameTest {
 protected:
    LongPressTest() {
        arrow_.setSize({80, 80});
        arrow_.setPosition({300, 300});
        arrow_.onClick([this] { told_ += "click "; });
        const auto pressed = [this](LongPressControl::Press press) {
            told_ += press == LongPressControl::Press::begin ? "begin " : "end ";
        };
        // A press counts as long after 0.4 seconds; the tests use 0.2 and 0.6 to stay clear of
        // that limit on both sides.
        EXPECT_TRUE(LongPressControl::registerLongPressHandler(
            arrow_, pressed, [this] { told_ += "tap "; }, 0.4));
    }
    // The finger goes down, rests, moves sideways by "way", rests again and leaves from there.
    std::string press(double seconds, float way = 0, double after = 0) {
        told_.clear();
        const engine::Point at{310, 310};
        engine::stage().touch(0, Touch::Phase::began, at);
        play(seconds);
        engine::stage().touch(0, Touch::Phase::moved, at + engine::Point{way, 0});
        play(after);
        engine::stage().touch(0, Touch::Phase::ended, at + engine::Point{way, 0});
        return told_;
    }

    engine::Button& arrow_ = engine::stage().scene().add<engine::Button>();
    std::string told_;
};

TEST_F(LongPressTest, TellsATapFromALongPress) {
    EXPECT_EQ(press(0.2), "tap click ");
    EXPECT_EQ(press(0.6), "begin end click ");
    // The 15 points are enough to call off the tap, and the second that follows begins no long
    // press, yet the button still takes it as a click.
    EXPECT_EQ(press(0.2, 15, 1), "click ") << "the finger has left before";
    EXPECT_EQ(press(0.6, 200, 1), "begin end ") << "once begun, it doesn't matter where the finger goes";
    EXPECT_FALSE(LongPressControl::registerLongPressHandler(arrow_, nullptr, nullptr));
    // A hidden button gets no touches, so neither handler is told anything.
    arrow_.setVisible(false);
    EXPECT_EQ(press(0.6), "");
}

}  // namespace
