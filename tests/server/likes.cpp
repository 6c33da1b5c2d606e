/*
 * Lets two players, Anna and Ben, like, visit and collect on a test server. The tests check who
 * may like whom and how often, which likes count towards the reward, and that rewards and gifts
 * are paid once. Most of them go through like(), which visits, asks and compares the answer with
 * what Ben's game hears. Rows and deeds are written straight into the server where playing up to
 * them would take too long.
 */
#include "server/likes.h"

#include "data/items.h"
#include "server/achievements.h"
#include "server/deeds.h"
#include "server/newcomers.h"
#include "server/origin.h"
#include "server/stock.h"
#include "test_server.h"

namespace {

using namespace server;

class Favours : public testing::Test {
 protected:
    Favours() { anna.logIn("the long id of Anna"), ben.logIn("the long id of Ben"); }

    // The request names Ben whatever hospital is visited, so a refusal elsewhere shows that the
    // visit decides and not the id sent.
    Value like(const std::string& hospital, TestGame& by) {
        // Empties what Ben hasn't heard yet, or an older message could pass for the news of this
        // like.
        ben.hearAll();
        by.visit(hospital);
        const Value answer = by.ask("set_person_saygood", {{"o_pid", ben.player}}, "set_person_saygood_resp");
        EXPECT_EQ(ben.hears("get_person_like_resp"), answer["result"].boolean()) << "his screen shows it";
        ben.hearAll();
        return answer["result"];
    }
    std::int64_t money(const TestGame& game) { return held(server.player(game.player), Count::money); }

    // The server is declared first because both games are built on it, and it is destroyed after
    // them.
    TestServer server;
    TestGame anna{server}, ben{server};
};

TEST_F(Favours, APlayerLikesAHospitalOnceADay) {
    EXPECT_EQ(like(ben.player, anna), Value(true));
    for (const std::string& nobody : {ben.player, anna.player, std::string("12345"), std::string()})
        EXPECT_EQ(like(nobody, anna), Value(false)) << nobody;
    EXPECT_EQ(anna.ask("get_person_like", {}, "get_person_like_resp")["like_num"], Value("9"));
    // Of five tries one was accepted, so Ben has one like.
    EXPECT_EQ(ben.ask("get_person_like", {}, "get_person_like_resp")["like"], Value("1"));
    anna.ask("reset_game", {}, "reset_game_resp");
    EXPECT_EQ(like(ben.player, anna), Value(false)) << "whoever starts over has liked it all the same";
    server.pass(86400);
    TestGame again(server);
    again.logIn("the long id of Anna");
    // The new connection has visited nobody, and naming Ben in the request doesn't make up for
    // that.
    EXPECT_EQ(again.ask("set_person_saygood", {{"o_pid", ben.player}}, "set_person_saygood_resp")["result"],
              Value(false))
        << "whoever comes back is at home";
    EXPECT_EQ(like(ben.player, again), Value(true));
}

TEST_F(Favours, NobodyLikesWhoHasJustBeenDeleted) {
    anna.visit(ben.player);
    // Anna is already in the hospital when its owner disappears, so the server has to send her
    // home without being asked.
    server.running.world().attempt("deleting", [&] { forgetAccountOf(server.player(ben.player)); });
    EXPECT_FALSE(anna.wait("get_person_info_resp")["rs"].exists()) << "her game goes home";
    EXPECT_EQ(anna.ask("set_person_saygood", {}, "set_person_saygood_resp")["result"], Value(false));
}

TEST_F(Favours, WhoeverHasNotPlayedYetLikesForNothing) {
    // With 49 likes that count, the next one decides. Anna's first two raise the number shown to
    // 50 and 51 but leave the counted ones at 49; her third, after the row in played, makes them
    // 50.
    did(server.player(ben.player), Deed::like_received, 49, from_a_player);
    const auto isDue = [&] { return ben.ask("get_person_like", {}, "get_person_like_resp")["reward"]; };
    const auto isPopular = [&] {
        constexpr int fifty_likes = 1439;
        return achievedAt(server.player(ben.player), fifty_likes).has_value();
    };
    EXPECT_EQ(like(ben.player, anna), Value(true));
    EXPECT_EQ(ben.ask("get_person_like", {}, "get_person_like_resp")["like"], Value("50"));
    EXPECT_EQ(isDue(), Value(false));
    EXPECT_FALSE(isPopular());
    // She can like the same hospital only once a day, so each further try needs a new day.
    server.pass(86400);
    anna.give({{Count::level, 3}});
    EXPECT_EQ(like(ben.player, anna), Value(true));
    EXPECT_EQ(isDue(), Value(false)) << "a level says little";
    server.pass(86400);
    server.player(anna.player).database.run("INSERT INTO played VALUES (?, 5, 0)", anna.player);
    EXPECT_EQ(like(ben.player, anna), Value(true));
    EXPECT_EQ(isDue(), Value(true));
    EXPECT_TRUE(isPopular());
}

TEST_F(Favours, ACrowdFromOneAddressPaysOnlySoMuch) {
    const Player fan = server.player(anna.player);
    did(server.player(ben.player), Deed::like_received, 49, from_a_player);
    // Anna counts as somebody who has played, so only the used-up share can keep her like from
    // paying.
    fan.database.run("INSERT INTO played VALUES (?, 5, 0)", fan.id);
    // Takes shares until there are none left; the condition does all the work.
    while (takeShare(fan, Share::paid_likes)) {
    }
    EXPECT_EQ(like(ben.player, anna), Value(true));
    EXPECT_EQ(ben.ask("get_person_like", {}, "get_person_like_resp")["reward"], Value(false));
}

TEST_F(Favours, FiftyLikesAreWorthOneRewardWhateverTheGameAsksFor) {
    const Value call = {{"id", "1"}, {"t", 1003}, {"m", "999999"}, {"rate", 5000}};
    const auto before = money(ben);
    ben.send("strategy_add", call);
    EXPECT_FALSE(ben.hears("strategy_update_resp"));

    // 120 likes hold fifty twice, and still the second strategy_add below gets no answer.
    did(server.player(ben.player), Deed::like_received, 120, from_a_player);
    EXPECT_EQ(ben.ask("get_person_like", {}, "get_person_like_resp")["reward"], Value(true));
    const Value stored = ben.ask("strategy_add", call, "strategy_update_resp");
    // The rate is the server's own, not the 5000 that was asked for.
    EXPECT_EQ(stored["rate"], Value("100"));
    ben.send("strategy_add", call);
    EXPECT_FALSE(ben.hears("strategy_update_resp"));
    // Removing the same strategy twice must pay only once.
    for (int time = 0; time < 2; ++time) ben.send("strategy_remove", {{"id", stored["s_id"]}});
    ben.record();
    EXPECT_EQ(money(ben), before + reward_for_likes);
}

TEST_F(Favours, AGiftIsTakenOnce) {
    auto& database = server.player(ben.player).database;
    // A row without a player is for everybody, the next one for Ben alone.
    database.run("INSERT INTO system_reward (player, letter, item, number) VALUES (NULL, 10101, ?, 500)",
                 money_item);
    database.run("INSERT INTO system_reward (player, letter, item, number) VALUES (?, 10102, 452, 2)",
                 server.player(ben.player).id);
    const auto take = [](TestGame& game, int receiver, const char* kind) {
        return game
            .ask("get_system_reward", {{"type", receiver}, {"r_type", kind}}, "get_system_reward_resp")["ret"]
            .boolean();
    };
    const auto before = money(ben);
    // Neither the wrong receiver nor somebody else's gift yields anything, and a refused try must
    // not use the gift up.
    EXPECT_FALSE(take(ben, 1, "7"));
    EXPECT_FALSE(take(anna, 2, "7"));
    // Anna goes first, so Ben's success shows that her taking leaves the common gift for him.
    for (TestGame* const game : {&anna, &ben}) {
        EXPECT_TRUE(take(*game, 1, "2"));
        EXPECT_FALSE(take(*game, 1, "2"));
    }
    EXPECT_EQ(money(ben), before + 500);
    EXPECT_TRUE(take(ben, 2, "7"));
    EXPECT_EQ(inStock(server.player(ben.player), 452), 2);
    EXPECT_EQ(ben.ask("get_system_reward_list", {}, "get_system_reward_lst_resp").size(), 0u);
}

}  // namespace
