/*
 * Claims finds that the game reports by itself, such as drops, drinks, thieves' loot and an
 * inspector's verdict, and checks that the server grants no more than cures, expansions and the
 * day allow. Claims are sent without waiting, so a test calls has() to let the server catch up
 * before it reads a count.
 */
#include "data/items.h"
#include "data/patients.h"
#include "data/visitors.h"
#include "server/deeds.h"
#include "server/gear.h"
#include "test_server.h"

namespace {

using server::Count;

class FindsTest : public testing::Test {
 protected:
    FindsTest() {
        game.logIn();
        game.give({{Count::level, 9}});
    }

    server::Player player() { return server.player(game.player); }
    std::int64_t has(Count count) {
        // The answer to the heartbeat comes after the claims sent before it, so the database is up
        // to date when it is read.
        game.ask("heartbeat", Value::table(), "heartbeat_resp");
        return held(player(), count);
    }
    void own(int expansion) {
        // Writes the expansion straight into the table, so neither gems nor a level are needed for
        // it.
        player().database.run("INSERT INTO expansion (player, id) VALUES (?, ?)", player().id, expansion);
    }
    void verdict(int id, int item) {
        game.send("inspection_reward", {{"action_type", "1"}, {"item_id", std::to_string(item)}, {"id", id}});
    }

    TestServer server;
    TestGame game{server};
};

TEST_F(FindsTest, CuresDropOnlySoMany) {
    const auto pickUp = [&](int times) {
        for (; times > 0; --times) game.send("item_grant", {{"m_id", std::to_string(blue_card)}});
        return has(Count::blue_cards);
    };
    EXPECT_EQ(pickUp(20), 1) << "nobody has been cured";
    game.send("equip_drop", {{"item", "63504"}, {"num", "1"}});
    EXPECT_FALSE(game.hears("get_equip_update_resp")) << "the first find still waits for its cure";
    const auto& disease = *DiseaseRow::get(200000);
    ASSERT_EQ(disease.drop_item, blue_card);
    did(player(), server::Deed::cured, 100, disease.id);
    // After 100 cures the bound is 4 and twice the expected drops. A drop_rate of 300 would give 4
    // + 2 * 300 / 100 = 10, however many of the 100 claims are left.
    EXPECT_EQ(pickUp(100), 4 + 2 * disease.drop_rate / 100);
    game.send("item_grant", {{"m_id", std::to_string(gem_item)}});
    game.send("item_grant", {{"m_id", "99991"}});
    EXPECT_EQ(has(Count::gems), 50);
    EXPECT_FALSE(game.hears("get_equip_update_resp"));
    server.pass(86400);
    // A new day allows one card more, though nine are claimed.
    EXPECT_EQ(pickUp(9), 5 + 2 * disease.drop_rate / 100);

    // Whoever is lucky isn't so with each disease.
    game.give({{Count::level, 60}});
    int kinds = 0;
    for (const auto& row : DiseaseRow::all()) {
        if (!GearRow::get(row.drop_item)) continue;
        // Four cures and four claims for each disease that drops gear, so that luck with one alone
        // can't use up the bound for all.
        did(player(), server::Deed::cured, 4, row.id);
        for (int i = 0; i < 4; ++i) game.send("equip_drop", {{"item", std::to_string(row.drop_item)}});
        ++kinds;
    }
    EXPECT_GT(kinds, 20);
    // The number isn't needed. The call waits until the claims above have been dealt with.
    has(Count::gems);
    // With 25 kinds this is 4 + 2 * 25 * 4 * 300 / 10000 = 10 pieces at most.
    EXPECT_LE(piecesOf(player()).size(), 4 + 2 * kinds * 4 * 300 / 10000);
}

TEST_F(FindsTest, EquipmentComesInPieces) {
    exchange(player(), {{server::item(63104), 2}}, server::Reason::granted);
    EXPECT_EQ(unserialize(game.wait("get_equip_update_resp")["rt"])["model"], Value(63104));
    // Two of the same model are two entries in the bag, not one entry with a number.
    EXPECT_EQ(unserialize(game.ask("get_bag_list", Value::table(), "get_bag_list_resp")["rs"]).size(), 2u);
}

TEST_F(FindsTest, DrinksAndThievesBringWhatTheyCan) {
    const auto money = has(Count::money);
    const auto drink = [&] { game.send("item_grant", {{"m_id", "60005"}, {"m_num", 5}}); };
    const auto catchThief = [&](int loot) {
        game.send("item_grant", {{"m_id", "60005"}, {"m_type", "3"}, {"m_num", loot}});
    };
    drink();
    catchThief(500);
    EXPECT_EQ(has(Count::money), money) << "neither a machine nor a thief has been bought";
    own(1005);
    // One coin above what a thief may carry, and the whole claim brings nothing. Of the seven that
    // follow, five bring 1000 each.
    catchThief(1001);
    for (int thieves = 0; thieves < 7; ++thieves) catchThief(1000);
    EXPECT_EQ(has(Count::money), money + 5000);
}

TEST_F(FindsTest, AnInspectorJudgesOnceADay) {
    // Without expansion 1004 there is no inspector, so the gems stay at 50.
    verdict(1001, gem_item);
    EXPECT_EQ(has(Count::gems), 50);
    own(1004);
    const auto& best = *VerdictRow::get(1001);
    verdict(1001, gem_item);
    verdict(1001, gem_item);
    verdict(1002, 60010);
    verdict(1001, 60010);
    // Four verdicts were sent, and just the first has paid both of its rewards.
    EXPECT_EQ(has(Count::gems), 50 + best.reward2_data);
    EXPECT_EQ(has(Count::honour), best.reward1_data);
    server.pass(86400);
    // Gives the difference, so that exactly 300 coins are left for the fine to take and the count
    // ends at 0 instead of below it.
    game.give({{Count::money, 300 - has(Count::money)}});
    verdict(1005, money_item);
    EXPECT_EQ(has(Count::money), 0) << "a fine takes what there is";
}

}  // namespace
