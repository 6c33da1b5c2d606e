/*
 * Exercises how text is broken into lines, measured and drawn. Some tests go straight to layOut
 * and FontFaces and look at words, faces or raw letters. Others draw through Fonts and inspect the
 * finished image, whose alpha sits in the top eight bits of each pixel. Expected widths are mostly
 * measured with the same font rather than written down, so that they follow the font. The last
 * tests expect little or nothing of the picture and show that odd or huge input comes to an end.
 */
#include "engine/font.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/text_layout.h"
#include "fuzz.h"

using namespace engine;

namespace {

// Lays the text out at size 20 and joins the words of each line without adding blanks, so a blank
// in the result is one that the layout itself kept. A width of 0 means no limit, and the check of
// line widths is then skipped. The faces are static and serve all calls.
std::vector<std::string> wrapped(std::string_view text, int width) {
    static FontFaces faces;
    std::vector<std::string> lines;
    for (const auto& line : layOut(faces, text, 20, width).lines) {
        std::string words;
        for (const auto& word : line.words) words += encodeUtf8(word.text);
        EXPECT_TRUE(width == 0 || line.width <= width) << words;
        lines.push_back(words);
    }
    return lines;
}

TEST(Text, Wraps) {
    struct Case {
        const char* text;
        // A Chinese sign is 20 wide.
        int width;
        std::vector<std::string> lines;
    };
    // At 60 wide, three Chinese signs fit on a line. A comma may not begin a line and an opening
    // bracket may not end one: "医院里" would push "，" to the next start, so 里 goes along with it,
    // and "里，有" stops before "（". In the same way 人 moves down to keep "）" company.
    const Case cases[] = {
        {"医院里有很多病人", 0, {"医院里有很多病人"}},
        {"医院里有很多病人", 60, {"医院里", "有很多", "病人"}},
        {"医院里，有（病人）", 60, {"医院", "里，有", "（病", "人）"}},
        {"two words", 70, {"two", "words"}},
        {"two  words", 70, {"two", "words"}},
        {"two words ", 0, {"two words "}},
        {"one\n\nthree", 0, {"one", "", "three"}},
        {"还有12345秒", 60, {"还有", "12345", "秒"}},
        {"", 60, {""}},
    };
    for (const auto& [text, width, lines] : cases) EXPECT_EQ(wrapped(text, width), lines);
    // A word longer than a line is broken, and nothing of it is lost.
    std::string joined;
    for (const auto& line : wrapped("incomprehensibilities", 80)) joined += line;
    EXPECT_EQ(joined, "incomprehensibilities");
}

// A Chinese sentence goes on two fair lines rather than leave a sign or two for the last one. While somebody
// is writing it, which a space behind it tells, its lines stay as they are.
TEST(Text, LeavesNoScraps) {
    Fonts fonts(1);
    // The width of the pixels is that of what was drawn, whereas size() would give the 100 points
    // of the box. At scale 1 pixels and points are the same.
    const auto longestLine = [&](const char* text) {
        return fonts.draw(text, {.size = 20}, {100, 0})->pixels().width;
    };
    // Six signs need 120 of the 100 points. Filling the first line would give four and two, since
    // "。" may not begin a line. The fair split is three and three. With the blank behind it, the
    // text keeps its four and two.
    EXPECT_EQ(longestLine("医院里有病。"), longestLine("医院里"));
    EXPECT_EQ(longestLine("医院里有病。 "), longestLine("医院里有"));
}

// Whoever shows a text in a box makes it so small that this one still fits.
TEST(Text, KnowsWhichWordMustNotBeTorn) {
    Fonts fonts(1);
    const TextStyle style{.size = 20};
    // The second of each pair is the part that has to stay whole. It is empty where a line may end
    // between all signs, as in the Chinese sentence.
    const std::pair<const char*, const char*> cases[] = {
        {"two hospitals", "hospitals"}, {"진료를 기다리는 환자", "기다리는"},
        {"l’hôpital", "l’hôpital"},     {"病院のスタッフは", "スタッフ"},
        {"医院里有很多病人", ""},       {"空飛ぶカーペット", "カーペット"},
        {"言ってみて", "言ってみて"},   {"", ""}};
    for (const auto& [text, word] : cases)
        EXPECT_EQ(fonts.longestWord(text, style), fonts.measure(word, style).width) << text;
}

TEST(Text, HasEveryCharacterOfTheGame) {
    FontFaces faces;
    for (const char* language : {"cn", "jp", "en"}) {
        faces.setLanguage(language);
        for (const std::u32string_view text :
             {U"医院", U"醫院", U"びょういん", U"병원", U"Größe", U"Œuvre", U"¿Qué?", U"İstanbulğş",
              U"Больница", U"โรงพยาบาล", U"0123456789+-:%/,.", U"👩‍⚕️", U"❤️", U"★"}) {
            // The text is asked for as a whole, so one face must have all of its characters,
            // including the joiners of a composed emoji.
            EXPECT_GE(faces.faceWith(text), 0) << encodeUtf8(text);
        }
    }
}

// One font writes in all sizes, in turn.
TEST(Text, LooksAlikeWhateverWasWrittenBefore) {
    FontFaces faces, others;
    // Leaves the second set of faces at size 20 after a change of size, so that anything kept from
    // earlier writing would show as different pixels below.
    for (const int size : {20, 12, 20}) others.write(others.firstFace(), "before", size);
    for (const int size : {12, 20})
        EXPECT_EQ(faces.write(faces.firstFace(), "Ward", size)->pixels.data,
                  others.write(others.firstFace(), "Ward", size)->pixels.data);
}

TEST(Text, KnowsWhatItCanWrite) {
    FontFaces faces;
    for (const char* const text : {"", "Größe", "阳光医院", "👩‍⚕️ ♥"})
        EXPECT_TRUE(canWrite(faces, text)) << text;
    // U+E000 belongs to the private use area, for which Unicode defines no character.
    for (const char* const text : {"ནམ", "Dr. \ue000"}) EXPECT_FALSE(canWrite(faces, text)) << text;
}

TEST(Text, TakesItsPlaceInTheBox) {
    Fonts fonts(2);
    struct Case {
        Align align;
        VerticalAlign verticalAlign;
        // Where the middle of the letters lies in a box of 100 by 100 points.
        Point middle;
    };
    // The sign is 20 wide, so its middle is 10 from the left edge, or 100 - 10 = 90 when it stands
    // at the right. 12.5 and 87.5 are equally far from top and bottom.
    const Case cases[] = {{Align::left, VerticalAlign::top, {10, 12.5f}},
                          {Align::center, VerticalAlign::middle, {50, 50}},
                          {Align::right, VerticalAlign::bottom, {90, 87.5f}}};
    for (const auto& [align, verticalAlign, middle] : cases) {
        const ImagePtr image =
            fonts.draw("田", {.size = 20, .align = align, .verticalAlign = verticalAlign}, {100, 100});
        EXPECT_EQ(image->size(), (Size{100, 100}));
        Point sum;
        float count = 0;
        const Pixels pixels = image->pixels();
        for (int y = 0; y < pixels.height; ++y) {
            for (int x = 0; x < pixels.width; ++x) {
                if (pixels.row(y)[x] == 0) continue;
                // The pixels cover only a part of the box. corner() moves them to their place in
                // it, still counted in pixels.
                sum = sum + Point{static_cast<float>(x), static_cast<float>(y)} + image->corner();
                ++count;
            }
        }
        // The fonts draw at scale 2, so the mean is halved to get points. The tolerance leaves
        // room for the shape of the sign.
        EXPECT_NEAR(sum.x / count / 2, middle.x, 1);
        EXPECT_NEAR(sum.y / count / 2, middle.y, 1.5f);
    }
}

// What lies behind would look like another point: "3:8".
TEST(Text, ARimLeavesNoSpeckAboveAPoint) {
    Fonts fonts(1);
    fonts.setLanguage("gr");
    const auto text = fonts.draw("3.8", {.size = 17, .outline = 3});
    const Pixels& pixels = text->pixels();
    // The point is the middle one of three characters, so these seven columns run through it.
    for (int x = pixels.width / 2 - 3; x <= pixels.width / 2 + 3; ++x) {
        std::string column;
        for (int y = 0; y < pixels.height; ++y) column += pixels.row(y)[x] >> 24 > 128 ? '#' : ' ';
        // The first blank after the first mark must come right after the last mark, which makes it
        // one unbroken run. For "  ### " both sides are 5; a speck as in "# ## " gives 1 and 4. A
        // column without marks fails as well.
        EXPECT_EQ(column.find(' ', column.find('#')), column.rfind('#') + 1) << column;
    }
}

// "Ke sana" would read as "Ke-sana". In French, a number has blanks where no line may end.
TEST(Text, RimsOfTwoWordsAreNotJoined) {
    Fonts fonts(1);
    for (const auto& [language, words] : {std::pair("ind", "Ke sana"), {"fr", "10\u00a0000"}}) {
        fonts.setLanguage(language);
        const auto text = fonts.draw(words, {.size = 18, .outline = 2});
        const Pixels& pixels = text->pixels();
        int gaps = 0;
        // Looks only at the middle half, because the outer columns may be empty anyway. A column
        // counts as a gap when none of its pixels is fully opaque, so soft edges of the rims may
        // touch.
        for (int x = pixels.width / 4; x < pixels.width * 3 / 4; ++x) {
            bool empty = true;
            for (int y = 0; y < pixels.height; ++y) empty = empty && pixels.row(y)[x] >> 24 < 255;
            gaps += empty;
        }
        EXPECT_GT(gaps, 0) << words;
    }
}

TEST(Text, MeasuresAsItDraws) {
    Fonts fonts(1);
    const TextStyle style{.size = 18, .outline = 2};
    for (const char* text : {"", "1,200", "医院里有很多病人", "two words\nand more"}) {
        for (const float width : {0.f, 50.f}) {
            const Size drawn = fonts.draw(text, style, {width, 0})->size();
            const Size measured = fonts.measure(text, style, width);
            EXPECT_EQ(drawn.height, measured.height);
            // With a width given, the image is as wide as the box, whatever the text needs.
            // Without one, it must be just as wide as measured.
            EXPECT_EQ(drawn.width, width > 0 ? width : measured.width);
        }
    }
}

TEST(Text, ANumberThatTicksStandsStill) {
    Fonts fonts(1);
    // Holds only if all digits take the same room: "11:11" has to be as wide as "23:59", or a
    // clock would shift at each tick.
    for (const char* const time : {"11:11", "04:40", "20:58"})
        EXPECT_EQ(fonts.measure(time, {.size = 17}).width, fonts.measure("23:59", {.size = 17}).width);
}

TEST(Text, WrapsLettersOfOnePixel) {
    Fonts fonts(1);
    const TextStyle tiny{.size = 1, .align = Align::center};
    EXPECT_GT(fonts.measure("words that take several lines even when they are tiny", tiny, 12).height, 2);
}

TEST(Text, TakesAnyBytes) {
    Fonts fonts(1);
    // The second text ends in bytes that are not valid UTF-8: one that never occurs in it, an
    // overlong zero and half of a surrogate pair. Nothing is compared; draw only has to return.
    fuzz({"医院 Größe 👩‍⚕️ ❤️\n", "มีนา مستشفى \xff\xc0\x80\xed\xa0\x80"}, 500,
         [&](const std::string& text) {
             fonts.draw(text, {.size = 12, .outline = 1}, {40, 0});
         });
}

// Some come from a server that may be anybody's.
TEST(Text, TakesEndlessOnes) {
    Fonts fonts(1);
    // One line far too wide, then ten million line breaks. Only an image is asked for, of whatever
    // size.
    const std::string wide(30'000, 'W'), high(10'000'000, '\n');
    EXPECT_TRUE(fonts.draw(wide + high, {.size = 20}, {}));
}

}  // namespace
