/*
 * Draws onto small canvases and compares the resulting pixels with expected ones. For the table of
 * cases, `picture` turns rows of letters into an Image, a Case draws with it, and `shown` reads
 * the canvas back into letters. The other tests sweep scales, opacities and random transforms,
 * where blending, seams or bounds matter more than one exact picture. Drawing coordinates start at
 * the lower left with y upwards, whereas Canvas::at and the rows of letters count from the top.
 */
#include "engine/canvas.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <functional>
#include <limits>
#include <random>
#include <string>
#include <vector>

using namespace engine;

namespace {

// Pictures are written in letters, one for each colour.
struct Letter {
    char letter;
    Color color;
};
// '.' is opaque black, which is also what an untouched canvas shows after begin, and ' ' is fully
// transparent. Images hold premultiplied pixels while Canvas::at gives plain colours, hence a
// lookup for each direction.
constexpr Letter letters[] = {{'.', {0, 0, 0, 255}},   {'r', {255, 0, 0, 255}},     {'g', {0, 255, 0, 255}},
                              {'b', {0, 0, 255, 255}}, {'w', {255, 255, 255, 255}}, {'y', {255, 255, 0, 255}},
                              {' ', {0, 0, 0, 0}}};

std::uint32_t pixelOf(char wanted) {
    for (const auto& [letter, color] : letters) {
        if (letter == wanted) return premultiplied(color);
    }
    return 0;
}

char letterOf(Color wanted) {
    for (const auto& [letter, color] : letters) {
        if (color == wanted) return letter;
    }
    // A blended or otherwise unlisted colour becomes '?', so it cannot pass for an expected
    // letter.
    return '?';
}

// The width comes from the first row, so there must be at least one row and the others must be as
// long as the first.
Image picture(const std::vector<std::string>& rows) {
    Pixels pixels(static_cast<int>(rows[0].size()), static_cast<int>(rows.size()));
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) pixels.row(y)[x] = pixelOf(rows[y][x]);
    }
    return Image(std::move(pixels));
}

std::vector<std::string> shown(const Canvas& canvas) {
    std::vector<std::string> rows(canvas.height());
    for (int y = 0; y < canvas.height(); ++y) {
        for (int x = 0; x < canvas.width(); ++x) rows[y] += letterOf(canvas.at(x, y));
    }
    return rows;
}

Transform at(float x, float y, float scale = 1) {
    return {scale, 0, 0, scale, x, y};
}

const Image square = picture({"rg", "bw"});
const Image framed = picture({"rgr", "bwb", "yg "});
const Image plain = picture({"wwww", "wwww", "wwww", "wwww"});
const Image stairs = picture({"r   ", "gg  ", "bbb ", "wwww"});

struct Case {
    const char* name;
    std::function<void(Canvas&)> draw;
    std::vector<std::string> expected;
};

class Drawing : public testing::TestWithParam<Case> {};

TEST_P(Drawing, GivesThePicture) {
    Canvas canvas;
    canvas.begin(6, 4);
    GetParam().draw(canvas);
    EXPECT_EQ(shown(canvas), GetParam().expected);
}

const Case cases[] = {
    {"ImageStandsOnItsLowerLeftCorner",
     [](Canvas& c) { c.image(at(1, 1), square); },
     {"......", ".rg...", ".bw...", "......"}},
    {"ImageKeepsToWholePixels",
     [](Canvas& c) { c.image(at(1.4f, 0.6f), square); },
     {"......", ".rg...", ".bw...", "......"}},
    {"ImageFlipped",
     [](Canvas& c) {
         c.image(at(0, 2), square, {.flippedX = true});
         c.image(at(2, 2), square, {.flippedY = true});
         // Both factors of -1 make a half turn about the point (6, 4), so the image covers x from
         // 4 to 6 and y from 2 to 4 and shows "wb" above "gr".
         c.image({-1, 0, 0, -1, 6, 4}, square);
     },
     {"grbwwb", "wbrggr", "......", "......"}},
    {"ImageBeyondEveryEdge",
     [](Canvas& c) {
         // At (-1, -1) only the image's upper right pixel is left, so 'g' appears in the lower
         // left corner of the canvas. The other corners work likewise, and the last two points
         // miss it altogether.
         for (const Point p : {Point{-1, -1}, {5, -1}, {-1, 3}, {5, 3}, {100, 0}, {0, -100}})
             c.image(at(p.x, p.y), square);
     },
     {"w....b", "......", "......", "g....r"}},
    {"ImageWithAnEmptyCorner",
     [](Canvas& c) {
         c.image({}, stairs);
         // The transparent part of the second image overlaps the first and must leave it alone: in
         // the third row "bbb " and " bbb" join into "bbbbbb".
         c.image(at(2, 0), stairs, {.flippedX = true});
     },
     {"r....r", "gg..gg", "bbbbbb", "wwwwww"}},
    {"ImageWithAnEmptyCornerTurned",
     [](Canvas& c) {
         // Maps (x, y) to (4 - y, x), a quarter turn to the left. The bottom row of 'w' becomes
         // the rightmost column.
         c.image({0, 1, -1, 0, 4, 0}, stairs);
     },
     {"...w..", "..bw..", ".gbw..", "rgbw.."}},
    {"ImageWithAnEmptyCornerStretched",
     [](Canvas& c) {
         // The first inset is the left one and the third the right one. Of four columns one is
         // left for the middle, and it grows to 6 - 1 - 2 = 3, which makes "gg  " into "gggg".
         c.nineSlice({}, stairs, {6, 4}, {1, 1, 2, 1});
     },
     {"r.....", "gggg..", "bbbbb.", "wwwwww"}},
    {"ImageClipped",
     [](Canvas& c) {
         c.pushClip({}, {1, 0, 4, 3});
         // Clips intersect: x from 1 to 5 and 0 to 3 leave 1 to 3, and y from 0 to 3 and 1 to 10
         // leave 1 to 3. So four pixels of the image remain.
         c.pushClip({}, {0, 1, 3, 9});
         c.image({}, plain);
         c.popClip();
         c.rectangle({}, {0, 0, 9, 1}, {0, 0, 255, 255});
         c.popClip();
         // This third pop follows only two pushes. It finds no clip left and must do no harm, and
         // the red pixel then shows that the whole canvas is open again.
         c.popClip();
         c.rectangle({}, {5, 3, 1, 1}, {255, 0, 0, 255});
     },
     {".....r", ".ww...", ".ww...", ".bbbb."}},
    {"ImagePartStaysWhereItWas",
     [](Canvas& c) {
         // The part is measured from the image's lower left corner and keeps its offset: x from 1
         // to 3 in the image lands at 2 to 4, not at the origin of the transform.
         c.imagePart(at(1, 0), framed, {1, 1, 2, 2});
     },
     {"......", "..gr..", "..wb..", "......"}},
    {"NineSliceStretchesItsMiddle",
     [](Canvas& c) {
         c.nineSlice({}, framed, {6, 4}, {1, 1, 1, 1});
     },
     {"rggggr", "bwwwwb", "bwwwwb", "ygggg."}},
    {"NineSliceNarrowerThanItsBorders",
     [](Canvas& c) {
         // The side borders want 2 + 2 = 4 but get only 2, so they have to share the width and not
         // spill beyond it.
         c.nineSlice({}, plain, {2, 4}, {2, 1, 2, 1});
     },
     {"ww....", "ww....", "ww....", "ww...."}},
    {"NineSliceFlipped",
     [](Canvas& c) {
         c.nineSlice({}, framed, {5, 4}, {1, 1, 1, 1}, {.flippedX = true});
     },
     {"rgggr.", "bwwwb.", "bwwwb.", ".gggy."}},
    {"BarFromTheLeft", [](Canvas& c) { c.bar({}, plain, 75); }, {"www...", "www...", "www...", "www..."}},
    {"BarFromTheRight",
     [](Canvas& c) { c.bar({}, plain, 25, Fill::rightToLeft); },
     {"...w..", "...w..", "...w..", "...w.."}},
    {"BarFromBelow",
     [](Canvas& c) { c.bar({}, plain, 25, Fill::bottomToTop); },
     {"......", "......", "......", "wwww.."}},
    {"BarFromAbove",
     [](Canvas& c) { c.bar({}, plain, 50, Fill::topToBottom); },
     {"wwww..", "wwww..", "......", "......"}},
    {"BarEmptyAndOverfull",
     [](Canvas& c) {
         // The percentage is held between 0 and 100: -5 draws nothing and 150 the whole image
         // once.
         c.bar({}, plain, -5);
         c.bar(at(4, 0), square, 150);
     },
     {"......", "......", "....rg", "....bw"}},
    {"RadialQuarter", [](Canvas& c) { c.radial({}, plain, 25); }, {"..ww..", "..ww..", "......", "......"}},
    {"RadialThreeQuarters",
     [](Canvas& c) { c.radial({}, plain, 75); },
     {"..ww..", "..ww..", "wwww..", "wwww.."}},
    {"LinesAreSharp",
     [](Canvas& c) {
         c.line({}, {1, 0.5f}, {5, 0.5f}, 1, {255, 0, 0, 255});
         // A line thinner than a pixel still fills one whole pixel at full strength.
         c.line({}, {0.5f, 4}, {0.5f, 1}, 0.1f, {0, 255, 0, 255});
     },
     {"g.....", "g.....", "g.....", ".rrrr."}},
    {"QuadEitherWayRound",
     [](Canvas& c) {
         c.quad({}, {{{0, 0}, {2, 0}, {2, 2}, {0, 2}}}, {255, 0, 0, 255});
         // Its corners run clockwise, those of the red one counterclockwise, and both must be
         // filled.
         c.quad({}, {{{3, 0}, {3, 2}, {5, 2}, {5, 0}}}, {0, 255, 0, 255});
     },
     {"......", "......", "rr.gg.", "rr.gg."}},
    {"TintedAroundWhatIsSpared",
     [](Canvas& c) {
         const std::array<Point, 4> floor{{{1, 0}, {5, 0}, {5, 3}, {1, 3}}},
             yard{{{2, 0}, {2, 2}, {4, 2}, {4, 0}}};
         c.rectangle({}, {0, 0, 6, 4}, {255, 255, 255, 255});
         // Outlines within one another alternate: the floor is spared, but the yard inside it is
         // tinted again. White tinted with yellow gives 'y', so the yard shows as "yy" within the
         // 'w'.
         c.tint({}, {0, 0, 6, 4}, std::array{floor, yard}, {255, 255, 0, 255});
     },
     {"yyyyyy", "ywwwwy", "ywyywy", "ywyywy"}},
    {"NothingIsLeftOfWhatHasNoSize",
     [](Canvas& c) {
         // Transforms that squash the image to a point or a line have no inverse, and one with a
         // NaN has no place. All of them must end in an untouched canvas.
         c.image({0, 0, 0, 0, 2, 2}, square);
         c.image({1, 0, 0, 0, 2, 2}, square);
         c.image(at(1, 1, 1e-9f), plain);
         c.rectangle({}, {1, 1, 0, 5}, {255, 0, 0, 255});
         c.quad({}, {{{1, 1}, {1, 1}, {1, 1}, {1, 1}}}, {255, 0, 0, 255});
         c.image(at(std::numeric_limits<float>::quiet_NaN(), 0), square);
     },
     {"......", "......", "......", "......"}},
    {"NothingIsSeenOfWhatIsBeyondAllMeasure",
     [](Canvas& c) {
         c.image(at(0, 0, std::numeric_limits<float>::quiet_NaN()), square);
         // The turned slice would begin on the canvas, at y = 2, but at a length of 5e12 it is
         // left out altogether.
         c.nineSlice({0, 1, -1, 0, 2, 2}, framed, {5e12f, 3}, {1, 1, 1, 1});
     },
     {"......", "......", "......", "......"}},
};

// GoogleTest demands that these names are unique and made of letters, digits and underscores only.
INSTANTIATE_TEST_SUITE_P(Canvas, Drawing, testing::ValuesIn(cases),
                         [](const auto& test) { return std::string(test.param.name); });

TEST(Canvas, BlendsTintsAndGrays) {
    struct Mix {
        Color below, above;
        Paint paint;
        Color expected;
    };
    // Opacity and the alphas of image and tint multiply: 0.5 and 102 / 255 = 0.4 give 0.2, so red
    // over black is 255 * 0.2 = 51. Gray weighs the channels, as pure green gives 149 where a
    // plain average would give 85. An opacity below 0 counts as 0.
    const Mix mixes[] = {
        {{0, 0, 0, 255}, {255, 255, 255, 128}, {}, {128, 128, 128, 255}},
        {{200, 100, 0, 255}, {0, 100, 200, 51}, {}, {160, 100, 40, 255}},
        {{0, 0, 255, 255}, {255, 255, 255, 255}, {.opacity = 0.2f}, {51, 51, 255, 255}},
        {{0, 0, 0, 255}, {200, 200, 200, 255}, {.tint = {255, 128, 0, 255}}, {200, 100, 0, 255}},
        {{0, 0, 0, 255}, {255, 255, 255, 255}, {.opacity = 0.5f, .tint = {255, 0, 0, 102}}, {51, 0, 0, 255}},
        {{0, 0, 0, 255}, {0, 255, 0, 255}, {.gray = true}, {149, 149, 149, 255}},
        {{9, 9, 9, 255}, {255, 255, 255, 255}, {.opacity = -3}, {9, 9, 9, 255}},
        {{0, 0, 0, 0}, {255, 0, 0, 128}, {}, {255, 0, 0, 128}},
    };
    for (const auto& [below, above, paint, expected] : mixes) {
        // Five pixels: four are blended together, one alone.
        Pixels pixels(5, 1);
        std::fill(pixels.data.begin(), pixels.data.end(), premultiplied(above));
        Canvas canvas;
        canvas.begin(5, 1, 1, below);
        canvas.image({}, Image(std::move(pixels)), paint);
        EXPECT_EQ(canvas.at(0, 0), expected);
        EXPECT_EQ(canvas.at(4, 0), expected);
    }
}

TEST(Canvas, NothingShowsThroughWhatFades) {
    Canvas canvas;
    // One canvas serves all three opacities, so a change of opacity alone must be enough for
    // update to draw the place again.
    const auto seenAt = [&canvas](float opacity) {
        canvas.update(4, 4, 1, [&] {
            canvas.rectangle({}, {0, 0, 4, 4}, {255, 0, 0, 255});
            canvas.beginFade(opacity);
            canvas.rectangle({}, {0, 0, 2, 4}, {0, 255, 0, 255});
            canvas.rectangle({}, {0, 0, 2, 4}, {0, 0, 255, 255});
            canvas.endFade();
        });
        EXPECT_EQ(canvas.at(3, 1), (Color{255, 0, 0, 255}));
        return canvas.at(1, 1);
    };
    EXPECT_EQ(seenAt(1), (Color{0, 0, 255, 255}));
    // What is drawn between beginFade and endFade is faded as one picture: half of blue over red
    // gives about (128, 0, 128). Fading each rectangle by itself would let green through and give
    // about (64, 64, 128).
    const Color half = seenAt(0.5f);
    EXPECT_NEAR(half.r, 128, 1);
    EXPECT_EQ(half.g, 0) << "what lies below another thing that fades as well";
    EXPECT_NEAR(half.b, 128, 1);
    EXPECT_EQ(seenAt(0), (Color{255, 0, 0, 255}));
}

TEST(Canvas, NeighboursJoinAtAnyScale) {
    const Image tile = picture({"wwwwwwwww", "wwwwwwwww", "wwwwwwwww"});
    for (float scale = 0.3f; scale < 3; scale += 0.07f) {
        for (float x = 0; x < 1; x += 0.125f) {
            Canvas canvas;
            canvas.begin(60, 3);
            canvas.image(at(x, 0, scale), tile);
            canvas.image(at(x + 9 * scale, 0, scale), tile);
            // The outermost pixels may be covered only in part and are left out. At scale 0.3 and
            // x 0 the two tiles end at 5.4, so pixels 1 to 3 are checked, around the seam at 2.7.
            const int end = static_cast<int>(std::min(x + 18 * scale, 60.f)) - 1;
            for (int i = 1; i < end; ++i) {
                // Row 2 is the lowest one. At scale 0.3 a tile is only 0.9 pixels high, so the
                // rows above it would be empty.
                ASSERT_EQ(canvas.at(i, 2), (Color{255, 255, 255, 255}))
                    << "scale " << scale << " x " << x << " pixel " << i;
            }
        }
    }
}

TEST(Canvas, NineSliceHasNoGapsAtAnyScale) {
    for (const float scale : {1.f, 1.0625f, 1.40625f, 1.6875f, 2.f}) {
        // The image holds 11 units at the canvas's own scale, rounded up to whole pixels: at
        // 1.0625 that is 11.6875, so 12.
        Pixels pixels(static_cast<int>(std::ceil(11 * scale)), static_cast<int>(std::ceil(11 * scale)));
        std::fill(pixels.data.begin(), pixels.data.end(), pixelOf('w'));
        const Image panel(std::move(pixels), scale, {11, 11}, {});
        // The first length, 8, is less than the side borders of 4 + 5 = 9, so squeezed borders are
        // tested too.
        for (float length = 8; length < 40; length += 0.7f) {
            Canvas canvas;
            canvas.begin(50, 50, scale);
            canvas.nineSlice(at(0.3f, 0.3f), panel, {length, length}, {4, 3, 5, 4});
            const int end = std::min(static_cast<int>(length * scale), 50);
            for (int i = 1; i < end; ++i) {
                // Walks up the diagonal from the lower left corner, which crosses the cuts between
                // the parts in both directions.
                ASSERT_EQ(letterOf(canvas.at(i, 49 - i)), 'w') << scale << " " << length << " " << i;
            }
        }
    }
}

// Stripes from side to side run on through all parts, however much smaller it is shown.
TEST(Canvas, NineSliceIsCutFromOneCopy) {
    Pixels pixels(24, 24);
    for (int y = 0; y < 24; ++y) std::fill_n(pixels.row(y), 24, y % 3 ? 0xffffffff : 0xff000000);
    const Image striped(std::move(pixels), 2, {12, 12}, {});
    for (float scale = 0.9f; scale < 2.1f; scale += 0.0625f) {
        Canvas canvas;
        // What is shown smaller for a while gets a copy of its own.
        for (int time = 0; time < 3; ++time) {
            canvas.begin(60, 30, scale);
            canvas.nineSlice({}, striped, {25, 12}, {3, 4, 5, 3});
            // Row 30 - 12 * scale is the top of the panel, and the rows at its edges are left out.
            // The height stays at the image's own 12, so each row must have one shade from side to
            // side, within 2 for rounding.
            for (int y = 31 - static_cast<int>(12 * scale); y < 29; ++y) {
                for (int x = 1; x < static_cast<int>(25 * scale) - 1; ++x)
                    ASSERT_NEAR(canvas.at(x, y).r, canvas.at(1, y).r, 2) << scale << " " << x << " " << y;
            }
        }
    }
}

// The sanitizers tell when anything off the canvas or off the image is touched.
TEST(Canvas, StaysWithinItsEdgesWhateverTheTransform) {
    // The fixed seed repeats the same series of numbers on each run, so a failure can be found
    // again.
    std::mt19937 random(1);
    const auto number = [&random](float low, float high) {
        return std::uniform_real_distribution<float>(low, high)(random);
    };
    Canvas canvas;
    for (int i = 0; i < 3000; ++i) {
        // Every hundred rounds the canvas changes shape, from 1 by 40 to 30 by 11, and takes
        // another scale.
        if (i % 100 == 0) canvas.begin(i / 100 + 1, 40 - i / 100, number(0.5f, 3));
        // The exponent is what is random, so tiny factors near 0.001 come up as often as huge ones
        // near 1000.
        const float size = std::pow(10.f, number(-3, 3));
        Transform world{number(-1, 1) * size, 0, 0, number(-1, 1) * size, number(-60, 60), number(-60, 60)};
        if (i % 2) world.b = number(-1, 1) * size, world.c = number(-1, 1) * size;
        // Width and height may be negative, which the drawing calls have to bear as well.
        const Rect rect{number(-9, 9), number(-9, 9), number(-2, 9), number(-2, 9)};
        canvas.pushClip(world, rect);
        // Two rounds of three drop the clip before drawing. The third draws within it and pops it
        // at the end, so the clips do not pile up.
        if (i % 3) canvas.popClip();
        canvas.image(world, framed, {.opacity = number(0, 1), .flippedX = i % 5 == 0});
        canvas.imagePart(world, plain, rect);
        canvas.nineSlice(i % 2 ? at(number(-9, 9), 0) : world, framed, {number(0, 20), number(0, 20)},
                         {1, 1, 1, 1});
        canvas.radial(world, plain, number(0, 100));
        canvas.rectangle(world, rect, {255, 0, 0, 100});
        canvas.roundedRectangle(world, rect, number(0, 5), {255, 0, 0, 100});
        canvas.line(world, {rect.x, rect.y}, {rect.width, rect.height}, number(0, 9), {0, 255, 0, 100});
        if (i % 3 == 0) canvas.popClip();
    }
}

}  // namespace
