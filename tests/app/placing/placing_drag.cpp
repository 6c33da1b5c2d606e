/*
 * Checks which border of the screen a finger is at while something is being placed, over a table
 * of points on a screen of 960 by 640.
 */
#include "app/placing/placing_drag.h"

#include <gtest/gtest.h>

using Border = MapCamera::Border;

TEST(PlacingDrag, MovesTheMapOnAtTheBordersOfTheScreen) {
    // Here y grows upwards, so 600 is at the top; at half height, x 100 counts as left and 220 no
    // longer does.
    const struct {
        engine::Point finger;
        Border border;
    } cases[] = {
        {{480, 320}, Border::none},         {{480, 600}, Border::top},
        {{200, 500}, Border::top_left},     {{100, 320}, Border::left},
        {{100, 100}, Border::bottom_left},  {{480, 100}, Border::bottom},
        {{740, 100}, Border::bottom_right}, {{900, 320}, Border::right},
        {{900, 500}, Border::top_right},    {{220, 320}, Border::none},
    };
    for (const auto& [finger, border] : cases)
        EXPECT_EQ(PlacingDrag::borderAt(finger, {960, 640}, false), border) << finger.x << ", " << finger.y;
    // There the layout editor has its tray.
    EXPECT_EQ(PlacingDrag::borderAt({480, 100}, {960, 640}, true), Border::none);
}
