/*
 * Tests what appears on the tips layer: help bubbles, the question for a second tap, notices, and
 * banners. The fixture sets up the layers, the tests put buttons on the window layer, and then
 * taps and played seconds move things on. Most checks count the children of the tips layer or
 * compare their frames. ToastTips has to be given that layer with begin before it can show
 * anything, and being shared, it is given the new layer in each test that uses it.
 */
#include "app/controls/feature_reminder.h"
#include "app/controls/tips_control.h"
#include "app/views/answers.h"
#include "app/views/attention.h"
#include "app/views/second_tap.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/form.h"
#include "game.h"
#include "net/events.h"

namespace {

class TipsTest : public GameTest {
 protected:
    // The layers belong to the scene of this test's engine, so they are made anew before a test
    // looks one up.
    TipsTest() { UILayers::getInstance().initLayer(engine::stage().scene()); }

    static std::size_t shown() { return UILayers::getInstance().getLayer(tips_layer)->childCount(); }
    // Hides the tap of the base class to add a frame of no length, which lets the layer settle
    // without moving any clock. Tests of timing depend on that.
    void tap(engine::Point at) {
        GameTest::tap(at);
        engine_.frame(0);
    }
};

TEST_F(TipsTest, AHelpBubbleClosesWithItsButtonOrAnyOtherTouch) {
    auto& button = UILayers::getInstance().getLayer(window_layer)->add<engine::Node>();
    button.setSize({50, 50});
    button.setPosition({100, 300});
    button.onTouch([&](const engine::Touch& touch) {
        if (touch.ended()) {
            TipsControl::getInstance().explain(TipsControl::Help::staff_skills, button);
        }
        return true;
    });
    tap({100, 300});
    EXPECT_EQ(shown(), 1u);
    // The tap that closes the bubble lands on the button which opens it, and must not open it
    // again at once.
    tap({100, 300});
    EXPECT_EQ(shown(), 0u);
    tap({100, 300});
    tap({900, 20});
    EXPECT_EQ(shown(), 0u);
    // Escape takes it away before the window below.
    tap({100, 300});
    // The bubble counts as the front window while it is open, so the call reports that it has
    // closed something.
    EXPECT_TRUE(engine::closeFrontWindow());
    EXPECT_EQ(shown(), 0u);
}

TEST_F(TipsTest, TheQuestionForASecondTapLeavesTheButtonFree) {
    ToastTips::getInstance().begin(*UILayers::getInstance().getLayer(tips_layer));
    auto& button = UILayers::getInstance().getLayer(window_layer)->add<engine::Node>();
    button.setSize({150, 50});
    SecondTap second;
    bool confirmed = false;
    button.onTouch([&](const engine::Touch& touch) {
        if (touch.ended()) confirmed = second.on();
        return true;
    });
    // The second place is at the corner, where a bubble centred on the button could stick out on
    // the left. The taps after the loop rely on the button staying there.
    for (const engine::Point place : {engine::Point{400, 300}, {10, 20}}) {
        button.setPosition(place);
        play(1);
        // Drops the question from the place before, or the first tap here could count as its
        // answer.
        second.forget();
        tap(place);
        tap(place);
        EXPECT_FALSE(confirmed) << "a double tap is one tap";
        // The third tap comes 0.4 seconds after the first and is still too early. After another
        // 0.5 seconds a tap does count, as the one after the loop shows.
        play(0.4);
        tap(place);
        EXPECT_FALSE(confirmed) << "a slow one, too";
        play(0.5);
        ASSERT_EQ(shown(), 1u);
        const auto* const bubble = UILayers::getInstance().getLayer(tips_layer)->children().front();
        // Half of the button's height of 50 is 25, so the bubble begins at its lower edge or below
        // and leaves it free for the second tap.
        EXPECT_GE(bubble->frame().y, place.y + 25);
        EXPECT_GE(bubble->frame().x, 0);
        EXPECT_FALSE(confirmed);
    }
    tap({10, 20});
    EXPECT_TRUE(confirmed);
    EXPECT_EQ(shown(), 0u);
    tap({10, 20});
    EXPECT_FALSE(confirmed) << "the next purchase is asked about again";
    play(30);
    EXPECT_EQ(shown(), 1u) << "the question waits for its answer";
    tap({600, 500});
    EXPECT_EQ(shown(), 0u);
    tap({10, 20});
    // This tap opens a new question, which the next steps need.
    EXPECT_FALSE(confirmed) << "a tap elsewhere has taken it away";
    play(0.5);
    SecondTap other;
    // Another SecondTap takes over the question, so the first button has to ask again although
    // enough time has passed.
    EXPECT_FALSE(other.on());
    tap({10, 20});
    EXPECT_FALSE(confirmed) << "the question is about something else";
}

// Answers say yes in more than one way, and only a refusal is told.
TEST_F(TipsTest, ARefusalIsToldWithItsReason) {
    constexpr int taken = 609417;
    ToastTips::getInstance().begin(*UILayers::getInstance().getLayer(tips_layer));
    // Numbers and texts are read alike. The code -2 has a reason of its own in the table given
    // below, while 0, false and an empty value get the general words.
    const struct {
        Value result;
        std::string_view told;
    } answers[] = {{true, ""},
                   {1, ""},
                   {"1", ""},
                   {"true", ""},
                   {"-2", getlang(taken)},
                   {-2, getlang(taken)},
                   {"0", getlang(did_not_work)},
                   {false, getlang(did_not_work)},
                   {{}, getlang(did_not_work)}};
    for (const auto& [result, told] : answers) {
        // Takes away the toast of the answer before, so that the count below is about this answer
        // alone.
        ToastTips::getInstance().cleanNow();
        EXPECT_EQ(doneOrTold(result, {{-2, taken}}), told.empty()) << result.text();
        const auto toasts = UILayers::getInstance().getLayer(tips_layer)->children();
        ASSERT_EQ(toasts.size(), told.empty() ? 0u : 1u) << result.text();
        if (told.empty()) continue;
        EXPECT_EQ(engine::widget<engine::Label>(*toasts[0], "words").text(), told) << result.text();
    }
}

TEST_F(TipsTest, ALongNoticeStaysUntilItIsRead) {
    ToastTips& tips = ToastTips::getInstance();
    tips.begin(*UILayers::getInstance().getLayer(tips_layer));
    const std::string words = "Plenty will come today anyway. Advertise when hardly anybody is left";
    tips.addItem("Saved");
    // The five letters of this notice are gone after 3 seconds, while the long one is still there
    // then and gone after 6.
    play(3);
    EXPECT_EQ(shown(), 0u);
    tips.addItem(words);
    // A tap right after the notice appears doesn't close it, as it was probably meant for
    // something else. The same tap 3 seconds later does.
    tap({10, 20});
    play(3);
    EXPECT_EQ(shown(), 1u);
    tap({10, 20});
    EXPECT_EQ(shown(), 0u) << "the player has done with it";
    tips.addItem(words);
    play(6);
    EXPECT_EQ(shown(), 0u);
}

TEST_F(TipsTest, ANoticeLeavesFreeWhatOneCouldTap) {
    ToastTips& tips = ToastTips::getInstance();
    tips.begin(*UILayers::getInstance().getLayer(tips_layer));
    // The button has no handler, only touch enabled, and a notice must make room for it all the
    // same.
    const auto addButton = [](engine::Point place) -> engine::Node& {
        auto& button = UILayers::getInstance().getLayer(window_layer)->add<engine::Node>();
        button.setSize({200, 60});
        button.setPosition(place);
        button.setTouchEnabled(true);
        return button;
    };
    const engine::Size screen = engine::stage().size();
    // With 200 by 60 around its position, the button reaches 20 to the left of the screen's middle
    // and 20 across it vertically, so it covers the middle itself.
    const engine::Node& first = addButton({screen.width / 2 + 80, screen.height / 2 + 10});
    tips.addItem("You belong to the Snooze Button Society now");
    const engine::Node& notice = *UILayers::getInstance().getLayer(tips_layer)->children().front();
    play(0.5);
    EXPECT_FALSE(overlap(notice.frame(), first.frame()));
    // A menu that opens meanwhile.
    const engine::Node& second = addButton(notice.position());
    play(0.5);
    EXPECT_FALSE(overlap(notice.frame(), second.frame()) || overlap(notice.frame(), first.frame()));
}

TEST_F(TipsTest, ABannerAboutAPlaceLeadsThere) {
    ToastTips& tips = ToastTips::getInstance();
    tips.begin(*UILayers::getInstance().getLayer(tips_layer));
    int led = 0;
    const engine::Node& layer = *UILayers::getInstance().getLayer(tips_layer);
    // The banner with a place comes first and raises the counter to 1. The one without must leave
    // it there.
    for (const bool has_place : {true, false}) {
        tips.addBanner("Fire!", ToastTips::Banner::fire,
                       has_place ? std::function<void()>([&led] { ++led; }) : nullptr);
        play(0.8);
        // The newest banner is the last child, so this taps the right one even if an older one
        // were still there.
        tap(layer.children().back()->position());
        EXPECT_EQ(led, 1);
        EXPECT_EQ(shown(), has_place) << "a tap puts mere words away";
    }
}

TEST_F(TipsTest, ABannerWaitsUntilNoWindowLiesOverTheHospital) {
    using enum Attention::Doing;
    // The callback below reads this variable by reference, so assigning to it changes what the
    // player is doing from the next question on.
    auto player = reads;
    const auto watching = Attention::getInstance().watch([&player] { return player; });
    engine::Node& layer = *UILayers::getInstance().getLayer(tips_layer);
    ToastTips::getInstance().begin(layer);
    // A waiting banner may already be a child of the layer, so counting children isn't enough: it
    // must also be shown and lie within the height of the screen.
    const auto isOnScreen = [&layer] {
        return shown() && layer.children()[0]->shown() &&
               layer.children()[0]->position().y < engine::stage().size().height;
    };
    // After 5 seconds behind a window the banner still comes once the player watches the hospital.
    // After 25 it has lost its point and is dropped.
    for (const double reads_for : {5, 25}) {
        player = reads;
        ToastTips::getInstance().addBanner("Fire!", ToastTips::Banner::fire);
        play(reads_for);
        EXPECT_FALSE(isOnScreen());
        player = watches;
        play(1);
        EXPECT_EQ(isOnScreen(), reads_for < 20) << "the fire has burnt down";
        player = reads;
        play(0.1);
        EXPECT_FALSE(isOnScreen()) << "it lies over the window that the player has opened";
        play(5);
    }
}

TEST_F(TipsTest, ABannerLeadsToItsPageOnce) {
    std::string told;
    const auto dialogs = ClientEvents::getInstance().listen<ShowWindow>([&](const ShowWindow& event) {
        // Given a pointer, any_cast returns null for another type instead of throwing, so a window
        // asked for without a page number is told as such.
        const int* const page = std::any_cast<int>(&event.extra1);
        told +=
            "window " + std::to_string(event.dialog) + " at " + (page ? std::to_string(*page) : "any page");
    });
    auto& banners = FeatureReminder::getInstance();
    banners.show();
    // Replaces the banner shown just before, so one child remains on the layer.
    banners.show([&] { told += "closed, "; }, FeatureReminder::Guide::card_offers);
    EXPECT_EQ(shown(), 1u);
    tap({900, 37});
    // The second tap hits a banner that is already leaving and must not open the window again. The
    // text below also shows that the callback for closing runs before the window is asked for.
    tap({900, 37});
    play(0.3);
    EXPECT_EQ(shown(), 0u);
    EXPECT_EQ(told, "closed, window 91 at 5");

    told.clear();
    banners.show({}, FeatureReminder::Guide::runes);
    play(0.8);
    tap({900, 37});
    play(0.3);
    EXPECT_EQ(told, "window 8 at 5") << "boosters are the build menu's last tab";
}

}  // namespace
