/*
 * Plays through what a player can own, use up, sell or be given, from gems and runes to equipment,
 * boxes and staff, and through the counting of deeds. Goods are put in place by calling exchange
 * directly; the game then asks for something as a client would, and the test looks at the answer,
 * at the game's record or at the server's own functions. Answers are waited for by name and taken
 * in the order in which they came, so one left over from an earlier step would be mistaken for the
 * next.
 */
#include "data/items.h"
#include "data/possessions.h"
#include "data/staff_rules.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/litter.h"
#include "server/prizes.h"
#include "server/staff.h"
#include "server/stock.h"
#include "test_server.h"

namespace {

using namespace server;

// gtest builds a new one for each test, with a server and a logged-in game of its own.
class GoodsTest : public testing::Test {
 protected:
    GoodsTest() { game.logIn(); }

    Player player() { return server.player(game.player); }

    // The server must stay above the game, which is built with it; members are destroyed in
    // reverse order, so the game goes first.
    TestServer server;
    TestGame game{server};
};

TEST_F(GoodsTest, ChangeHandsAllOrNothing) {
    const int rune = 452, box = stageBox(40);
    // A negative number takes and a positive one gives, within one call. Of the 50 gems at the
    // start 20 are left.
    EXPECT_TRUE(exchange(player(), {{Count::gems, -30}, {item(rune), 2}, {item(box), 1}, {item(11000), 1}},
                         Reason::none));
    EXPECT_EQ(game.wait("get_item_stock_once_resp")["num"], Value("2"));
    EXPECT_EQ(game.wait("get_recruit_resp")["tmp_id"], Value("11000"));
    EXPECT_EQ(unserialize(game.record()["box_lst"]), (Value{{"100040", "1"}}));
    EXPECT_EQ(game.record()["hg"], Value("20"));

    // One rune would be given before the gems turn out to be missing: the game never hears of it.
    EXPECT_FALSE(exchange(player(), {{item(rune), 1}, {Count::gems, -30}}, Reason::none));
    // Two runes are there and three are asked for, so the gem named before them must stay too.
    EXPECT_FALSE(exchange(player(), {{Count::gems, -1}, {item(rune), -3}}, Reason::none));
    // A number that no item has fails the whole exchange as well.
    EXPECT_FALSE(exchange(player(), {{Count::gems, -1}, {item(12345678), 1}}, Reason::none));
    EXPECT_FALSE(game.hears("get_item_stock_once_resp"));
    EXPECT_EQ(inStock(player(), rune), 2);
    EXPECT_EQ(game.record()["hg"], Value("20"));
}

TEST_F(GoodsTest, EachBoxIsOpenedOnce) {
    // Answers "1" for a box that was opened and "-1" for one that was not.
    const auto open = [&](const char* box) {
        return game.ask("use_box", {{"box_id", box}}, "use_box_resp")["ret"];
    };
    // The first and the last kind of box, so that the numbers next to both ends can be tried
    // below.
    exchange(player(), {{item(stageBox(1)), 1}, {item(stageBox(44)), 20}}, Reason::none);
    EXPECT_EQ(open("100001"), Value("1"));
    EXPECT_EQ(unserialize(game.wait("notice_rewarded")["rewarded"]).size(), 1u);
    // 100001 has just been used up, 100000 and 100045 lie directly beside the boxes that exist,
    // and 60020 is no box.
    for (const char* const none : {"100001", "100000", "100045", "60020", ""})
        EXPECT_EQ(open(none), Value("-1")) << none;
    // Twenty were given, so the twentieth still opens and the one after it does not.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(open("100044"), Value("1"));
    EXPECT_EQ(open("100044"), Value("-1"));

    // The connection breaks before the player has seen what was in them.
    game.connect();
    game.logIn();
    // Twenty-one boxes were opened and one notice was taken, so the others must be told again to
    // the new connection.
    EXPECT_TRUE(game.hears("notice_rewarded"));
}

TEST_F(GoodsTest, TreasuresAreRare) {
    constexpr int black = 6, first_treasure = 99991;
    int treasures = 0;
    // The comparison counts as 0 or 1, so this adds up the draws that gave a treasure.
    for (int i = 0; i < 1000; ++i) treasures += anyGear(player(), black) >= first_treasure;
    EXPECT_GT(treasures, 0);
    // The draw is by chance, so only bounds are checked: at least 1 and at most 59 in a thousand.
    EXPECT_LT(treasures, 60);
}

TEST_F(GoodsTest, RunesRunFromTheBagOrForGems) {
    const auto use = [&](int rune) {
        return game.ask("rune_create", {{"r_id", std::to_string(rune)}}, "rune_create_resp")["result"];
    };
    // Only this rune lies in the bag; the others that start below have to be paid for.
    exchange(player(), {{item(452), 1}}, Reason::none);
    EXPECT_EQ(use(452), Value(true));
    // The rate is 85 while the rune runs and 100 again once it has ended.
    EXPECT_EQ(rate(player(), 452), 85);
    EXPECT_EQ(use(463), Value(false)) << "its twin runs";
    EXPECT_EQ(use(450), Value(false)) << "it acts at once";
    EXPECT_EQ(use(451), Value(true));
    // 451 cost 25 of the 50 gems, and 452 from the bag cost none. 454 then uses up the rest.
    EXPECT_EQ(game.record()["hg"], Value("25"));
    EXPECT_EQ(use(454), Value(true));
    EXPECT_EQ(use(455), Value(false)) << "no gems are left";
    const Value list = unserialize(game.ask("get_rune_list", Value::table(), "get_rune_list_resp")["rs"]);
    // 452, 451 and 454 run; the three that were refused must not show up in the list.
    EXPECT_EQ(list.size(), 3u);
    server.pass(1200);
    EXPECT_EQ(rate(player(), 452), 100);
    // 455 never started, and its rate without a rune is 0, not 100 as for 452.
    EXPECT_EQ(rate(player(), 455), 0);
}

// Whether or not the game still hears that it may.
TEST_F(GoodsTest, TwoRunesActAtOnce) {
    exchange(player(), {{item(11000), 1}, {item(whirlwind), 1}, {item(energy_drink), 1}}, Reason::none);
    // A copy from before the work, to compare with once both have acted.
    const auto fresh = staffOf(player()).front();
    // Tires the new member: a1 arrives as the energy, which the check below finds at 1.
    game.send("member_values", {{"r_t", Value::list({{{"mem_id", fresh.id}, {"a1", 1}, {"a3", 2}}})}});
    game.ask("create_rubbish", {{"r_t", Value::list({{{"t", 1}, {"x", 100}, {"y", 200}, {"z", 90}}})}},
             "create_rubbish_resp");
    EXPECT_EQ(staffOf(player()).front().energy, 1);
    EXPECT_EQ(litterOf(player()), 1);
    for (const int rune : {whirlwind, energy_drink})
        game.ask("get_item_consume", {{"item_id", rune}, {"item_num", 1}}, "get_item_consume_resp");
    EXPECT_EQ(staffOf(player()).front().energy, fresh.energy);
    EXPECT_EQ(staffOf(player()).front().morale, fresh.morale);
    EXPECT_EQ(litterOf(player()), 0);
}

TEST_F(GoodsTest, TheBagSellsWhatIsInIt) {
    exchange(player(), {{item(452), 3}, {item(63104), 2}, {item(handcuffs), 1}}, Reason::none);
    const Value boot = unserialize(game.wait("get_equip_update_resp")["rt"])["id"];
    const auto money = game.record()["hm"].integer();
    // Kind 1 names a single piece of equipment by its id, kind 3 a sort of goods by its item
    // number.
    const auto sell = [&](int kind, const Value& what, int number) {
        return game.ask("sell_bag_item", {{"tp", std::to_string(kind)}, {"item", what}, {"num", number}},
                        "sell_bag_item_resp")["result"];
    };
    // Three are there, so four can't be sold, and a negative number must not turn the sale round.
    EXPECT_EQ(sell(3, "452", 4), Value(false));
    EXPECT_EQ(sell(3, "452", -1), Value(false));
    EXPECT_EQ(sell(3, "60000", 50), Value(false)) << "gems are no goods";
    EXPECT_EQ(sell(3, "452", 2), Value(true));
    EXPECT_EQ(sell(1, boot, 1), Value(true));
    // Another piece of the same kind is still owned, but this id is gone.
    EXPECT_EQ(sell(1, boot, 1), Value(false));
    // Two runes at 3000 each and one piece at 2500; the refused sales paid nothing.
    EXPECT_EQ(game.record()["hm"].integer(), money + 2 * 3000 + 2500);
    // This one pays in gems instead of money: 50 before, 150 after.
    EXPECT_EQ(sell(3, "60007", 1), Value(true));
    EXPECT_EQ(game.record()["hg"], Value("150"));
}

TEST_F(GoodsTest, EquipmentIsPolishedWithinItsGrade) {
    const int orange = 63401;
    exchange(player(), {{item(orange), 1}, {item(63404), 1}, {Count::gems, 60}}, Reason::none);
    // The two updates come in the order of the exchange, so the first is the orange piece.
    const Value piece = unserialize(game.wait("get_equip_update_resp")["rt"])["id"],
                plain = unserialize(game.wait("get_equip_update_resp")["rt"])["id"];
    const auto polish = [&](const Value& equip, int line) {
        return game.ask("equip_enchant", {{"equip", equip}, {"pos", line}}, "equip_enchant_resp");
    };
    EXPECT_EQ(polish(plain, 1)["result"], Value(false));
    EXPECT_EQ(polish(piece, 2)["result"], Value(false)) << "that line is locked";
    const auto money = game.record()["hm"].integer();
    for (int i = 0; i < 5; ++i) {
        const Value line = unserialize(polish(piece, 1)["rs"])["attr"][1.];
        // The bounds depend on the attribute that was drawn, so they are looked up again for each
        // result.
        const auto range = polishRange(4, static_cast<StaffAttribute>(line["t"].whole()));
        EXPECT_GE(line["n"].integer(), range->min);
        EXPECT_LE(line["n"].integer(), range->max);
    }
    const auto& rate = *PolishRateRow::get(4);
    // Five polishes less two free ones leave three to pay. The refusals above used up neither
    // money nor a free turn.
    EXPECT_EQ(game.record()["hm"].integer(), money - 3 * rate.money) << "two a day are free";

    const auto open = [&] {
        return game.ask("equip_makeholes", {{"equip", piece}, {"pos", 2}}, "equip_makeholes_resp")["result"];
    };
    // Opens the second line, which was locked above; it can be opened only once.
    EXPECT_EQ(open(), Value(true));
    EXPECT_EQ(open(), Value(false));
    const auto polishTen = [&] {
        return game.ask("equip_enchant10", {{"equip", piece}, {"pos", 2}}, "equip_enchant10_resp");
    };
    EXPECT_EQ(polishTen()["result"], Value(false)) << "a small hospital polishes one by one";
    game.give({{Count::level, 14}});
    const Value ten = unserialize(polishTen()["rs"]);
    // The rest of the test chooses among these ten, so it stops here if they didn't come.
    ASSERT_TRUE(ten[10.].isTable());
    const auto left = game.record()["hm"];
    EXPECT_EQ(polishTen()["result"], Value(false)) << "ten wait already";
    EXPECT_EQ(game.record()["hm"], left);
    // Asking again shows the same ten and draws no new ones.
    EXPECT_EQ(unserialize(game.ask("get_polish10", {{"item", piece}}, "get_polish10_resp")["rs"]), ten);
    // After a new start the game doesn't know any more for which line they were drawn.
    const auto choose = [&](int index) {
        return game.ask("polish10_select", {{"item", piece}, {"pos", 1}, {"index", index}},
                        "polish10_select_resp");
    };
    // The choices run from 1 to 10. A wrong one must leave the ten waiting, since the next call
    // still takes the seventh.
    EXPECT_EQ(choose(11)["ret"], Value("-1"));
    EXPECT_EQ(unserialize(choose(7)["rs"])["attr"][2.], ten[7.]);
    // One choice ends the offer, so the other nine are gone.
    EXPECT_EQ(choose(7)["ret"], Value("-1"));
}

TEST_F(GoodsTest, TheDonationBoxFillsForItsOwnerAndALittleForVisitors) {
    const auto safes = [&] { return game.ask("get_safe_over", {{"t", "0"}}, "get_safe_over_resp"); };
    const auto collect = [&](TestGame& by) {
        return by.ask("safe_over_search", {{"target_pid", game.player}}, "safe_over_search_resp");
    };
    EXPECT_EQ(safes()["jxx"], Value("0"));
    server.pass(3600);
    // An hour brings 600.
    EXPECT_EQ(safes()["jxx"], Value("600"));
    TestGame visitor(server);
    visitor.logIn("the id of a visitor");
    EXPECT_EQ(collect(visitor)["result"], Value("2")) << "nobody takes anything without a visit";
    visitor.visit(game.player);
    // A fifth of the 600 goes to the visitor, who gets nothing the second time.
    EXPECT_EQ(collect(visitor)["num"], Value("120"));
    EXPECT_EQ(collect(visitor)["result"], Value("3"));
    const auto money = game.record()["hm"].integer();
    EXPECT_EQ(collect(game)["num"], Value("600")) << "the owner loses nothing by it";
    // The owner has emptied it, so there is nothing left for the owner or for a later visitor.
    EXPECT_EQ(collect(game)["result"], Value("2"));
    EXPECT_EQ(game.record()["hm"].integer(), money + 600);
    TestGame late(server);
    late.logIn("the id of another visitor");
    late.visit(game.player);
    EXPECT_EQ(collect(late)["result"], Value("2"));
    EXPECT_EQ(late.wait("get_target_filled_resp")["filled"], Value("0")) << "its box no longer looks full";
    // A day at 600 an hour would be 14400, but the box stops at 3600, which is six hours' worth.
    // The loop takes away answers that came unasked, or the next question would get an old one.
    server.pass(86400);
    while (game.hears("get_safe_over_resp")) game.wait("get_safe_over_resp");
    EXPECT_EQ(safes()["jxx"], Value("3600"));

    exchange(player(), {{item(11000), 1}}, Reason::none);
    const Value member = game.wait("get_recruit_resp")["id"];
    const auto give = [&](int number) {
        game.send("distribute_exp", {{"t_id", member}, {"num", std::to_string(number)}});
    };
    // The totals that come back are 1000, 1200 and 1200: the second gift finds only 200 left and
    // the third nothing.
    for (const int number : {1000, 1000, 1}) give(number);
    for (const char* const learned : {"1000", "1200", "1200"})
        EXPECT_EQ(game.wait("distribute_exp_resp")["exp"], Value(learned)) << "no more than there is";

    exchange(player(), {{Count::blue_cards, 1}, {Count::yellow_cards, 1}, {Count::purple_cards, 1}},
             Reason::none);
    EXPECT_EQ(game.ask("safe_over_update", {{"t", "1"}}, "safe_over_update_resp")["l"], Value("2"));
    EXPECT_EQ(game.record()["b_card"], Value("0"));
}

TEST_F(GoodsTest, RewardsAreWhatTheirNumberSays) {
    EXPECT_EQ(item(money_item), Good(Count::money));
    EXPECT_EQ(item(450), Good(GoodKind::stock, 450));
    EXPECT_EQ(item(63104), Good(GoodKind::equipment, 63104));
    EXPECT_EQ(item(40000), Good(GoodKind::staff, 40000));
    // A number without a known kind is no error: it stays a good that is marked as unknown.
    EXPECT_EQ(item(60059), Good(GoodKind::unknown, 60059));
}

TEST_F(GoodsTest, DeedsAreCountedByTheDayAndInARow) {
    const auto cure = [&](int number, int disease) { did(player(), Deed::cured, number, disease); };
    const auto passDays = [&](int days) {
        server.pass(days * 86400);
        game.hearAll();
    };
    // On the first day 3 + 1 + 2 = 6 are cured, and on the second 1. Somebody leaves after the
    // first four, which ends that run; the next one reaches only 2 + 1 = 3, so the longest is 4.
    cure(3, 200000);
    cure(1, 200001);
    did(player(), Deed::left);
    cure(2, 200000);
    passDays(1);
    cure(1, 200001);
    EXPECT_EQ(times(player(), Deed::cured), 7);
    EXPECT_EQ(times(player(), Deed::cured, 200000), 5);
    EXPECT_EQ(timesToday(player(), Deed::cured), 1);
    EXPECT_EQ(timesToday(player(), Deed::cured, 200000), 0);
    EXPECT_EQ(timesOnBestDay(player(), Deed::cured), 6);
    EXPECT_EQ(longestRun(player(), Deed::cured), 4);

    // Three days follow one another; then two pass at once, so the fourth day played begins a new
    // run.
    for (const int days : {1, 1, 2, 1}) {
        did(player(), Deed::day_played);
        passDays(days);
    }
    EXPECT_EQ(longestRun(player(), Deed::day_played), 3);
}

}  // namespace
