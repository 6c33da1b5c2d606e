#include <functional>

#include "app/daily/lucky_wheel.h"
#include "app/offers/sales.h"
#include "data/day.h"
#include "hospital_game.h"
#include "server/deeds.h"

namespace {

// The connection hangs over midnight. What the player does before it belongs to that day, and the next one
// has everything that a day brings.
class LateEvening : public HospitalGame {
 protected:
    LateEvening() : HospitalGame(30) {}

    void hangOverMidnight(const std::function<void()>& act) {
        const auto day = static_cast<std::int64_t>(server_.now) / seconds_a_day + 2;
        openAt(static_cast<double>(day * seconds_a_day - 40));
        play(20);
        awaitAnswers();
        line_->hang();
        act();
        play(30);
        line_->goOn();
        play(10);
        awaitAnswers();
    }
};

TEST_F(LateEvening, LeavesTheNextDayWhole) {
    playOverLine();
    const auto spins = times(player(), server::Deed::wheel_spun);
    hangOverMidnight([] {
        ASSERT_TRUE(LuckyWheel::getInstance().isFree());
        LuckyWheel::getInstance().spin(false);
    });
    play(20);
    EXPECT_EQ(times(player(), server::Deed::wheel_spun), spins + 1);
    EXPECT_TRUE(LuckyWheel::getInstance().isFree());

    hangOverMidnight([&] {
        ASSERT_TRUE(Sales::getInstance().giftWaits());
        Sales::getInstance().takeGift();
    });
    EXPECT_TRUE(until([&] { return Sales::getInstance().giftWaits(); }));
    Sales::getInstance().takeGift();
    EXPECT_TRUE(until([&] { return !Sales::getInstance().giftWaits(); }));
}

}  // namespace
