/*
 * Leaves gifts of cured patients with a player and follows them from the list of what is waiting
 * to the payment. leaveGift decides from the patient's traits, from chance and from the date
 * whether there is a box or a red packet; the client lists what waits and opens it by its id.
 * Opening pays and removes the gift, so a second try with the same id is answered with "-1".
 */
#include "server/patient_gifts.h"

#include "server/deeds.h"
#include "test_server.h"

namespace {

using server::Count;

constexpr int somebody = 300600;

class PatientGifts : public testing::Test {
 protected:
    PatientGifts() {
        game.logIn();
        game.give({{Count::level, 9}});
    }
    server::Player player() { return server.player(game.player); }
    void leave(const std::map<int, int>& traits) { leaveGift(player(), {somebody, "7", traits}); }
    // As many as a game finds that begins to play.
    std::vector<Value> all(const char* ask, const char* answer, const char* field) {
        // Serialized twice: the field holds a list, and each entry of it is again a serialized
        // gift.
        std::vector<Value> gifts;
        const Value list = unserialize(game.ask(ask, Value::table(), answer)[field]);
        for (const auto& [place, gift] : list) gifts.push_back(unserialize(gift));
        return gifts;
    }
    std::vector<Value> boxes() { return all("get_special_reward_lst", "get_special_reward_lst_resp", "rt"); }
    std::vector<Value> packets() { return all("red_package", "red_package_resp", "rs"); }

    TestServer server;
    TestGame game{server};
};

TEST_F(PatientGifts, ABoxWaitsUntilItIsOpenedAndPaysOnce) {
    leave({{1000, 3}, {1003, 2}});
    const auto waiting = boxes();
    ASSERT_EQ(waiting.size(), 1U);
    // The sum of the traits: 3 for 1000 and 2 for 1003 make 5.
    EXPECT_EQ(waiting[0]["lv"].whole(), 5);
    EXPECT_EQ(waiting[0]["model"].whole(), somebody);
    EXPECT_EQ(waiting[0]["data"][1000].whole(), 3);

    TestGame thief(server);
    thief.logIn("the id of somebody else");
    const Value box = {{"id", waiting[0]["id"].text()}};
    EXPECT_EQ(thief.ask("get_special_reward", box, "get_special_reward_resp")["ret"], Value("-1"));

    const auto money = held(player(), Count::money);
    const Value opened = game.ask("get_special_reward", box, "get_special_reward_resp");
    EXPECT_EQ(opened["ret"], Value("1"));
    // What the answer promises is compared with the account, so the test holds whatever amount is
    // inside.
    const auto inside = unserialize(opened["s_data"])["money"].integer();
    EXPECT_GT(inside, 0);
    EXPECT_EQ(held(player(), Count::money), money + inside);
    EXPECT_EQ(game.ask("get_special_reward", box, "get_special_reward_resp")["ret"], Value("-1"));
    EXPECT_EQ(held(player(), Count::money), money + inside);
    EXPECT_TRUE(boxes().empty());
}

TEST_F(PatientGifts, AnybodyLeavesABoxNowAndThen) {
    constexpr int cures = 1000;
    // Without traits a box is a matter of chance. Of 1000 patients 11 to 69 may leave one, wide
    // enough for luck and below the 99 that are kept.
    for (int patients = 0; patients < cures; ++patients) leave({});
    EXPECT_GT(boxes().size(), 10U);
    EXPECT_LT(boxes().size(), 70U);
}

TEST_F(PatientGifts, TooManyBoxesAreNotKept) {
    constexpr int most_kept = 99;
    // With this trait each patient leaves a box, so 99 calls fill the store exactly and the
    // hundredth is turned away with a message.
    for (int patients = 0; patients < most_kept; ++patients) leave({{1000, 1}});
    EXPECT_FALSE(game.hears("max_limit_resp"));
    leave({{1000, 1}});
    EXPECT_TRUE(game.hears("max_limit_resp"));
    EXPECT_EQ(boxes().size(), std::size_t{most_kept});
}

TEST_F(PatientGifts, RedPacketsComeAroundTheNewYear) {
    constexpr int cures = 1000, days_until_the_new_year = 85;
    const auto cure = [&] {
        for (int patients = 0; patients < cures; ++patients) leave({});
    };
    // The same number of cures without a single packet shows that the date, not luck, brings them
    // later.
    cure();
    EXPECT_TRUE(packets().empty());
    server.pass(days_until_the_new_year * seconds_a_day);
    cure();
    const auto waiting = packets();
    ASSERT_FALSE(waiting.empty());
    const auto gems = held(player(), Count::gems);
    const Value packet = {{"id", waiting[0]["id"].text()}};
    const Value opened = game.ask("red_package_reward", packet, "red_package_reward_resp");
    EXPECT_EQ(held(player(), Count::gems), gems + unserialize(opened["rs"])["num"].integer());
    EXPECT_EQ(game.ask("red_package_reward", packet, "red_package_reward_resp")["ret"], Value("-1"));
    // Just the opened packet is gone; the refused second try took no other.
    EXPECT_EQ(packets().size(), waiting.size() - 1);
}

}  // namespace
