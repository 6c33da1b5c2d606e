/*
 * Checks how a player's rearranged hospital is saved. A layout reaches the server as several
 * requests, each with its number and the number of all parts, and is to take effect only when the
 * last has come and the whole is possible. The helpers turn moves into such requests, and the
 * tests compare all rooms and devices before and after, through what the server tells the game.
 */
#include <ctime>

#include "data/rooms.h"
#include "test_server.h"

namespace {

// A hospital with a desk, a room, two plants and a stool, which a game rearranges.
class LayoutTest : public testing::Test {
 protected:
    // The level and the money are needed for what is built and bought here. Each step is checked
    // by its id, as a refusal would otherwise show up only in some later layout.
    LayoutTest() {
        game.logIn();
        exchange(server.player(game.player), {{server::Count::money, 100000}, {server::Count::level, 4}},
                 server::Reason::granted);
        desk = build(99, 20, 30);
        room = build(100, 30, 30);
        plant = buy(400, 26, 30);
        other_plant = buy(400, 26, 31);
        stool = buy(402, 26, 34);
        for (const auto& id : {desk, room, plant, other_plant, stool}) EXPECT_FALSE(id.empty() || id == "-1");
    }

    std::string build(int type, int x, int y) {
        const Value answer = game.ask("build_create",
                                      {{"tp", std::to_string(type)},
                                       {"x", std::to_string(x)},
                                       {"y", std::to_string(y)},
                                       {"dr", "f"},
                                       {"z", "90"}},
                                      "build_create_resp");
        // Lets the building time go by, so that the room is finished before anything is done with
        // it.
        server.pass(RoomTypeRow::get(type)->build_cd);
        return answer["id"].text();
    }
    std::string buy(int type, int x, int y) {
        return game
            .ask("device_create",
                 {{"tp", std::to_string(type)}, {"px", std::to_string(x)}, {"py", std::to_string(y)}},
                 "device_create_resp")["id"]
            .text();
    }

    // One part of a layout. Rooms and devices travel by different requests but may belong to the
    // same layout.
    struct Move {
        const char* request;
        std::string id;
        int x, y;
        bool into_warehouse = false;
    };
    Move roomTo(const std::string& id, int x, int y) { return {"build_update", id, x, y}; }
    Move deviceTo(const std::string& id, int x, int y) { return {"device_update", id, x, y}; }
    // The place doesn't matter here: it isn't sent for something that is put away.
    Move away(const std::string& id) { return {"device_update", id, 0, 0, true}; }

    // Only so many of them arrive.
    void send(const std::vector<Move>& moves, std::size_t arriving) {
        for (std::size_t i = 0; i < arriving; ++i) {
            const Move& move = moves[i];
            // Parts count from 1, and the total is that of the whole layout even if fewer are
            // sent, so the server can tell that some are still to come.
            Value part = {{"id", move.id}, {"part", i + 1}, {"parts", moves.size()}};
            if (move.into_warehouse) {
                part.set("il", "1");
            } else {
                part.set("px", std::to_string(move.x));
                part.set("py", std::to_string(move.y));
                // A room also needs the side of its door; a device has none.
                if (std::string_view(move.request) == "build_update") part.set("dr", "f");
            }
            game.send(move.request, part);
        }
    }
    bool save(const std::vector<Move>& moves) {
        send(moves, moves.size());
        // A whole layout gets one answer, under the name of the request that completed it, so the
        // last move decides what to wait for.
        return game.wait(std::string(moves.back().request) + "_resp")["state"] == Value("1");
    }
    // Both lists in one value, so that a single comparison shows whether anything at all has
    // moved.
    Value all() {
        return {{"rooms", unserialize(game.ask("build_info", {}, "build_info_resp")["rs"])},
                {"devices", unserialize(game.ask("device_list", {}, "device_list_resp")["dl"])}};
    }

    TestServer server;
    TestGame game{server};
    std::string desk, room, plant, other_plant, stool;
};

// The desk goes to 26, 30, where a plant stands until the same layout moves it. Checked part by
// part, the first move would already fail.
TEST_F(LayoutTest, CountsAsAWhole) {
    ASSERT_TRUE(save({roomTo(desk, 26, 30), roomTo(room, 20, 36), deviceTo(plant, 30, 30),
                      deviceTo(other_plant, 21, 31), deviceTo(stool, 32, 30)}));
    const Value after = all();
    EXPECT_EQ(after["rooms"][desk]["x"], Value("26"));
    EXPECT_EQ(after["rooms"][room]["y"], Value("36"));
    EXPECT_EQ(after["devices"][plant]["x"], Value("30"));
    for (const auto& id : {plant, other_plant, stool})
        EXPECT_FALSE(after["devices"][id]["il"].exists()) << "nothing was put away";
}

TEST_F(LayoutTest, ChangesNothingWhenAPartOfItCannotBe) {
    const Value before = all();
    // Each case joins a move that would be fine with one that can't be, so a layout that was saved
    // by halves would show in the comparison.
    const struct {
        const char* why;
        std::vector<Move> moves;
    } cases[] = {
        {"over a plant", {deviceTo(stool, 40, 30), roomTo(desk, 25, 29)}},
        {"beside the land", {deviceTo(stool, 40, 30), deviceTo(plant, 2, 2)}},
        {"on a locked land", {deviceTo(stool, 40, 30), deviceTo(plant, 16, 70)}},
        {"two on a tile", {deviceTo(stool, 40, 30), deviceTo(plant, 40, 30)}},
        {"before the door", {roomTo(room, 36, 30), deviceTo(stool, 35, 34)}},
        {"nobody's", {deviceTo("999", 40, 30), deviceTo(stool, 41, 30)}},
        {"a room that isn't there", {roomTo("999", 40, 30), deviceTo(stool, 41, 30)}},
    };
    for (const auto& [why, moves] : cases) {
        EXPECT_FALSE(save(moves)) << why;
        EXPECT_EQ(all(), before) << why;
    }
}

// The player goes on later, with another layout of as many parts or more.
TEST_F(LayoutTest, ThatBreaksOffWasNeverSaved) {
    const Value before = all();
    send({roomTo(desk, 26, 40), roomTo(room, 36, 40), deviceTo(plant, 41, 30)}, 2);
    // Two of three parts have come, which is not enough to change anything.
    EXPECT_EQ(all(), before);
    ASSERT_TRUE(save({deviceTo(plant, 40, 30), deviceTo(stool, 41, 30)}));
    // One part of two is left behind, and the next layout has two parts as well. If the old part
    // were counted in, the desk would move.
    send({roomTo(desk, 26, 40), roomTo(room, 36, 40)}, 1);
    ASSERT_TRUE(save({deviceTo(plant, 42, 30), deviceTo(stool, 43, 30)}));
    const Value after = all();
    EXPECT_EQ(after["rooms"], before["rooms"]);
    EXPECT_EQ(after["devices"][plant]["x"], Value("42"));
}

TEST_F(LayoutTest, PutsIntoTheWarehouseWhatHasAPlaceThere) {
    // Two places: a type takes one.
    ASSERT_TRUE(save({away(plant), away(other_plant), away(stool)}));
    const std::string heater = buy(401, 40, 30);
    const Value before = all();
    // Plants and stool have taken both places, so a third type finds none, and the desk must stay
    // where it is too.
    EXPECT_FALSE(save({roomTo(desk, 26, 30), away(heater)}));
    EXPECT_EQ(all(), before) << "it is full";
}

TEST_F(LayoutTest, MayBeThatOfAThousandPlants) {
    game.give({{server::device(400), 1000}});
    const server::Player player = server.player(game.player);
    // Takes the thousand out of the warehouse directly, so that the layout has them all to put
    // away. The two plants and the stool from the start are moved with them, which makes 1003
    // parts.
    player.database.run("UPDATE device SET stored = 0 WHERE player = ?", player.id);
    std::vector<Move> moves;
    for (const auto id :
         player.database.all<std::int64_t>("SELECT id FROM device WHERE player = ?", player.id))
        moves.push_back(away(std::to_string(id)));
    // Counts processor time rather than the time of day; three seconds are the limit for the whole
    // layout.
    const std::clock_t begun = std::clock();
    EXPECT_TRUE(save(moves));
    EXPECT_LT(std::clock() - begun, 3 * CLOCKS_PER_SEC) << "nobody else is answered meanwhile";
}

}  // namespace
