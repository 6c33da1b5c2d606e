/*
 * Buys in the shops of four seasons and catches rabbits, with the server's clock set to a day of
 * the season in question. A test moves the clock before it logs in, mostly through play(), then
 * collects points on the server's side and spends them through requests. What a purchase took is
 * read from the database with left() and gems(), so a refusal can be shown to cost nothing.
 */
#include "data/event_shops.h"

#include "server/deeds.h"
#include "server/event_purse.h"
#include "server/hospital.h"
#include "test_server.h"

namespace {

using namespace server;

class EventShops : public testing::Test {
 protected:
    static constexpr double day = 86400;
    static constexpr double christmas = 1'735'041'600;   // 24 December 2024, noon
    static constexpr double easter = 1'711'886'400;      // 31 March 2024
    static constexpr double mid_autumn = 1'726'574'400;  // 17 September 2024
    static constexpr double party = 1'719'921'600;       // 2 July 2024

    // A game that begins on this day.
    void play(double time) {
        // The dates are absolute, so the way from the present time is passed. This comes before
        // the login so that the player begins on that day.
        server.pass(time - server.now);
        game.logIn();
        game.give({{Count::level, 20}, {Count::gems, 5000}});
        // Messages about the login and the gifts are taken away, so that a later wait() or hears()
        // meets those of the test.
        game.hearAll();
    }
    Player player() { return server.player(game.player); }
    // What is in the purse, and what the record counts.
    std::int64_t left(Season season) { return collectedBy(player(), season)[0]; }
    std::int64_t gems() { return held(player(), Count::gems); }

    // Stands before game, which is built from it: members are made in the order of their
    // declaration.
    TestServer server;
    TestGame game{server};
};

TEST_F(EventShops, TakeWhatWasCollectedAndGemsForTheRest) {
    play(mid_autumn);
    const auto buy = [&](int item) {
        return game.ask("zqbuy_item", {{"item", item}}, "zqbuy_item_resp")["ret"];
    };
    const auto before = gems();
    // Item 1 costs 400 of the 420 and leaves 20. Item 5 uses up these 20 and takes 80 gems for
    // what is missing.
    ASSERT_TRUE(collect(player(), Season::mid_autumn, 420));
    EXPECT_EQ(buy(1), Value("1"));
    EXPECT_EQ(game.wait("update_garage_resp")["id"], Value("1091"));
    EXPECT_EQ(left(Season::mid_autumn), 20);
    EXPECT_EQ(buy(1), Value("-2")) << "there is one for each player";
    EXPECT_EQ(times(player(), Deed::vehicle_bought), 1);
    EXPECT_EQ(buy(5), Value("1"));
    EXPECT_EQ(left(Season::mid_autumn), 0);
    EXPECT_EQ(gems(), before - 80);
    // Numbers on both sides of the shelf, which ends at 5. The gems are compared once more
    // afterwards, as a refusal must be free.
    for (const int none : {0, 6, -1, 99}) EXPECT_EQ(buy(none), Value("-1")) << none;
    EXPECT_EQ(gems(), before - 80);
}

TEST_F(EventShops, TakeNothingForWhatCannotBeHandedOver) {
    play(party);
    const auto buy = [&](int item) {
        return game.ask("buy_party_item", {{"item", item}}, "buy_party_item_resp")["ret"];
    };
    // The first purchase takes 1200 of the 3600 points. The second is refused and takes none,
    // hence 2400.
    collect(player(), Season::party, 3600);
    EXPECT_EQ(buy(10), Value("1"));
    EXPECT_EQ(buy(10), Value("-1")) << "works here already";
    EXPECT_EQ(left(Season::party), 2400);
    // The answers don't matter here. These purchases fill the warehouse for the refusal below, and
    // two of the four count as devices bought.
    for (const int device : {1, 2, 3, 4}) buy(device);
    EXPECT_EQ(times(player(), Deed::device_bought), 2) << "the hall has two more things, as a quest may ask";
    // Both are noted just before the refused purchase, since either of them could pay for it.
    const auto points = left(Season::party), paid = gems();
    EXPECT_EQ(buy(5), Value("-1")) << "the warehouse is full";
    EXPECT_EQ(left(Season::party), points);
    EXPECT_EQ(gems(), paid);
}

TEST_F(EventShops, BecomeCoinsWhenTheDaysOfGraceAreOver) {
    play(easter);
    const auto buy = [&](int good) {
        return game.ask("buy_egg", {{"egg_type", good}}, "buy_egg_resp")["ret"];
    };
    // Eggs come in four colours that are counted apart, so each gets its ten.
    for (std::size_t colour = 0; colour < 4; ++colour) collect(player(), Season::easter, 10, colour);
    EXPECT_EQ(buy(1), Value("1"));
    EXPECT_EQ(held(player(), Count::revive_cards), 1);
    // From 31 March this leads to 9 April, when the season is over but the shop still sells and
    // eggs can still be collected.
    server.pass(9 * day);  // it ended on 7 April
    EXPECT_EQ(buy(1), Value("1"));
    collect(player(), Season::easter, 3);
    // Twelve days after the start the grace is over too: buying gives -3, takes no gems, and
    // collect() returns false.
    server.pass(3 * day);
    const auto paid = gems();
    EXPECT_EQ(buy(1), Value("-3"));
    EXPECT_EQ(gems(), paid);
    EXPECT_FALSE(collect(player(), Season::easter, 1));
    // The leftover eggs are turned into a letter by now at the latest, and the count of cards
    // bought returns to 0, ready for another season.
    game.ask("refresh_time", {}, "refresh_time_resp");
    EXPECT_EQ(left(Season::easter), 0);
    EXPECT_EQ(held(player(), Count::revive_cards_bought), 0);
    const std::string letters = game.ask("get_sys_reward_lst", {}, "get_sys_reward_lst_resp")["rt"].text();
    EXPECT_NE(letters.find("10104"), std::string::npos) << letters;
}

TEST_F(EventShops, GiveNoMoreSocksThanCuresCanHaveLeft) {
    play(christmas);
    // Nobody has been cured yet, so most of a player's claims could be untrue. What is granted all
    // the same pays for one good and leaves 3.
    for (int i = 0; i < 20; ++i) game.send("festival_drop", {{"id", "60008"}});
    const auto buy = [&](const char* good) {
        return game.ask("exchange_rewards", {{"ori", "60008"}, {"id", good}}, "exchange_rewards_resp");
    };
    EXPECT_EQ(buy("1")["rst"], Value("0"));
    EXPECT_EQ(left(Season::christmas), 3);
    EXPECT_EQ(buy("7")["rst"], Value("-1")) << "socks can't be had for gems";
    EXPECT_EQ(left(Season::christmas), 3);

    // A thousand cures make room for more socks. Of the 500 claims that follow, 197 to 277 may be
    // granted, as 3 socks were there before.
    did(player(), Deed::cured, 1000);
    for (int i = 0; i < 500; ++i) game.send("festival_drop", {{"id", "60008"}});
    // send() doesn't wait. The answer to this later request shows that the server has dealt with
    // the claims before it.
    game.ask("get_time", {}, "get_time_resp");
    EXPECT_GE(left(Season::christmas), 200);
    EXPECT_LE(left(Season::christmas), 280);
}

TEST_F(EventShops, GiveARabbitToWhoeverIsFirst) {
    play(easter);
    const auto rabbits = unserialize(game.ask("get_rabbit", {}, "get_rabbit_resp")["rs"]);
    ASSERT_GT(rabbits.size(), 0u);
    const auto grab = [&](const Value& id) {
        return game.ask("caught_rabbit", {{"id", id}}, "caught_rabbit_resp");
    };
    const Value caught = grab(rabbits[1].text());
    EXPECT_EQ(caught["ret"], Value("1"));
    const auto eggs = collectedBy(player(), Season::easter);
    // egg_type counts from 1 and the list of eggs from 0, so type 2 is found at index 1.
    EXPECT_EQ(eggs[static_cast<std::size_t>(caught["egg_type"].whole() - 1)], 1);
    // A rabbit that is gone and one that never was get the same answer.
    EXPECT_EQ(grab(rabbits[1].text())["ret"], Value("-3"));
    EXPECT_EQ(grab("no rabbit")["ret"], Value("-3"));
}

TEST_F(EventShops, KeepRabbitsFromWhoeverLearnsTheFirstSteps) {
    // play() won't do here, because it gives 20 levels at once.
    server.pass(easter - server.now);
    game.logIn();
    for (const int level : {1, 2}) {
        // Gifts are added to what there is, so the difference is given: 0 for level 1 and then 1
        // for level 2.
        game.give({{Count::level, level - held(player(), Count::level)}});
        EXPECT_EQ(unserialize(game.ask("get_rabbit", {}, "get_rabbit_resp")["rs"]).size() > 0, level > 1);
    }
}

// Who comes to look lets them in as well, and whoever is at home sees them.
TEST_F(EventShops, ShowARabbitToEverybodyWhoIsThere) {
    play(easter);
    game.ask("get_rabbit", {}, "get_rabbit_resp");
    // Catches every rabbit in the table, so that the guest's question has to bring new ones once
    // some time has passed.
    for (const std::int64_t rabbit : player().database.all<std::int64_t>("SELECT id FROM rabbit"))
        game.ask("caught_rabbit", {{"id", rabbit}}, "caught_rabbit_resp");
    server.pass(100);
    TestGame guest(server);
    guest.logIn("the long id of a guest");
    guest.visit(game.player);
    guest.ask("get_rabbit", {}, "get_rabbit_resp");
    EXPECT_TRUE(game.hears("update_rabbit_resp"));
}

TEST_F(EventShops, LeaveRabbitsToThoseWhoseTheyAre) {
    play(easter);
    const auto grab = [&](TestGame& who) {
        // Puts a rabbit straight into the host's table, so a refusal can't come from a lack of
        // rabbits.
        const auto rabbit = player().database.first<std::int64_t>(
            "INSERT INTO rabbit (player) VALUES (?) RETURNING id", player().id);
        return who.ask("caught_rabbit", {{"id", *rabbit}}, "caught_rabbit_resp")["ret"] == Value("1");
    };
    constexpr int a_day = 40, starts = 4;
    TestGame guest(server);
    int caught = 0;
    for (int start = 0; start < starts; ++start) {
        guest.logIn("the long id of a guest");
        guest.visit(game.player);
        for (int rabbit = 0; rabbit < a_day; ++rabbit) caught += grab(guest);
        // The guest begins anew under the same id, which would win a fresh allowance each time if
        // the host's side didn't count too.
        guest.ask("reset_game", {}, "reset_game_resp");
        guest.connect();
    }
    // Four rounds of 40 make 160 attempts. Between 80 and 119 may succeed, and the host can still
    // catch one afterwards.
    EXPECT_GE(caught, 2 * a_day) << "a family may go out together";
    EXPECT_LT(caught, 3 * a_day);
    EXPECT_TRUE(grab(game));
}

}  // namespace
