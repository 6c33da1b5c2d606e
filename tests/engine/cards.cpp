/*
 * Plays touches, wheel turns and passing time into an Engine and checks which card was tapped or
 * pulled and where the row or page came to rest. The fixture holds a row 500 wide with cards 200
 * wide, so five cards can scroll by 500, and it notes the place of each tapped card in `tapped_`.
 * Touches take effect through stage(), but gliding and springing back need frames, so a test has
 * to call `play` before it looks at a resting place.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"

using namespace engine;

namespace {

class CardsTest : public testing::Test {
 protected:
    CardsTest() {
        cards_.setSize({500, 300});
        cards_.setAnchor({0, 0});
        cards_.onCard([this](Node&, int place) { tapped_ += std::to_string(place); });
        fill(5);
    }
    void fill(int count) {
        cards_.removeAllItems();
        for (int i = 0; i < count; ++i) {
            auto card = make<Node>();
            card->setSize({200, 300});
            cards_.addItem(std::move(card));
        }
        // New cards have no places until the row is arranged, and the second that follows lets the
        // scrolling settle.
        cards_.arrange();
        play(1);
    }
    void play(double seconds) {
        for (; seconds > 0; seconds -= 0.05) engine_.frame(0.05);
    }
    void drag(Point from, Point to) {
        stage().touch(0, Touch::Phase::began, from);
        stage().touch(0, Touch::Phase::moved, to);
        // Noted while the finger is still down, because the row springs back or glides on after
        // the release.
        dragged_ = cards_.scrolled().x;
        stage().touch(0, Touch::Phase::ended, to);
        play(2);
    }

    // Must stay above `cards_`, whose initializer already uses stage().
    Engine engine_{{}};
    UIPageView& cards_ = stage().scene().add<UIPageView>();
    std::string tapped_;
    float dragged_ = 0;
};

TEST_F(CardsTest, ATapTellsTheCardUnlessSomethingOnItTookIt) {
    // A move of 5 is still a tap. With the row at its start, x = 250 lies on card 1, which covers
    // 200 to 400.
    drag({250, 100}, {255, 100});
    EXPECT_EQ(tapped_, "1");
    drag({450, 100}, {150, 100});
    EXPECT_EQ(tapped_, "1");
    drag({250, 100}, {250, 100});
    // Where the row came to rest decides which card lies there, so only the number of taps is
    // checked.
    EXPECT_EQ(tapped_.size(), 2u);

    int clicks = 0;
    auto& button = cards_.content().children()[0]->add<Button>();
    button.setAnchor({0, 0});
    button.setSize({200, 300});
    button.onClick([&] { ++clicks; });
    // Brings card 0 with its button back under x = 50.
    cards_.scrollTo({});
    drag({50, 100}, {50, 100});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(tapped_.size(), 2u);
}

TEST_F(CardsTest, TheSecondOfTwoQuickTapsReachesNothingBehindARowThatHasGone) {
    const auto tap = [] {
        stage().touch(0, Touch::Phase::began, {250, 100});
        stage().touch(0, Touch::Phase::ended, {250, 100});
    };
    auto behind = make<Node>();
    behind->setSize({2000, 2000});
    behind->onTouch([this](const Touch& touch) {
        if (touch.ended()) tapped_ += "behind";
        return true;
    });
    stage().scene().adopt(std::move(behind), -1);
    // Takes the place of the fixture's handler: the first tap hides the row and notes nothing.
    cards_.onCard([this](Node&, int) { cards_.setVisible(false); });
    tap();
    // No frame has passed since the first tap, so this one must not reach the node behind. After a
    // second of play the same tap does.
    tap();
    EXPECT_EQ(tapped_, "");
    play(1);
    tap();
    EXPECT_EQ(tapped_, "behind");
}

TEST_F(CardsTest, ATapOnWhatGlidesOnlyStopsIt) {
    // Thirty cards are 6000 wide, so the row cannot reach its end while it glides.
    fill(30);
    for (const auto& [phase, x] :
         {std::pair{Touch::Phase::began, 450.f}, {Touch::Phase::moved, 300.f}, {Touch::Phase::ended, 300.f}})
        stage().touch(0, phase, {x, 100});
    play(0.1);
    const float stopped = cards_.scrolled().x;
    // The finger moved it by 150, and what goes beyond that is the glide.
    EXPECT_GT(stopped, 150);
    const auto tap = [this] {
        stage().touch(0, Touch::Phase::began, {250, 100});
        play(0.1);
        stage().touch(0, Touch::Phase::ended, {250, 100});
    };
    tap();
    EXPECT_EQ(cards_.scrolled().x, stopped);
    EXPECT_EQ(tapped_, "");
    tap();
    EXPECT_NE(tapped_, "");
}

TEST_F(CardsTest, ACardThatAnotherFingerHasTakenAwayIsNotTapped) {
    stage().touch(0, Touch::Phase::began, {250, 100});
    // The card goes between press and release, so the release must not call the handler with a
    // node that is no longer there.
    cards_.removeAllItems();
    stage().touch(0, Touch::Phase::ended, {250, 100});
    EXPECT_EQ(tapped_, "");
}

// However hard it was flung there, and while a wheel still turns.
TEST_F(CardsTest, ATapOnWhatHasComeToItsEndCounts) {
    for (const auto& [phase, x] :
         {std::pair{Touch::Phase::began, 450.f}, {Touch::Phase::moved, 50.f}, {Touch::Phase::ended, 50.f}})
        stage().touch(0, phase, {x, 100});
    play(0.3);
    // The drag covers 400 of the 500, and the glide does the rest within 0.3 seconds.
    EXPECT_EQ(cards_.scrolled(), cards_.reach());
    for (const std::size_t taps : {1, 2}) {
        stage().touch(0, Touch::Phase::began, {250, 100});
        play(0.1);
        stage().touch(0, Touch::Phase::ended, {250, 100});
        EXPECT_EQ(tapped_.size(), taps);
        // The row is at its end and this turn cannot move it further, so the next tap must still
        // count and not merely stop it.
        engine_.wheel(-1, {250, 100});
        play(0.05);
    }
}

TEST_F(CardsTest, WhatAFingerHasBroughtToRestStaysThere) {
    fill(30);
    stage().touch(0, Touch::Phase::began, {450, 100});
    for (const float x : {400.f, 350.f, 300.f}) {
        engine_.frame(1.0 / 60);
        stage().touch(0, Touch::Phase::moved, {x, 100});
    }
    // The finger rests for half a second before it lifts, so its earlier speed must not turn into
    // a glide. The row stays at 450 - 300 = 150.
    play(0.5);
    stage().touch(0, Touch::Phase::ended, {300, 100});
    play(1);
    EXPECT_NEAR(cards_.scrolled().x, 150, 5);
}

TEST_F(CardsTest, IsPulledAQuarterPastItsEndsAndSpringsBack) {
    drag({50, 100}, {450, 100});
    // The finger moved by 400, but the row gives way by a quarter of its width at most, 500 / 4 =
    // 125. At the other end that makes 500 + 125 = 625.
    EXPECT_EQ(dragged_, -125);
    EXPECT_EQ(cards_.scrolled().x, 0);
    cards_.scrollTo({500, 0});
    drag({450, 100}, {50, 100});
    EXPECT_EQ(dragged_, 625);
    EXPECT_EQ(cards_.scrolled().x, 500);

    fill(1);
    drag({150, 100}, {100, 100});
    // Even a single card that fits can be pulled. Below the limit of 125 it follows the finger
    // exactly.
    EXPECT_EQ(dragged_, 50);
    EXPECT_EQ(cards_.scrolled().x, 0);
}

TEST_F(CardsTest, ACardIsPulledUpOutOfTheRow) {
    std::string pulled;
    cards_.onPullUp([&](int place, const Touch&) { pulled += std::to_string(place); });
    // 100 sideways and only 50 up scrolls the row and pulls nothing.
    drag({250, 100}, {150, 150});
    EXPECT_EQ(pulled, "");
    cards_.scrollTo({});
    drag({250, 100}, {270, 150});
    // This goes further sideways than up, but y = 310 is above the row's height of 300, and
    // leaving it at the top pulls card 0 out. With card 1 before it the text is "10".
    drag({50, 100}, {450, 310});
    EXPECT_EQ(pulled, "10");
    EXPECT_EQ(tapped_, "");
}

// As in a box of letters or the bag: nobody leaves it between two pages.
TEST(PageView, NoTapNorAnotherFingerNorAWheelLeavesItBetweenTwoPages) {
    Engine engine({});
    auto& pages = stage().scene().add<PageView>();
    pages.setAnchor({0, 0});
    pages.setSize({400, 300});
    for (int i = 0; i < 3; ++i) pages.addPage(make<Node>());
    const auto play = [&](double seconds) {
        for (; seconds > 0; seconds -= 0.05) engine.frame(0.05);
    };
    const auto touch = [](int finger, Touch::Phase phase, float x) {
        stage().touch(finger, phase, {x, 100});
    };
    const auto turn = [&] {
        touch(0, Touch::Phase::began, 350);
        touch(0, Touch::Phase::moved, 100);
    };
    // Goes back to page 0 after the check, so that each part of the test starts alike.
    const auto isOnPage = [&](int page) {
        play(1);
        EXPECT_EQ(pages.scrolled().x, 400 * static_cast<float>(page));
        pages.showPage(0, 0);
        play(1);
    };

    turn();
    touch(0, Touch::Phase::ended, 100);
    play(0.1);
    // Lands while the page is still turning. Lifting it again must not leave the view where it was
    // stopped.
    touch(0, Touch::Phase::began, 200);
    play(0.1);
    touch(0, Touch::Phase::ended, 200);
    isOnPage(1);

    turn();
    // The second finger comes and goes while the first still holds the page halfway.
    touch(1, Touch::Phase::began, 300);
    touch(1, Touch::Phase::ended, 300);
    touch(0, Touch::Phase::ended, 100);
    isOnPage(1);

    engine.wheel(-1, {200, 100});
    isOnPage(1);
}

}  // namespace
