#include <algorithm>

#include "server/accounts.h"
#include "server/deeds.h"
#include "server/neighbours.h"
#include "test_server.h"

namespace {

using server::Count;

TEST(Rankings, KnowHospitalsFromLevelFourOn) {
    TestServer server;
    TestGame anna(server), ben(server), cleo(server), guest(server);
    const auto begin = [&](TestGame& game, const char* id, int levels, bool has_played = true) {
        game.logIn(id);
        exchange(server.player(game.player), {{Count::level, levels}}, server::Reason::granted);
        if (has_played)
            server.player(game.player).database.run("INSERT INTO played VALUES (?, 5, 0)", game.player);
        game.ask("upload_hospital_score", {{"lv", 99}, {"score", 999999}}, "set_leardboard_resp");
    };
    begin(anna, "the long id of Anna", 4);
    begin(ben, "the long id of Ben", 9);
    begin(cleo, "the long id of Cleo", 1);
    begin(guest, "the long id of a guest", 9, false);

    const Value all = unserialize(anna.ask("get_leardboard_list", {}, "get_leardboard_list_resp")["rs"]);
    const Value& levels = all["level"];
    EXPECT_EQ(levels["my_rank"].whole(), 2);
    ASSERT_EQ(levels["leardboard_level"].size(), 2u);
    EXPECT_EQ(levels["leardboard_level"][1]["pid"].text(), ben.player);
    EXPECT_EQ(levels["leardboard_level"][1]["score"].whole(), 10) << "the game's own figures count";
}

// Three places of fifty are taken.
TEST(Rankings, ShowNeighboursWherePlacesAreLeft) {
    TestServer server(server::Settings{
        .ground = TestServer::ground(), .kept_hospitals = server::keptIn(GAME_RESOURCES), .neighbours = 4});
    TestGame anna(server);
    anna.logIn();
    auto& world = server.running.world();
    const auto settle = [&](int players) {
        for (; players > 0; --players)
            world.database.run("INSERT INTO ranked VALUES (?, 2, 1)", server::newPlayer(world));
    };
    const auto neighbours = [&] {
        const Value all = unserialize(anna.ask("get_leardboard_list", {}, "get_leardboard_list_resp")["rs"]);
        const Value& levels = all["level"]["leardboard_level"];
        EXPECT_GT(levels[1]["score"].whole(), 1) << "the best stand first, whoever they are";
        return std::ranges::count_if(
            levels, [&](const auto& place) { return isNeighbour(server.player(place.value["pid"].text())); });
    };
    settle(47);
    EXPECT_EQ(neighbours(), 3);
    settle(2);
    EXPECT_EQ(neighbours(), 1);
}

}  // namespace
