/*
 * Tests the helpers that turn ids, seconds and numbers into what a player sees, and the masking of
 * unwanted words. Icons need the tables, while durations and numbers need the texts and a selected
 * language, so these tests load what they use first. The selected language and the rows are shared
 * by the whole program: the number test selects English again at its end, and the word test puts
 * its own rows into three tables.
 */
#include "data/utils.h"

#include <gtest/gtest.h>

#include "data/dirty_words.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/words.h"

namespace {

TEST(Utils, IconsOfItems) {
    loadTables(GAME_RESOURCES "/data");
    // An id without an icon gives an empty name and no error, and 0 is treated the same way.
    const std::pair<int, std::string> cases[] = {{450, "bag_rune_450.png"},
                                                 {60002, "bag_voucher_60002.png"},
                                                 {60020, "bag_challenge_purple.png"},
                                                 {60000, "bag_gem.png"},
                                                 {63305, "equip_63305.png"},
                                                 {60004, ""},
                                                 {60059, ""},
                                                 {0, ""}};
    for (const auto& [id, image] : cases) EXPECT_EQ(iconOf(id), image) << id;
}

TEST(Utils, DurationsAsPlayersReadThem) {
    loadTexts(GAME_RESOURCES "/data/lang");
    selectLanguage("en");
    // The short form shows at most two units next to each other: 3605 s is "1 h", as its minutes
    // are 0 and the 5 s are too small to tell. Hours go on past a day, so 129600 s is 36 h, while
    // 273600 s is 3 d 4 h. The full form leaves no unit out, and zero or less gives an empty text.
    const std::tuple<int, bool, std::string> cases[] = {{-5, false, ""},
                                                        {0, false, ""},
                                                        {10, false, "10 s"},
                                                        {60, false, "1 min"},
                                                        {90, false, "1 min 30 s"},
                                                        {3600, false, "1 h"},
                                                        {5400, false, "1 h 30 min"},
                                                        {3605, false, "1 h"},
                                                        {86400, false, "24 h"},
                                                        {129600, false, "36 h"},
                                                        {273600, false, "3 d 4 h"},
                                                        {273665, true, "3 d 4 h 1 min 5 s"}};
    for (const auto& [seconds, full, text] : cases) EXPECT_EQ(formatTime(seconds, full), text);
    selectLanguage("cn");
    EXPECT_EQ(formatTime(5400), "1小时 30分钟");
}

TEST(Utils, ClocksGoOnAfterADay) {
    // The hours don't start again at 24, so 360000 s is 100:00:00. A time that has run out shows
    // zeros instead of a minus.
    const std::pair<int, std::string> cases[] = {
        {0, "00:00:00"}, {3661, "01:01:01"}, {86400, "24:00:00"}, {360000, "100:00:00"}, {-5, "00:00:00"}};
    for (const auto& [seconds, text] : cases) EXPECT_EQ(clockText(seconds), text);
}

TEST(Utils, NumbersAsEachLanguageWritesThem) {
    loadTexts(GAME_RESOURCES "/data/lang");
    // The share is passed with a dot and comes back with the decimal sign of the language. The
    // place of the percent sign changes too: after a no-break space in "gr", in front in "tk".
    const std::tuple<const char*, std::string, std::string> cases[] = {
        {"en", "20,000", "12.5%"}, {"gr", "20.000", "12,5\u00a0%"}, {"tk", "20.000", "%12,5"}};
    for (const auto& [language, number, share] : cases) {
        selectLanguage(language);
        EXPECT_EQ(formatNumber(20'000), number);
        EXPECT_EQ(asPercent("12.5"), share);
    }
    selectLanguage("en");
}

TEST(DirtyWords, AreMaskedByTheRulesOfTheirLists) {
    // The rows are set here, so the expectations don't hang on the shipped lists. In this first
    // list a dot stands for any character, case counts, and a match inside a longer word is
    // masked.
    DirtyRow::table.rows = {{{}, 1, "\xe5\x82\xbb\xe7\x93\x9c"}, {{}, 2, "Sp.m"}};
    // A number is only masked if no other digit touches it, so 14881 stays.
    DirtyNumberRow::table.rows = {{{}, 1, "1488"}};
    DirtyWordRow::table.rows = {{{}, 1, "Ass"}, {{}, 2, "dumb "}};
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"hello", "hello"},
        {"x\xe5\x82\xbb\xe7\x93\x9cx", "x******x"},
        {"aSpxmSp", "a****Sp"},
        {"spxm", "spxm"},
        {"a1488 1488", "a**** ****"},
        {"14881", "14881"},
        {"aSS ass, class Assets 5ass", "*** ***, class Assets 5***"},
        {"so Dumb", "so ****"},
        {"ass\u00e9 \u00e9ass ass\u4eba", "ass\u00e9 \u00e9ass ***\u4eba"},
        {"a\u200bs\u00ads", "***"},
    };
    for (const auto& [text, filtered] : cases) {
        const auto result = filterDirtyWords(text);
        EXPECT_EQ(result.text, filtered);
        // The flag has to be set exactly when the text was changed.
        EXPECT_EQ(result.found, text != filtered) << text;
    }
}

}  // namespace
