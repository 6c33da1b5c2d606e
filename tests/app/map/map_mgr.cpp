#include "app/map/map_mgr.h"

#include "../game.h"
#include "engine/stage.h"

namespace {

using CameraMoves = GameTest;

TEST_F(CameraMoves, TellWhereTheMapIsAndWhetherALongWayIsUnderWay) {
    MapMgr& map = MapMgr::getInstance();
    engine::stage().scene().adopt(map.Init());
    map.MoveToFocus({1500, 800});
    play(0.1);
    // Short moves follow one another, so nobody may take them for a way that has to end first.
    EXPECT_FALSE(map.getIsMoving());
    play(0.2);

    const engine::Point start = map.GetPosition();
    const double seconds = map.MoveToFocusOnSpeed({500, 400});
    ASSERT_GT(seconds, 0.5);
    EXPECT_EQ(map.GetPosition(), start);
    play(seconds / 2);
    EXPECT_TRUE(map.getIsMoving());
    EXPECT_EQ(map.GetPosition(), map.GetMap()->position());
    EXPECT_NE(map.GetPosition(), map.GetMapPosByPosInScreenCenter({500, 400}));

    // The wheel takes over from where the map is.
    const engine::Point seen = map.GetPosition();
    engine::engine().wheel(0, {480, 320});
    EXPECT_FALSE(map.getIsMoving());
    EXPECT_EQ(map.GetPosition(), seen);

    map.MoveToFocusOnSpeed({500, 400});
    play(5);
    EXPECT_FALSE(map.getIsMoving());
    EXPECT_EQ(map.GetPosition(), map.GetMapPosByPosInScreenCenter({500, 400}));
}

}  // namespace
