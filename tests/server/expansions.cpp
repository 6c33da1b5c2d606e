/*
 * Buys expansions for one player and lets a second one look at the result. Gifts go straight to
 * the server's player, while purchases and changes of scene are requests whose answers are
 * checked. The last test asks the rules directly and needs no game.
 */
#include "data/expansions.h"
#include "server/stock.h"

#include "test_server.h"

namespace {

class ExpansionsTest : public testing::Test {
 protected:
    ExpansionsTest() {
        game.logIn();
        stranger.logIn("the id of somebody else");
    }
    // Writes through exchange() on the server's side, so a test can set up gems and levels without
    // a request.
    void give(server::Count count, std::int64_t number) {
        exchange(server.player(game.player), {{count, number}}, server::Reason::granted);
    }
    Value buy(int id) {
        return game.ask("get_expansion_buy", {{"id", std::to_string(id)}}, "get_expansion_buy_resp");
    }
    Value wear(int id) {
        return game.ask("get_switch_scene", {{"id", std::to_string(id)}}, "get_switch_scene_resp");
    }
    // What a player has, as another one sees it.
    std::string seen() {
        // The visit has to come first: get_expansion names no player and is answered for the
        // hospital that one is in.
        stranger.visit(game.player);
        return stranger.ask("get_expansion", {}, "get_expansion_resp")["rs"].text();
    }

    TestServer server;
    TestGame game{server}, stranger{server};
};

TEST_F(ExpansionsTest, AHospitalWearsTheScenesThatItHas) {
    // The answer is a list of the scenes owned, followed by the one worn. A new hospital owns 1001
    // and wears it.
    const std::string new_hospital = serialize(Value::list({Value::list({"1001"}), "1001"}));
    EXPECT_EQ(seen(), new_hospital);
    EXPECT_FALSE(wear(1003)["ret"].boolean());
    EXPECT_FALSE(buy(1003)["ret"].boolean()) << "50 gems are too few";
    give(server::Count::gems, 300);
    EXPECT_EQ(buy(1003)["id"], Value("1003"));
    EXPECT_FALSE(buy(1003)["ret"].boolean()) << "it can't be bought twice";
    EXPECT_FALSE(buy(1001)["ret"].boolean());
    // 50 gems at the start and 300 given make 350. Scene 1003 costs 100, and the refused purchases
    // take nothing.
    EXPECT_EQ(game.record()["hg"], Value("250"));
    EXPECT_EQ(wear(1003)["map_id"], Value("1003"));
    EXPECT_EQ(seen(), serialize(Value::list({Value::list({"1001", "1003"}), "1003"})));

    // Nobody changes the hospital of others.
    stranger.ask("get_switch_scene", {{"pid", game.player}, {"id", "1001"}}, "get_switch_scene_resp");
    // The stranger named the other player's id and a scene which that player owns, so the request
    // fails for no other reason than who sent it.
    EXPECT_EQ(seen(), serialize(Value::list({Value::list({"1001", "1003"}), "1003"})));
}

TEST_F(ExpansionsTest, GoodsAreGivenOrNotPaidFor) {
    give(server::Count::gems, 1950);
    EXPECT_TRUE(buy(1010)["ret"].boolean());
    EXPECT_TRUE(buy(1010)["ret"].boolean()) << "goods can be bought again";
    const Value record = game.record();
    // 50 and 1950 make 2000 gems, and two purchases at 180 leave 1640.
    EXPECT_EQ(record["hg"], Value(std::to_string(2000 - 2 * 180)));
    // Two purchases have brought 20 cards of each colour.
    for (const auto* card : {"b_card", "y_card", "p_card"}) EXPECT_EQ(record[card], Value("20"));
    // What a hospital of the first level is too small for, and what doesn't exist.
    for (const int id : {1020, 1014, 0, -1}) EXPECT_FALSE(buy(id)["ret"].boolean()) << id;
    EXPECT_FALSE(wear(1010)["ret"].boolean());
    // Compared with the record from before the refusals, so none of them may have taken gems.
    EXPECT_EQ(game.record()["hg"], record["hg"]);
    EXPECT_TRUE(buy(1006)["ret"].boolean());
    EXPECT_FALSE(buy(1006)["ret"].boolean()) << "one pet is enough";
}

TEST_F(ExpansionsTest, EquipmentComesInBoxesAndSets) {
    // Reads the models in the bag in the order of the list. Each piece is serialized once more
    // inside the list, so it is unpacked twice.
    const auto gear = [&] {
        const Value list = unserialize(game.ask("get_bag_list", {}, "get_bag_list_resp")["rs"]);
        std::vector<int> models;
        for (const auto& [id, piece] : list) models.push_back(unserialize(piece.text())["model"].whole());
        return models;
    };
    give(server::Count::gems, 1000);
    give(server::Count::level, 4);
    ASSERT_EQ(gear(), std::vector<int>());
    // What the box holds isn't known beforehand, so the answer is kept and compared with the bag.
    const int found = buy(1007)["equip_id"].whole();
    EXPECT_EQ(gear(), std::vector{found});
    EXPECT_TRUE(buy(1021)["ret"].boolean());
    // The set adds three pieces behind the one from the box. The comparison depends on this order.
    EXPECT_EQ(gear(), (std::vector{found, 63101, 63201, 63301}));
    EXPECT_TRUE(buy(1009)["ret"].boolean());
    EXPECT_EQ(inStock(server.player(game.player), 453), 10);
}

TEST_F(ExpansionsTest, VisitsAreCountedForADay) {
    const auto visits = [&] { return game.ask("get_expansion_times", {}, "get_expansion_times_resp"); };
    // The answer to expansion_visit_done comes under another name, update_expansion_times_resp,
    // with the new number of visits.
    const auto count = [&](const char* visitor) {
        return game.ask("expansion_visit_done", {{"type", visitor}}, "update_expansion_times_resp")["num"];
    };
    EXPECT_EQ(count("2"), Value("0")) << "thieves don't know this hospital";
    // Expansion 1005 is what lets visitor 2 in: the same request gave 0 before and gives 1 after
    // it.
    give(server::Count::gems, 2000);
    EXPECT_TRUE(buy(1005)["ret"].boolean());
    EXPECT_EQ(count("2"), Value("1"));
    EXPECT_EQ(count("2"), Value("2"));
    // Sent without waiting, as no answer is expected for an unknown visitor. The next question
    // shows that no counter has moved.
    game.send("expansion_visit_done", {{"type", "7"}});
    EXPECT_EQ(visits(), (Value{{"t_1", "0"}, {"t_2", "2"}}));
    // After a day the count starts again at 0, though the expansion is still owned.
    server.pass(86400);
    EXPECT_EQ(visits(), (Value{{"t_1", "0"}, {"t_2", "0"}}));
}

TEST(ExpansionRules, EquipmentSetsGrowWithTheHospital) {
    TestServer::protocol();
    const auto sets = [](int level) {
        std::vector<int> offered;
        for (int id = 1020; id <= 1025; ++id) {
            // get() is followed without a check, so the table must have every id from 1020 to
            // 1025.
            if (isOffered(*ExpansionRow::get(id), level)) offered.push_back(id);
        }
        return offered;
    };
    using Ids = std::vector<int>;
    EXPECT_EQ(sets(4), Ids());
    EXPECT_EQ(sets(5), (Ids{1020, 1021}));
    // Levels 39 and 40 stand on both sides of a border: the first pair of sets is replaced by the
    // next one, not joined by it.
    EXPECT_EQ(sets(39), (Ids{1020, 1021}));
    EXPECT_EQ(sets(40), (Ids{1022, 1023}));
    EXPECT_EQ(sets(80), (Ids{1024, 1025}));
}

}  // namespace
