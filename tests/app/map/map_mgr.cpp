/*
 * Moves the map by code, wheel and fingers and checks where it comes to rest. Each test gives a
 * new map to the stage, lets time pass with play() and compares the map's position, middle or
 * scale. Many of the checks are about one movement taking over from another: the wheel ends a long
 * way, a finger stops a zoom, and a view kept before can be taken up again.
 */
#include "app/map/map_mgr.h"

#include "../game.h"
#include "app/app.h"
#include "engine/stage.h"

namespace {

using CameraMoves = GameTest;

TEST_F(CameraMoves, TellWhereTheMapIsAndWhetherALongWayIsUnderWay) {
    MapMgr& map = MapMgr::getInstance();
    engine::stage().scene().adopt(map.begin());
    map.moveToFocus({1500, 800});
    play(0.1);
    // Short moves follow one another, so nobody may take them for a way that has to end first.
    EXPECT_FALSE(map.getIsMoving());
    play(0.2);

    const engine::Point start = map.getPosition();
    const double seconds = map.moveToFocusOnSpeed({500, 400});
    ASSERT_GT(seconds, 0.5);
    // The way has been ordered, but the map doesn't move before time passes.
    EXPECT_EQ(map.getPosition(), start);
    play(seconds / 2);
    EXPECT_TRUE(map.getIsMoving());
    EXPECT_EQ(map.getPosition(), map.getMap()->position());
    // Halfway in time the map must still be on its way, not already at its goal.
    EXPECT_NE(map.getPosition(), map.getMapPosByPosInScreenCenter({500, 400}));

    // The wheel takes over from where the map is.
    const engine::Point seen = map.getPosition();
    // A turn of 0 changes no scale, but it ends the way. The map stays where it was seen and
    // doesn't jump to the goal or back to the start.
    engine::engine().wheel(0, {480, 320});
    EXPECT_FALSE(map.getIsMoving());
    EXPECT_EQ(map.getPosition(), seen);

    map.moveToFocusOnSpeed({500, 400});
    play(5);
    EXPECT_FALSE(map.getIsMoving());
    EXPECT_EQ(map.getPosition(), map.getMapPosByPosInScreenCenter({500, 400}));
}

TEST_F(CameraMoves, RunOnWhenTheMapIsThrown) {
    MapMgr& map = MapMgr::getInstance();
    engine::stage().scene().adopt(map.begin());
    play(0.1);
    // Gives how far the map goes on when the finger has left it.
    const auto drag = [&](double rests) {
        using Phase = engine::Touch::Phase;
        engine::Point finger{300, 320};
        engine::stage().touch(0, Phase::began, finger);
        // Six steps of 30 in a tenth of a second give the finger the speed with which the map runs
        // on. A rest before letting go uses it up.
        for (int i = 0; i < 6; ++i) {
            finger.x += 30;
            engine::stage().touch(0, Phase::moved, finger);
            play(1.0 / 60);
        }
        play(rests);
        engine::stage().touch(0, Phase::ended, finger);
        const float left = map.getPosition().x;
        play(2);
        return map.getPosition().x - left;
    };
    EXPECT_EQ(drag(0.3), 0) << "whoever rests there wants it there";
    EXPECT_GT(drag(0), 100);
}

TEST_F(CameraMoves, AWheelStepsFartherBackThanFingers) {
    MapMgr& map = MapMgr::getInstance();
    engine::stage().scene().adopt(map.begin());
    play(0.1);
    EXPECT_FALSE(map.isChosen());
    const auto pinch = [this] {
        using Phase = engine::Touch::Phase;
        engine::stage().touch(0, Phase::began, {200, 320});
        engine::stage().touch(1, Phase::began, {700, 320});
        // The fingers come together from 500 to 100 apart, which asks for a fifth of the scale.
        // The map stops at 0.8, the limit for fingers.
        for (const float x : {690.f, 400.f, 300.f}) engine::stage().touch(1, Phase::moved, {x, 320});
        for (const int finger : {0, 1}) engine::stage().touch(finger, Phase::ended, {300, 320});
        play(0.1);
    };
    pinch();
    EXPECT_TRUE(map.isChosen());
    EXPECT_FLOAT_EQ(app().MapScale, 0.8f);
    engine::engine().wheel(-20, {480, 320});
    EXPECT_FLOAT_EQ(app().MapScale, 0.6f);
    // The scale of 0.6 is already below the limit for fingers. Pinching further must keep it and
    // not lift it to 0.8.
    pinch();
    EXPECT_FLOAT_EQ(app().MapScale, 0.6f) << "it doesn't jump back under the fingers";
}

TEST_F(CameraMoves, DrawBackUntilAFingerStopsThem) {
    MapMgr& map = MapMgr::getInstance();
    engine::stage().scene().adopt(map.begin());
    play(0.1);
    const engine::Rect wide{400, 200, 2200, 1000};
    map.drawTo(map.viewOf({1420, 606}, wide));
    play(1);
    const float reached = app().MapScale;
    // After one second the zoom is still between its start at 1 and its end at 0.8, so there is
    // something left for the finger to stop.
    EXPECT_LT(reached, 1);
    EXPECT_GT(reached, 0.8f);
    engine::stage().touch(0, engine::Touch::Phase::began, {480, 320});
    engine::stage().touch(0, engine::Touch::Phase::ended, {480, 320});
    play(2);
    EXPECT_FLOAT_EQ(app().MapScale, reached);
    EXPECT_FALSE(map.isChosen()) << "a tap moves nothing";

    // The stopped zoom can be ordered again and now runs to its end.
    map.drawTo(map.viewOf({1420, 606}, wide));
    play(2);
    EXPECT_FLOAT_EQ(app().MapScale, 0.8f);
    EXPECT_LT(engine::distance(map.middle(), {1420, 606}), 1);

    // As after a visit.
    const MapMgr::View before = map.view();
    map.zoomTo(1.5f);
    map.moveToFocus({900, 500});
    play(1);
    // Brings back both scale and middle, after each has been changed.
    map.lookAgain(before);
    play(1);
    EXPECT_FLOAT_EQ(app().MapScale, 0.8f);
    EXPECT_LT(engine::distance(map.middle(), before.middle), 1);
    // Whoever sets out from what they were only led to comes back to what they were looking at.
    map.glance({2300, 700}, 60);
    EXPECT_GT(engine::distance(map.middle(), before.middle), 100);
    EXPECT_LT(engine::distance(map.view().middle, before.middle), 1);
}

}  // namespace
