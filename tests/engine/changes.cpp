/*
 * Keeps one canvas through many updates, each of which draws again only what changed, and compares
 * it with a fresh canvas drawn as a whole. `things_` is the picture: the tests alter that list or
 * `face_`, `drawnAnew` updates `canvas_` and counts the pixels of the boxes it reports, and
 * `difference` draws the same list from scratch. Since `canvas_` is kept, a place that was missed
 * once stays wrong and shows up in the comparison.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <vector>

#include "engine/canvas.h"

using namespace engine;

namespace {

constexpr int width = 300, height = 200;

class ChangedPictures : public testing::Test {
 protected:
    struct Thing {
        Transform world;
        int kind = 0;
        std::uint8_t red = 0;
    };

    int below(int limit) { return static_cast<int>(random_() % limit); }
    Thing anything() {
        // The scale is 1, 1.5 or 2 and never shrinks an image. A shrunk one is drawn once more
        // when it rests, which would spoil the test that expects no pixels from a second update.
        const float scale = 1 + static_cast<float>(below(3)) / 2;
        Transform world{
            scale, 0, 0, scale, static_cast<float>(below(width)), static_cast<float>(below(height))};
        if (below(4) == 0) world.b = 0.3f, world.c = -0.3f;
        return {world, below(6), static_cast<std::uint8_t>(below(256))};
    }

    void draw(Canvas& canvas) const {
        for (const Thing& thing : things_) {
            const Color color{thing.red, 100, 50, 200};
            const Paint paint{.opacity = 0.8f, .tint = color};
            switch (thing.kind) {
                case 0:
                    canvas.image(thing.world, face_, paint);
                    break;
                case 1:
                    canvas.nineSlice(thing.world, face_, {30, 12}, {2, 2, 2, 2}, paint);
                    break;
                case 2:
                    // `red` also sets how much is shown: 0 to 255 becomes 0 to 85 percent.
                    canvas.radial(thing.world, face_, thing.red / 3.f, paint);
                    break;
                case 3:
                    canvas.pushClip(thing.world, {2, 2, 5, 50});
                    canvas.rectangle(thing.world, {0, 0, 20, 9}, color);
                    canvas.popClip();
                    break;
                case 4:
                    canvas.roundedRectangle(thing.world, {0, 0, 20, 9}, 4, color);
                    break;
                default:
                    canvas.line(thing.world, {0, 0}, {20, 9}, 2, color);
                    break;
            }
        }
    }
    std::size_t drawnAnew() {
        std::size_t pixels = 0;
        for (const PixelBox& part : canvas_.update(width, height, 1, [this] { draw(canvas_); }))
            pixels += std::size_t(part.width()) * part.height();
        return pixels;
    }
    // The largest difference from the same picture drawn as a whole.
    int difference() const {
        Canvas whole;
        whole.begin(width, height);
        draw(whole);
        int largest = 0;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                const Color a = canvas_.at(x, y), b = whole.at(x, y);
                // Alpha is not compared.
                largest = std::max({largest, std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
            }
        }
        return largest;
    }
    static Image face() {
        Pixels pixels(10, 8);
        // Gives each pixel its own opaque colour. The largest factor is 79 and 79 * 3 = 237 still
        // fits a byte, so no channel spills into the next.
        for (int i = 0; i < 80; ++i) pixels.data[i] = 0xff000000 | (i * 0x030201);
        return Image(std::move(pixels));
    }

    std::mt19937 random_{1};
    Image face_ = face();
    std::vector<Thing> things_;
    Canvas canvas_;
};

TEST_F(ChangedPictures, LookLikeThoseDrawnAsAWhole) {
    for (int i = 0; i < 40; ++i) things_.push_back(anything());
    for (int round = 0; round < 300; ++round) {
        // Zero to three changes, so some rounds also check that an unchanged picture stays right.
        for (int change = below(4); change > 0; --change) {
            const int place = below(static_cast<int>(things_.size()));
            if (below(3) == 0) {
                things_[place] = anything();
            } else if (below(3) == 0) {
                // Inserting, erasing and swapping alter only the order in which things cover one
                // another, or shift all that follow, and update has to notice that too.
                things_.insert(things_.begin() + place, anything());
            } else if (things_.size() > 10 && below(2) == 0) {
                things_.erase(things_.begin() + place);
            } else {
                std::swap(things_[place], things_[below(static_cast<int>(things_.size()))]);
            }
        }
        drawnAnew();
        // Allows 2 for rounding, since parts and whole may be blended in slightly different steps.
        ASSERT_LE(difference(), 2) << "round " << round;
    }
}

TEST_F(ChangedPictures, AreDrawnOnlyWhereTheyChanged) {
    for (int i = 0; i < 40; ++i) things_.push_back(anything());
    EXPECT_EQ(drawnAnew(), std::size_t(width) * height);
    EXPECT_EQ(drawnAnew(), 0u);
    // An image of 10 by 8 on top of the rest. At most 4,096 of the 60,000 pixels may be drawn for
    // it.
    things_.push_back({{1, 0, 0, 1, 100, 100}, 0, 9});
    EXPECT_LE(drawnAnew(), 64u * 64);
    // Another image in the same place in memory is another image.
    const float before = canvas_.at(104, 96).g;
    face_ = Image(Pixels(10, 8));
    EXPECT_GT(drawnAnew(), 0u);
    EXPECT_NE(canvas_.at(104, 96).g, before);
}

TEST_F(ChangedPictures, BecomeSharpOnceTheyRest) {
    things_.push_back({{0.7f, 0, 0, 0.7f, 50, 50}, 0, 200});
    drawnAnew();
    // Nothing has changed, yet the shrunk image is drawn a second time, now in its final quality.
    // The third update must find nothing to do, or a resting picture would cost work for ever.
    EXPECT_GT(drawnAnew(), 0u);
    EXPECT_EQ(drawnAnew(), 0u);
    EXPECT_LE(difference(), 2);
}

}  // namespace
