/*
 * Checks what survives a reload of the game and what starts afresh: records kept by type, fields
 * of the app and timers of the scene. A reload is asked for with replaceScene and happens while
 * play lets time pass, so the tests look at the state around that moment. The last test sends the
 * engine to the background and back and follows the seconds reported.
 */
#include <vector>

#include "app/hospital_time.h"
#include "app/server_link.h"
#include "engine/clock.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "game.h"

namespace {

struct Stage {
    static constexpr Reset reset = Reset::game;
    int cur_step = -1;
};
struct Quest {
    static constexpr Reset reset = Reset::session;
    int out = 0;
};
// Without a reset constant, the value outlives both kinds of resetData.
struct Quota {
    int left = -1;
};

TEST(Records, StartAfreshWhenTheySaySo) {
    Records records;
    const auto use = [&] {
        records.get<Stage>().cur_step = records.get<Quest>().out = records.get<Quota>().left = 5;
    };
    use();
    records.resetData(false);
    EXPECT_EQ(records.get<Stage>().cur_step, 5);
    EXPECT_EQ(records.get<Quest>().out, 0);
    use();
    records.resetData(true);
    EXPECT_EQ(records.get<Stage>().cur_step, -1);
    EXPECT_EQ(records.get<Quest>().out, 0);
    EXPECT_EQ(records.get<Quota>().left, 5);
}

class ReloadTest : public GameTest {};

TEST_F(ReloadTest, KeepsWhoPlaysAndForgetsTheVisit) {
    app().player_id = "42";
    app().MapScale = 2;
    app().isMyCity = false;
    app().login = true;
    application_.replaceScene();
    // Asking twice must still end in one finished reload, which comes between 0.4 and 0.6 seconds
    // later.
    application_.replaceScene();
    play(0.4);
    EXPECT_FALSE(app().isMyCity);
    play(0.2);
    EXPECT_TRUE(app().isMyCity);
    EXPECT_FALSE(app().login);
    EXPECT_EQ(app().player_id, "42");
    EXPECT_EQ(app().MapScale, 2);
    EXPECT_TRUE(app().reload);
    EXPECT_FALSE(application_.reloading());
    EXPECT_EQ(app().cur_scene.get(), &engine::stage().scene());
}

TEST_F(ReloadTest, LeavesNothingBehindAHundredTimes) {
    std::size_t timers = 0;
    app().server_ip = "127.0.0.1";
    for (int time = 0; time < 100; ++time) {
        // Due at 0.55 seconds, after the 0.5 played below, so it can fire only if it outlives its
        // scene.
        engine::stage().scene().every(0.55, [] { ADD_FAILURE() << "a timer of a scene that is gone"; });
        HospitalTime::getInstance().setServerTime(1);
        ServerLink::getInstance().connect();
        HospitalTime::getInstance().told();
        application_.replaceScene();
        play(0.5);
        ASSERT_FALSE(application_.reloading());
        // The first round sets the measure; a single timer left behind per round would already
        // show in the second.
        if (time == 0) timers = engine::scheduler().count();
        ASSERT_EQ(engine::scheduler().count(), timers);
    }
}

TEST_F(ReloadTest, TheTimeInTheBackgroundCountsOnce) {
    HospitalTime::getInstance().setServerTime(1000);
    std::vector<double> away;
    auto countdown = app().background_time.listen([&](double seconds) { away.push_back(seconds); });
    // No stay in the background came before this, so it must report nothing, like the second
    // return below.
    engine_.toForeground();
    engine_.toBackground();
    engine::clock().advance(90);
    engine_.toForeground();
    engine_.toForeground();
    EXPECT_EQ(away, std::vector{90.0});
    EXPECT_EQ(app().server_time, 1090);
    // A computer that slept was in the background too.
    engine_.sleptFor(3600);
    EXPECT_EQ(away.back(), 3600);
    EXPECT_EQ(app().server_time, 4690);
}

}  // namespace
