/*
 * Checks the text helpers on plain, foreign and broken UTF-8: measuring and cutting, judging and
 * cleaning names that others will see, comparing names by their looks, and hexadecimal.
 */
#include "framework/text.h"

#include <gtest/gtest.h>

namespace {

const std::string chinese = "\xe5\x8c\xbb\xe9\x99\xa2";  // two characters of three bytes

TEST(Text, WidthCountsLongCharactersTwice) {
    EXPECT_EQ(utf8width(""), 0);
    EXPECT_EQ(utf8width("abc"), 3);
    EXPECT_EQ(utf8width("a" + chinese), 5);
    EXPECT_EQ(utf8width("\x80\xf0"), 2);  // a byte out of place, and a character that is cut short

    EXPECT_EQ(subUtf8("abcdef", 3), "abc");
    EXPECT_EQ(subUtf8("abcdef", 10), "abcdef");
    // The limit counts characters, not columns: "a" and one Chinese character are two, although
    // they are three columns wide.
    EXPECT_EQ(subUtf8("a" + chinese, 2), "a" + chinese.substr(0, 3));
    EXPECT_EQ(subUtf8("ab\xe5", 3), "ab\xe5");
}

TEST(Text, OnlyWhatCanBeReadIsShownToOthers) {
    for (const std::string good : {"Moon Hospital", "阳光医院", "👩‍⚕️ Größe", "مستشفى"})
        EXPECT_TRUE(isPresentable(good)) << good;
    // Besides blanks and control characters there are bytes that UTF-8 forbids: a zero in two
    // bytes, half of a surrogate pair, and a number above U+10FFFF.
    const std::string bad[] = {"",         "    ",      "two\nlines",   std::string(4, '\0'),
                               "\x1b[2J",  "\u202eabc", "\u200b\u3000", "cut \xe5\x8c",
                               "\xff\xff", "\xc0\x80",  "\xed\xa0\x80", "\xf4\x90\x80\x80",
                               "Dr. ནམ",   "\ue000",    "𝓐da",          "\ufdfd",
                               "\u0301",   "é́́́́",         "\u202f\u206a"};
    for (const auto& text : bad) EXPECT_FALSE(isPresentable(text)) << stringToHex(text);
}

TEST(Text, NothingUnseenStandsBetweenLetters) {
    for (const std::string hidden : {"\u00ad", "\u034f", "\u200b", "\u200d", "\u2060", "\u3164", "\ufe0f"})
        EXPECT_EQ(withoutUnseen("Sea" + hidden + "side" + hidden), "Seaside") << stringToHex(hidden);
    // Some unseen characters have work to do and stay: the joiner within an emoji, and the
    // non-joiner between Persian letters.
    for (const std::string whole :
         {"👩‍⚕️ Größe", "👩🏽‍⚕️", "می‌خواهم", "阳光　医院", "cut \xe5"})
        EXPECT_EQ(withoutUnseen(whole), whole);
}

TEST(Text, ReadsTheSameInLettersThatLookTheSame) {
    // Cyrillic and Greek letters stand among the Latin ones here; case and doubled spaces make no
    // difference either.
    for (const std::string same :
         {"Сoral Pass", "Cоral Pаss", "СОRАL РАЅЅ", "Coral Ραss", "coral  pass", "ᴄoral pass"})
        EXPECT_EQ(asRead(same), "coral pass") << same;
    EXPECT_EQ(asRead("Ёлка"), asRead("ёлка"));
    EXPECT_NE(asRead("Росинка"), asRead("Россиянка"));
}

TEST(Text, HexadecimalComesBackOrStaysAsItWas) {
    EXPECT_EQ(stringToHex("abc\xff"), "616263FF");
    EXPECT_EQ(hexToString("616263FF"), "abc\xff");
    // Lower case digits, an odd length or other letters mean that the text was never encoded, so
    // it comes back unchanged.
    for (const std::string plain : {"", "6a", "616", "plain"}) EXPECT_EQ(hexToString(plain), plain);
}

}  // namespace
