/*
 * Checks how texts are loaded, looked up and filled in, first on the language files of the game
 * and then on small ones that a test writes itself. loadTexts returns its findings as lines of
 * text, and missingTexts then compares the languages that were loaded. Loaded texts and the
 * selected language outlive a test, so each test that looks texts up loads its own files first.
 * The fillText cases need no files at all.
 */
#include "data/lang.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

namespace {

// Language files of a test's own.
class LangTest : public testing::Test {
 protected:
    void SetUp() override { std::filesystem::create_directories(folder); }
    void TearDown() override {
        std::filesystem::remove_all(folder);
        // The selection is shared by the whole process, so a test that left "fr" behind would
        // change what later ones read.
        selectLanguage("en");
    }

    void write(const std::string& code, const std::string& rows) {
        std::ofstream(folder / (code + ".tsv")) << "id\ttext\n" << rows;
    }

    // The process id keeps test processes that run at the same time from deleting each other's
    // files.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("lang_test_" + std::to_string(getpid()));
};

TEST(LangFiles, AreWhole) {
    std::string all;
    // Joined into one string, so that a failure prints all findings at once and not just their
    // number.
    for (const std::string& finding : loadTexts(GAME_RESOURCES "/data/lang")) all += finding + '\n';
    for (const std::string& finding : missingTexts()) all += finding + '\n';
    EXPECT_EQ(all, "");
    EXPECT_TRUE(hasText(502602));
}

// Two languages are easily taken for one another by their codes.
TEST(LangFiles, AreInTheLettersOfTheirLanguage) {
    loadTexts(GAME_RESOURCES "/data/lang");
    constexpr int first = 500000, last = 700000, chinese = 600508, turkish = 600528;
    const auto hasChineseSigns = [](std::string_view text) {
        // In UTF-8 the bytes e4 to e9 open the three-byte signs from U+4000 to U+9FFF, where the
        // common Chinese ones lie. Bytes that continue a sign end at bf, so they cannot match by
        // accident.
        return std::ranges::any_of(text, [](char letter) { return letter >= '\xe4' && letter <= '\xe9'; });
    };
    for (int id = first; id < last; ++id) {
        // What each language calls itself.
        if (!hasText(id) || (id >= chinese && id <= turkish)) continue;
        for (const std::string_view code : languageCodes()) {
            if (code == "cn" || code == "tr" || code == "jp") continue;
            EXPECT_FALSE(hasChineseSigns(getlang(id, code))) << id << " in " << code;
        }
    }
}

TEST_F(LangTest, ShowsTheSelectedLanguageElseEnglish) {
    // The file holds a backslash and an n, which loading turns into a line break.
    write("en", "600001\tBeds\n600002\tTwo\\nlines\n");
    write("cn", "600001\t病床\n600002\t两\\n行\n");
    EXPECT_TRUE(loadTexts(folder).empty());
    selectLanguage("cn");
    EXPECT_EQ(getlang(600001), "病床");
    EXPECT_EQ(getlang(600001, "en"), "Beds");
    // No French file was written, so the texts come from English while "fr" stays selected. An
    // unknown code below leaves the selection as it was.
    selectLanguage("fr");
    EXPECT_EQ(getlang(600002), "Two\nlines");
    selectLanguage("no such code");
    EXPECT_EQ(selectedLanguage(), "fr");
    EXPECT_EQ(getlang(600003), "");
    EXPECT_FALSE(hasText(600003));
}

// An update has changed a text, and a newer game brings another one.
TEST_F(LangTest, WhatIsInFrontLacksNoText) {
    write("en", "600001\tBeds\n600002\tA room with a view\n600003\tDoors\n");
    const auto update = folder / "update";
    std::filesystem::create_directory(update);
    std::ofstream(update / "en.tsv") << "id\ttext\n600001\tCosy beds\n600003\tWide doors\n";
    // The update comes second and wins where both have a text; 600002, which it lacks, is still
    // taken from the first folder.
    EXPECT_TRUE(loadTexts(folder, {update}).empty());
    EXPECT_EQ(getlang(600001), "Cosy beds");
    EXPECT_EQ(getlang(600002), "A room with a view");
    EXPECT_EQ(getlang(600003), "Wide doors");
}

TEST_F(LangTest, ListsEveryFaultWithItsPlace) {
    write("en",
          "600001\tOne %d\n600003\tThree\n600002\tTwo\nsix\tSix\n600004\t\n600005\t%d % off\n600006\tSix\n");
    write("cn", "600001\t一 %s\n600003\t三\n600004\t四\n600005\t%d %% 折\n600007\t七\n");
    const std::string en = (folder / "en.tsv").string(), cn = (folder / "cn.tsv").string();
    const std::vector<std::string> expected = {
        en + ":4: expected text 600002 once and sorted by id",
        en + ":5: expected an id, a tab and a text",
        en + ":6: expected text 600004 to have words",
        en + ":7: expected %% for a percent sign in text 600005 if it has a %d or %s, else %",
        cn + ":2: expected text 600001 to have the placeholders of " + en + ":2",
    };
    // Findings come file by file, in the order of the lines. 600004 has no words in English but
    // still counts as present: missingTexts does not name it for the Chinese file.
    EXPECT_EQ(loadTexts(folder), expected);
    // That is no reason to leave a file out.
    EXPECT_EQ(missingTexts(), (std::vector<std::string>{
                                  cn + ":6: expected text 600007 to stand in " + en + " too",
                                  en + ":8: expected text 600006 to stand in " + cn + " too",
                              }));
}

TEST(FillText, PutsValuesInPlaceOfPlaceholders) {
    const std::string name = "Ann";
    EXPECT_EQ(fillText("%s: level %d", {name, 7}), "Ann: level 7");
    // Values are not searched for placeholders again, so the %d inside the name stays.
    EXPECT_EQ(fillText("%s won %s", {"Bo %d %n", 12}), "Bo %d %n won 12");
    EXPECT_EQ(fillText("%d%% off", {30}), "30% off");
    // A percent sign that opens no known placeholder is left alone, here before a space, before an
    // n and at the end.
    EXPECT_EQ(fillText("100% %n %", {}), "100% %n %");
    // A placeholder without a value stays visible.
    EXPECT_EQ(fillText("%d of %d", {1}), "1 of %d");
    // Values go in by position, whatever their type: %d takes the word "many".
    EXPECT_EQ(fillText("%d for %s", {"many", name}), "many for Ann");
}

}  // namespace
