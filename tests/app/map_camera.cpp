/*
 * Checks the map's camera by arithmetic alone, without a stage. Its position is the place on the
 * screen where the middle of the map stands, and panning, zooming and resizing have to keep the
 * map's borders at or beyond those of the screen.
 */
#include "app/map/map_camera.h"

#include <gtest/gtest.h>

using engine::Point;
using engine::Size;

namespace {

constexpr Size screen{960, 640}, map{3072, 1536};

TEST(MapCamera, NeverShowsWhatLiesBeyondTheMap) {
    MapCamera camera(map);
    camera.position = {480, 320};
    camera.panBy({5000, 5000}, screen);
    EXPECT_EQ(camera.position, (Point{1536, 768}));
    camera.panBy({-9000, -9000}, screen);
    // The far borders now touch the screen's: 1536 to the right of -576 is 960, and 768 above -128
    // is 640.
    EXPECT_EQ(camera.position, (Point{960 - 1536, 640 - 768}));
}

TEST(MapCamera, ZoomsAboutTheMiddleOfTheScreenWithinItsLimits) {
    MapCamera camera(map);
    camera.position = {700, 300};
    const Point middle = camera.centre(screen);
    for (const auto& [wanted, zoom] : {std::pair(1.5f, 1.5f), std::pair(9.f, 2.f), std::pair(0.1f, 0.6f)}) {
        camera.zoomTo(wanted, screen);
        EXPECT_EQ(camera.zoom, zoom);
    }
    camera.zoomTo(1, screen);
    EXPECT_NEAR(camera.centre(screen).x, middle.x, 0.01);
    EXPECT_NEAR(camera.centre(screen).y, middle.y, 0.01);
    // A window wider than the map at its lowest zoom still shows no gap.
    camera.zoomTo(0.8f, {3000, 640});
    // At 0.8 the map would be only 2458 wide, so the zoom stops at 3000 / 3072, about 0.98.
    EXPECT_FLOAT_EQ(camera.zoom, 3000 / map.width);
}

TEST(MapCamera, LooksAtTheSamePlaceInAWindowOfAnotherSize) {
    MapCamera camera(map);
    camera.position = {700, 300};
    const Point middle = camera.centre(screen);
    camera.resizeScreen(screen, {1400, 640});
    EXPECT_EQ(camera.centre({1400, 640}), middle);
}

TEST(MapCamera, ShiftsTowardsABorderAsFarAsTheMapReaches) {
    MapCamera camera(map);
    camera.position = {480, 640 - 768 + 30};
    // The position is -98 and the limit -128, which leaves 30 of the usual 64.
    EXPECT_EQ(camera.shiftTowards(MapCamera::Border::top, screen), (Point{0, -30}));
    EXPECT_EQ(camera.shiftTowards(MapCamera::Border::bottom_left, screen), (Point{64, 64}));
    camera.position.x = 960 - 1536;
    EXPECT_EQ(camera.shiftTowards(MapCamera::Border::right, screen), (Point{0, 0}));
}

}  // namespace
