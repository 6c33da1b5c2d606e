/*
 * Checks what the game learns from the device and the shop, and how it turns that into names,
 * pictures and languages. The tests change the answers of the fake shell, the app's fields, the
 * store or the environment, then ask again. Two fixtures start the game on another kind of phone,
 * because channel, platform and build are read when the application is made.
 */
#include "app/device.h"

#include "app/display.h"
#include "app/language.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "game.h"

namespace {

class DeviceTest : public GameTest {};

TEST_F(DeviceTest, NamesAreCutToTheirWidth) {
    struct Case {
        std::string name;
        int widest;
        std::optional<int> cut;
        std::string shown;
    };
    // Width isn't bytes or letters: a Chinese character counts two, a Latin or Cyrillic one counts
    // one. Six Chinese characters are 12 wide, more than 10, so five stay and the dots are added
    // on top. Without a cut the dots have to fit as well: 7 letters and 3 dots make 10. The last
    // name is exactly 12 wide and stays whole, though its cut is 10.
    for (const Case& c :
         {Case{"abcdefghij", 10, 10, "abcdefghij"}, Case{"abcdefghijk", 10, 10, "abcdefghij..."},
          Case{"一二三四五六", 10, 10, "一二三四五..."}, Case{"阳光！医院很好", 6, 6, "阳光！..."},
          Case{"abcdefghijk", 10, {}, "abcdefg..."}, Case{"a医院b医院", 6, 6, "a医院b..."},
          Case{"Моя больница", 12, 10, "Моя больница"}}) {
        EXPECT_EQ(getShortName(c.name, c.widest, c.cut), c.shown);
    }
}

TEST_F(DeviceTest, HeadsKeepTheirNumbers) {
    // From 4 on the picture is mostly the number less 3, as 4 gives 001 and 124 gives 121, but
    // some between 94 and 100 are out of order: 94 gives 092 and 95 gives 091. A plain subtraction
    // would change the faces players have chosen. Numbers outside the range fall back to the
    // default.
    const std::pair<int, std::string> expected[] = {
        {1, "default"}, {3, "default_2"}, {4, "001"},   {93, "090"},  {94, "092"},    {95, "091"},
        {98, "097"},    {100, "095"},     {101, "098"}, {124, "121"}, {0, "default"}, {125, "default"}};
    for (const auto& [head, name] : expected) {
        EXPECT_EQ(headPicture(head), "achievement/achieve_avatar/avatar_" + name + ".png");
    }
}

TEST_F(DeviceTest, TheChosenLanguageIsKept) {
    setLanguage("fr", true);
    EXPECT_EQ(getSystemLanguage(), "fr");
    EXPECT_EQ(engine::store().text("lang_selected"), "fr");
    shell_.answers.language = "jp";
    // With false the language changes for this run only: the store keeps fr, and the next start
    // reads it from there.
    setLanguage("", false);
    EXPECT_EQ(getSystemLanguage(), "kr");
    EXPECT_EQ(engine::store().text("lang_selected"), "fr");
    EXPECT_EQ(languageAtStart(), "fr");
}

TEST_F(DeviceTest, ANewPlayerReadsTheLanguageOfTheSystem) {
    // A stored code that the game doesn't know counts as no choice, so the system decides. A
    // system language without a translation gives en, while a locale that names no language, such
    // as C, gives cn.
    for (const char* unknown : {"", "xx"}) {
        engine::store().setText("lang_selected", unknown);
        ::setenv("LC_ALL", "ja_JP.UTF-8", 1);
        EXPECT_EQ(languageAtStart(), "jp");
        ::setenv("LC_ALL", "pt_BR.UTF-8", 1);
        EXPECT_EQ(languageAtStart(), "en");
        ::setenv("LC_ALL", "C.UTF-8", 1);
        EXPECT_EQ(languageAtStart(), "cn");
    }
    ::unsetenv("LC_ALL");
    // The codes are the game's own: tr is what zh_TW gets, and Turkish is tk. The country matters
    // for Chinese but not for German, and a language has to match whole, or kok would pass for
    // Korean.
    const std::pair<const char*, const char*> places[] = {{"de", "gr"},
                                                          {"de_AT@euro", "gr"},
                                                          {"zh_CN.UTF-8", "cn"},
                                                          {"zh_TW.UTF-8", "tr"},
                                                          {"tr_TR", "tk"},
                                                          {"kok_IN", ""},
                                                          {"C", ""},
                                                          {"", ""}};
    for (const auto& [place, code] : places) EXPECT_EQ(languageOfPlace(place), code) << place;
}

TEST_F(DeviceTest, NewBuildsOfOneShopTellTheMakerOfThePhone) {
    shell_.answers.manufacturer = "HUAWEI";
    app().build_number = "11";
    EXPECT_EQ(makerOfPhone("华为"), "huawei");
    EXPECT_FALSE(makerOfPhone("wx"));
    // Build 10 is still too old to tell the maker, and a build that isn't a number counts as old,
    // too.
    for (const auto build : {"10", "eleven", ""}) {
        app().build_number = build;
        EXPECT_FALSE(makerOfPhone("华为"));
    }
}

class ShopPhoneTest : public GameTest {
 protected:
    ShopPhoneTest() : GameTest({.channel = "ysdk"}) { app().cur_scene = engine::stage().scene(); }
    void read() {
        // The last button of the box is the one that confirms. The cast to a reference throws if
        // something else stands there.
        dynamic_cast<engine::Button&>(*engine::stage().scene().find("choices")->children().back()).click();
    }
};

TEST_F(ShopPhoneTest, TellsTheShopThatItsMessageWasRead) {
    // The part before the signs decides what follows the reading: after 0 the game goes on, after
    // 1 it ends. The shop is told only once the button is clicked.
    shell_.messages("0$$$$维护公告");
    EXPECT_EQ(shell_.messages_read, 0);
    read();
    EXPECT_EQ(shell_.messages_read, 1);
    EXPECT_TRUE(engine_.running());
    engine_.frame(0);
    shell_.messages("1$$$$今天玩得够久了");
    read();
    EXPECT_EQ(shell_.messages_read, 2);
    EXPECT_FALSE(engine_.running());
}

class ApplePhoneTest : public GameTest {
 protected:
    ApplePhoneTest()
        : GameTest({.platform = "ios", .build = "1.2.3", .device = "iPhone15,2", .country = {}}) {}
};

TEST_F(ApplePhoneTest, SaysWhatItIsAndWhoPlaysOnIt) {
    EXPECT_EQ(app().channel, "offical");
    // The dots of the build name are dropped, so 1.2.3 becomes 123.
    EXPECT_EQ(app().build_number, "123");
    EXPECT_TRUE(hasNotch());
    shell_.answers.device = "iPhone9,1";
    EXPECT_FALSE(hasNotch());

    app().country_code = "HK";
    // The answer comes from the device, which has no country here; the app's own field is neither
    // used nor overwritten.
    EXPECT_EQ(getCountryCode(), "");
    EXPECT_EQ(app().country_code, "HK");

    // Each step adds a stronger identity, and the strongest known one wins: the account before the
    // Game Center id, and that before the vendor id.
    EXPECT_EQ(getDeviceID(), "");
    shell_.answers.vendorId = "vendor";
    EXPECT_EQ(getDeviceID(), "vendor");
    shell_.answers.gameCenterId = "G:1";
    EXPECT_EQ(getDeviceID(), "G:1");
    app().account = "anna";
    EXPECT_EQ(getDeviceID(), "anna");
}

}  // namespace
