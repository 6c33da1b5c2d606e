/*
 * Checks where `freePlace` puts a box of 200 by 80 on a screen of 960 by 640, given the rectangles
 * that are taken.
 */
#include "app/views/free_place.h"

#include <gtest/gtest.h>

using engine::Point;
using engine::Rect;

namespace {

TEST(FreePlace, IsTheNearestWhereNothingLies) {
    constexpr Rect screen{0, 0, 960, 640}, shop{700, 500, 100, 100}, chart{800, 500, 160, 100},
        all_above{0, 300, 960, 340}, everything{0, 0, 960, 640};
    // From {630, 510}, moving up by 90 ends at 420 + 80 = 500, the shop's upper edge, and touching
    // is allowed; moving left would take 130.
    const struct {
        const char* what;
        Point wished, found;
        std::vector<Rect> taken;
    } cases[] = {{"free as it is", {300, 500}, {300, 500}, {shop, chart}},
                 {"half under the shop", {630, 510}, {630, 420}, {shop, chart}},
                 {"below both", {720, 480}, {720, 420}, {shop, chart}},
                 {"beyond the edge", {900, 700}, {760, 420}, {shop, chart}},
                 {"one row left", {300, 310}, {300, 220}, {all_above}},
                 {"nowhere", {900, -50}, {760, 0}, {everything}}};
    for (const auto& [what, wished, found, taken] : cases)
        EXPECT_EQ(freePlace(wished, {200, 80}, screen, taken), found) << what;
}

}  // namespace
