#include "server/deeds.h"
#include "test_server.h"

namespace {

using server::Count;

TEST(Rankings, KnowHospitalsFromLevelFourOn) {
    TestServer server;
    TestGame anna(server), ben(server), cleo(server);
    const auto begin = [&](TestGame& game, const char* id, int levels) {
        game.logIn(id);
        exchange(server.player(game.player), {{Count::level, levels}}, server::Reason::granted);
        game.ask("upload_hospital_score", {{"lv", 99}, {"score", 999999}}, "set_leardboard_resp");
    };
    begin(anna, "the long id of Anna", 4);
    begin(ben, "the long id of Ben", 9);
    begin(cleo, "the long id of Cleo", 1);

    const Value all = unserialize(anna.ask("get_leardboard_list", {}, "get_leardboard_list_resp")["rs"]);
    const Value& levels = all["level"];
    EXPECT_EQ(levels["my_rank"].whole(), 2);
    ASSERT_EQ(levels["leardboard_level"].size(), 2u);
    EXPECT_EQ(levels["leardboard_level"][1]["pid"].text(), ben.player);
    EXPECT_EQ(levels["leardboard_level"][1]["score"].whole(), 10) << "the game's own figures count";
}

}  // namespace
