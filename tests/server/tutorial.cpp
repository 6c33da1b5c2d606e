#include "test_server.h"

namespace {

TEST(Tutorial, IsRememberedUntilThePlayerStartsOver) {
    TestServer server;
    TestGame game(server);
    game.logIn();
    const auto step = [&] { return game.ask("get_newbie_progress", {}, "get_newbie_progress_resp")["prog"]; };
    EXPECT_EQ(step().integer(), 0);
    for (const int num : {70004, 70028, 70010, 70030, 7}) game.send("set_newbie_progress", {{"num", num}});
    EXPECT_EQ(step().integer(), 70028);

    const auto fresh = game.record()["hm"];
    exchange(server.player(game.player), {{server::Count::money, 1000}}, server::Reason::granted);
    EXPECT_TRUE(game.ask("reset_game", {}, "reset_game_resp")["result"].boolean());
    EXPECT_EQ(step().integer(), 0);
    EXPECT_EQ(game.record()["hm"], fresh);
}

}  // namespace
