/*
 * Drives the bubble that counts a wait down and lets the player pay to skip it. A test hands out
 * gems through a server message, hangs a bubble on a bare node, taps its skip button and lets game
 * time pass with play(). The outcome is read from handles, callback counters, ShowWindow events
 * and the requests sent.
 */
#include "app/controls/progress_timer.h"
#include "app/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/views/send_once.h"
#include "connected_game.h"
#include "data/table.h"
#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "net/events.h"
#include "net/server_messages.h"

namespace {

class SkipBubbleTest : public ConnectedGameTest {
 protected:
    // player_id has to be set before the requests go out, since it comes back in them as pid.
    SkipBubbleTest() {
        HospitalInfo::getInstance().begin();
        asked_ = ClientEvents::getInstance().listen<ShowWindow>([this](const ShowWindow&) { ++questions_; });
        app().player_id = "42";
        connect();
    }

    static void owns(const char* gems) {
        const Value record = {{"hl", "3"}, {"hg", gems}};
        ServerMessages::getInstance().dispatch("home_main_info", {{"rt", serialize(record)}});
    }
    engine::Node& marker() { return engine::stage().scene().add<engine::Node>(); }
    void tap(engine::Node& bubble) {
        engine::widget<engine::Button>(bubble, "skip").click();
        play(0.5);
    }

    int freed_ = 0, questions_ = 0;
    engine::Registration asked_;
};

TEST_F(SkipBubbleTest, TheSecondTapPaysOnce) {
    owns("5");
    // The handle turns false once the node is gone, where a plain reference would dangle.
    const engine::Handle<> place = marker();
    auto& bubble = ProgressTimer::showRescue(*place, "room", 300000, 903);
    bubble.setCallBack([this] { ++freed_; });
    ProgressTimer::showInfo("room");
    tap(bubble);
    play(3);
    EXPECT_TRUE(place) << "the first tap only asks";

    auto& button = engine::widget<engine::Button>(bubble, "skip");
    // No time passes between these clicks, so both reach the button before the bubble can go.
    // Still only one use_gem may go out, and the callback may run only once.
    button.click();
    button.click();
    play(0.3);
    EXPECT_FALSE(place);
    ASSERT_TRUE(until([&] { return requests_.size() == 2; }));
    EXPECT_EQ(requests_[0].fields, (Value{{"tp", "4"}, {"pid", "42"}, {"num", "3"}}));
    EXPECT_EQ(requests(), "use_gem heartbeat ");
    EXPECT_EQ(freed_, 1);
    EXPECT_TRUE(app().record<RescueTimes>().rooms.empty());
}

TEST_F(SkipBubbleTest, WithoutEnoughGemsItAsksAndGoesOn) {
    owns("0");
    const engine::Handle<> place = marker();
    auto& bubble = ProgressTimer::showRoom(*place, "room", 10);
    bubble.setCallBack([this] { ++freed_; });
    tap(bubble);
    play(0.3);
    EXPECT_EQ(questions_, 1);
    EXPECT_TRUE(place);
    // The bubble has run for 0.8 seconds; 11 more take it past its 10. Running out calls the
    // callback too, without any payment.
    play(11);
    EXPECT_FALSE(place);
    EXPECT_EQ(freed_, 1);
}

TEST_F(SkipBubbleTest, NobodyIsFreedBeforeTheServerCanBeAsked) {
    owns("5");
    const engine::Handle<> place = marker();
    auto& bubble = ProgressTimer::showRoom(*place, "room", 900);
    bubble.setCallBack([this] { ++freed_; });
    sendOnce("get_storage");
    tap(bubble);
    tap(bubble);
    play(0.3);
    EXPECT_TRUE(place);
    EXPECT_EQ(freed_, 0);
}

TEST_F(SkipBubbleTest, OverAPatientItClosesWithATapOnTheMapAndEndsTheTreatmentWhenPaid) {
    owns("5");
    int ended = 0;
    // Without the written return type the lambda would return by value, not the bubble in the
    // scene.
    const auto show = [&]() -> ProgressTimer& {
        auto& bubble = ProgressTimer::showPatient(marker(), 300000, 0, 900);
        bubble.setCallBack([&ended] { ++ended; });
        return bubble;
    };
    const engine::Handle<> closed = show();
    engine::stage().scene().adopt(MapMgr::getInstance().begin());
    // The fixture's tap() for nodes hides the inherited one for points, hence the full name.
    GameTest::tap({700, 500});
    play(2);
    EXPECT_FALSE(closed);
    EXPECT_EQ(ended, 0);

    auto& bubble = show();
    tap(bubble);
    tap(bubble);
    play(1.1);
    EXPECT_EQ(ended, 1);
    ASSERT_TRUE(until([&] { return !requests_.empty(); }));
    EXPECT_EQ(requests_[0].fields["num"].text(), "1") << "what the button said";
}

TEST_F(SkipBubbleTest, ARescueOutlivesItsGameSession) {
    ProgressTimer::showRescue(marker(), "room", 300000, 1000);
    play(10.1);
    application_.replaceScene();
    play(1);
    const auto& rooms = app().record<RescueTimes>().rooms;
    ASSERT_EQ(rooms.size(), 1u);
    // The 10 full seconds before the scene went are counted, 1000 - 10 = 990, but not the one
    // after it.
    EXPECT_EQ(rooms.at("room").cd, 990);
    EXPECT_FALSE(rooms.at("room").item);
    ProgressTimer::showInfo("room");
}

TEST_F(SkipBubbleTest, CatchesUpWhatItMissedInTheBackground) {
    ProgressTimer::showRescue(marker(), "room", 300000, 100);
    play(5.05);
    app().background_time(30);
    play(1);
    // 5 seconds played, 30 in the background and 1 more: 100 - 5 - 30 - 1 = 64.
    EXPECT_EQ(app().record<RescueTimes>().rooms.at("room").cd, 64);
}

}  // namespace
