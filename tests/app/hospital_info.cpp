/*
 * Sends "home_main_info" messages and checks what the hospital's record takes from them, what it
 * refuses and whom it tells. Every message goes through the dispatcher with its fields packed into
 * one string under "rt"; the tests then read the record or look at what their listeners have
 * gathered. Levels pass on to LevelUps, which announces them separately, and a bankruptcy shows in
 * the app's own flags.
 */
#include "app/hospital_info.h"

#include <string>

#include "app/progress/level_up.h"
#include "framework/serialize.h"
#include "game.h"
#include "log_lines.h"
#include "net/server_messages.h"

namespace {

// The record is a singleton and outlives each test, so begin() runs in the constructor, lest
// values from one test show up in the next.
class HospitalInfoTest : public GameTest {
 protected:
    HospitalInfoTest() { hospital_.begin(); }

    static void receive(const Value& record) {
        ServerMessages::getInstance().dispatch("home_main_info", {{"rt", serialize(record)}});
    }

    HospitalInfo& hospital_ = HospitalInfo::getInstance();
};

TEST_F(HospitalInfoTest, TakesWhatTheServerSaysButThePrestige) {
    EXPECT_EQ(hospital_.getName(), " ");
    EXPECT_FALSE(hospital_.isLoadLevel());
    hospital_.setPrestige(120);
    // Numbers come as text here. The coins exceed 32 bits, "hp" must not replace the 120 set
    // before, and a key that nobody knows must not keep the others from being read.
    receive({{"hl", "3"},
             {"hm", "30000000000"},
             {"hg", "50"},
             {"hp", "999"},
             {"hn", "Sunny"},
             {"home_jysz", "4"},
             {"home_cdd", "2"},
             {"key_2", "7"},
             {"home_patient_ids", "300011,300012"},
             {"box_lst", R"({["100001"]="6",})"},
             {"of_a_later_version", "1"},
             {"event", "17"}});
    EXPECT_TRUE(hospital_.isLoadLevel());
    EXPECT_EQ(hospital_.getCoins(), 30'000'000'000);
    EXPECT_EQ(hospital_.getPrestige(), 120);
    EXPECT_EQ(hospital_.getName(), "Sunny");
    EXPECT_EQ(hospital_.getExpBookByType(3), 4);
    EXPECT_EQ(hospital_.getSpeedUpBook(3), 2);
    EXPECT_EQ(hospital_.getSpeedUpBook(4), 0);
    // "key_2" fills the second of three places; the two that the message leaves out stay 0.
    EXPECT_EQ(hospital_.getUnionKey(), (std::array{0, 7, 0}));
    EXPECT_EQ(hospital_.getPatientIds(), (std::vector{300011, 300012}));
    EXPECT_EQ(hospital_.getBoxes(100001), 6);
    EXPECT_EQ(hospital_.getBoxes(100002), 0);
    EXPECT_EQ(hospital_.getGems(), 50);
}

TEST_F(HospitalInfoTest, DropsAMessageWithAnImpossibleLevel) {
    receive({{"hl", 5}, {"hm", 100}});
    int told = 0;
    const auto counters = hospital_.onGemsChanged([&](HospitalKey) { ++told; });
    const ErrorLines errors;
    // Each bad level comes with 7 coins. That the coins stay at 100 shows that the whole message
    // is dropped and not just its level, with one line of error for each.
    for (const Value& level : {Value(0), Value(201), Value("many")}) receive({{"hl", level}, {"hm", 7}});
    EXPECT_EQ(hospital_.getLevel(), 5);
    EXPECT_EQ(hospital_.getCoins(), 100);
    EXPECT_EQ(told, 0);
    EXPECT_EQ(errors.size(), 3);
}

TEST_F(HospitalInfoTest, AnEmptyCurrencyStaysAsItIs) {
    std::string coins;
    const auto observer = hospital_.listen(
        HospitalKey::money, [&](std::int64_t, int) { coins += " " + std::to_string(hospital_.getCoins()); });
    receive({{"hm", 300}});
    std::string told;
    auto counters = hospital_.onGemsChanged(
        [&](HospitalKey key) { told += key == HospitalKey::money ? "money " : "other "; });
    // The first listener still holds the place, so this one is never called: "second " doesn't
    // appear in what was told.
    const auto second = hospital_.onGemsChanged([&](HospitalKey) { told += "second "; });
    receive({{"hm", 500}});
    EXPECT_EQ(hospital_.getPreviousCoins(), 300);
    // An empty amount leaves the 500 coins alone. The observer of the money still runs once more,
    // hence 500 twice, but the listener for changes hears nothing.
    receive({{"hm", ""}});
    EXPECT_EQ(hospital_.getCoins(), 500);
    EXPECT_EQ(told, "money ");
    EXPECT_EQ(coins, " 300 500 500");
    // The place is free again once the first has gone.
    counters.end();
    counters = hospital_.onGemsChanged([&](HospitalKey) { told += "third"; });
    receive({{"salary_state", true}});
    receive({{"salary_state", false}});
    EXPECT_EQ(told, "money third");
}

// The first level of a game session is no news; later ones present what they and those before them bring.
TEST_F(HospitalInfoTest, CelebratesANewLevel) {
    LevelUps::getInstance().begin();
    std::string told;
    const auto party = LevelUps::getInstance().reached.listen(
        [&](int before, int now) { told += std::to_string(before) + "-" + std::to_string(now); });
    int observed = 0;
    const auto observer = hospital_.listen(HospitalKey::level, [&](std::int64_t level, int event) {
        // Puts both values into one number: level 4 with event 32 gives 432.
        observed = static_cast<int>(level) * 100 + event;
    });

    const struct {
        int level;
        // The highest level so far counts. After 4, falling to 2 and coming back to 4 is no news,
        // and the step to 9 is told as "4-9", in one piece.
        std::string told;
    } messages[] = {{3, ""}, {3, ""}, {4, "3-4"}, {2, ""}, {4, ""}, {9, "4-9"}, {10, "9-10"}};
    for (const auto& message : messages) {
        told.clear();
        receive({{"hl", message.level}, {"event", 32}});
        play(1);
        EXPECT_EQ(told, message.told) << "level " << message.level;
        EXPECT_EQ(observed, message.level * 100 + 32);
    }
}

TEST_F(HospitalInfoTest, StartsAnewAfterABankruptcy) {
    // "bust" alone doesn't start the game anew; "salary_state" has to be true as well.
    receive({{"action", "bust"}, {"salary_state", false}});
    EXPECT_FALSE(app().reload);
    receive({{"action", "bust"}, {"salary_state", true}});
    EXPECT_TRUE(app().reload);
    EXPECT_FALSE(app().is_open_network_tips);
}

}  // namespace
