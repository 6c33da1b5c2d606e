/*
 * Plays a customer of the game's shop against a test server: asks what is on offer, buys by group
 * and number, takes daily gifts, lets time pass and compares the answers and the gems. The fixture
 * logs one player in, with a level and gems to spend, before each test begins. Offers and gifts
 * depend on the server's clock, so the order in which the tests buy and let time pass matters.
 */
#include "data/offers.h"

#include <cmath>

#include "server/gift_cards.h"
#include "server/staff.h"
#include "test_server.h"

using server::Count;

namespace {

class SalesTest : public testing::Test {
 protected:
    SalesTest() {
        game.logIn();
        game.give({{Count::level, 9}, {Count::gems, 5000}});
        // On Thursdays nothing is cheaper.
        server.pass(2 * 86400);
    }

    // Gives the verdict as text: "2" for a purchase and "-2" for a refusal, be it that the offer
    // was already had, isn't running, isn't sold or can't be paid.
    std::string buy(int group, int number) {
        return game
            .ask("get_package",
                 {{"action", 2}, {"group", std::to_string(group)}, {"tp", std::to_string(number)}},
                 "get_package_resp")["action"]
            .text();
    }
    Value offers() { return unserialize(game.ask("get_package", Value::table(), "get_package_resp")["rt"]); }
    std::int64_t held(Count count) { return server::held(server.player(game.player), count); }
    bool takeGift(const char* card) {
        return game.ask("get_daily_reward", {{"t", card}}, "get_daily_reward_resp")["r"].boolean();
    }

    TestServer server;
    TestGame game{server};
};

TEST_F(SalesTest, AnOfferIsPaidAndHadOnceInItsTime) {
    const auto gems = held(Count::gems);
    EXPECT_EQ(offers()[0.].size(), 1u);
    EXPECT_EQ(buy(0, 1), "2");
    EXPECT_EQ(held(Count::gems), gems - OfferRow::get(1)->price);
    EXPECT_EQ(held(Count::payments), 1);
    EXPECT_EQ(buy(0, 1), "-2") << "the first one is the first one";
    EXPECT_EQ(offers()[0.].size(), 0u);

    const Value limited = offers()[1];
    ASSERT_EQ(limited.size(), 3u);
    // Two limited offers take turns, an odd number and the even one after it: if 3 runs, the other
    // is 4, and if 4 runs, it is 3.
    const int runs = limited[1]["tp"].whole(), other = runs % 2 ? runs + 1 : runs - 1;
    EXPECT_EQ(buy(1, other), "-2") << "not its turn";
    EXPECT_EQ(buy(1, runs), "2");
    EXPECT_EQ(offers()[1].size(), 2u);
    server.pass(limited[1]["sec"].number());
    EXPECT_EQ(buy(1, runs), "-2");
    EXPECT_EQ(buy(1, other), "2");

    EXPECT_EQ(buy(2, 4), "2");
    EXPECT_EQ(buy(2, 4), "-2");
    server.pass(86400);
    EXPECT_EQ(buy(2, 4), "2");
    EXPECT_EQ(buy(6, 1), "2");
    EXPECT_EQ(buy(6, 1), "2") << "crystals never run out";
    for (const auto& [group, number] : {std::pair{0, 0}, {3, 99}, {5, 1}, {-1, 1}})
        EXPECT_EQ(buy(group, number), "-2");
    game.give({{Count::gems, -held(Count::gems)}});
    EXPECT_EQ(buy(6, 1), "-2");
}

// She can be met elsewhere, too.
TEST_F(SalesTest, TheFirstOfferIsForWhoeverHasntMetHer) {
    const auto& offer = *OfferRow::get(1);
    addMember(server.player(game.player), *EmployeeRow::get(offer.item[0]));
    EXPECT_EQ(offers()[0.].size(), 0u);
    EXPECT_EQ(buy(0, 1), "-2");
}

TEST_F(SalesTest, LandCardsAreOfferedOnceTheyBuyLand) {
    const int special = 2;
    ASSERT_EQ(offers()[3].size(), 4u);
    // What is given is added, so this lowers the level by four. The card is refused there and sold
    // one level higher, which puts its limit between the two.
    game.give({{Count::level, -4}});
    EXPECT_EQ(offers()[3].size(), 3u);
    EXPECT_EQ(buy(3, special), "-2");
    game.give({{Count::level, 1}});
    EXPECT_EQ(buy(3, special), "2");
}

TEST_F(SalesTest, ACardBringsAGiftEachDayAndTheFirstOneComesByItself) {
    Value card = game.ask("get_monthly_purchase", Value::table(), "get_monthly_purchase_resp");
    EXPECT_EQ(card["t"], Value("2"));
    EXPECT_EQ(card["ep"], Value("7"));
    EXPECT_EQ(buy(4, 1), "-2") << "one after the other";

    const auto gems = held(Count::gems);
    EXPECT_FALSE(takeGift("1")) << "another card";
    EXPECT_TRUE(takeGift("2"));
    EXPECT_FALSE(takeGift("2"));
    EXPECT_EQ(held(Count::gems), gems + 10);
    card = game.ask("get_monthly_purchase", Value::table(), "get_monthly_purchase_resp");
    server.pass(card["cn"].number());
    EXPECT_TRUE(takeGift("2"));

    // The card lasts seven days. Gifts were taken on the first and the second, so five days on it
    // is the seventh, with one day left and no further gift to wait for.
    server.pass(5 * 86400);
    EXPECT_TRUE(takeGift("2"));
    card = game.ask("get_monthly_purchase", Value::table(), "get_monthly_purchase_resp");
    EXPECT_EQ(card["ep"], Value("1"));
    EXPECT_EQ(card["cn"], Value("-1")) << "no other comes";
    server.pass(86400);
    EXPECT_FALSE(takeGift("2")) << "it is over";
    EXPECT_EQ(buy(4, 1), "2");
    EXPECT_TRUE(takeGift("1"));
}

TEST_F(SalesTest, AGiftTakenWhileTheConnectionHungOverMidnightIsYesterdays) {
    const auto card = [&] {
        return game.ask("get_monthly_purchase", Value::table(), "get_monthly_purchase_resp");
    };
    card();
    server.pass(6 * 86400);
    const auto hang = [&] {
        // Goes to 30 seconds before midnight and then 60 on, to 30 seconds after it. A request
        // that is 40 seconds late was thus made 10 seconds before midnight and belongs to the day
        // before.
        server.pass(86400 - 30 - std::fmod(server.now, 86400));
        game.hearAll();
        server.pass(60);
        game.late = 40;
    };
    hang();
    EXPECT_TRUE(takeGift("2")) << "the last one of the card";
    EXPECT_FALSE(takeGift("2"));
    game.late = 0;
    EXPECT_EQ(card()["t"], Value("0"));

    EXPECT_EQ(buy(4, 1), "2");
    hang();
    EXPECT_TRUE(takeGift("1"));
    EXPECT_FALSE(takeGift("1"));
    game.late = 0;
    EXPECT_TRUE(takeGift("1")) << "today's";
    EXPECT_FALSE(takeGift("1"));
}

}  // namespace
