#include "server/hospital.h"
#include "test_server.h"

namespace {

using namespace server;

class Tournament : public testing::Test {
 protected:
    static constexpr double saturday = 1'700'265'600 + 3600;

    Tournament() {
        server.pass(saturday - server.now);
        game.logIn();
        game.give({{Count::level, 40}, {Count::gems, 100}});
        game.hearAll();
    }

    Value state() { return unserialize(game.ask("competion_info", {}, "competion_info_resp")["rt"]); }
    Value open(int door) {
        return game.ask("competion_accept_quest", {{"pos", door}}, "competion_accept_quest_resp")["ret"];
    }
    void cure(int patients) {
        for (int patient = 0; patient < patients; ++patient) {
            game.send("tournament_result", {{"action", "s"}, {"num", 1}});
            server.pass(1);
        }
        game.hearAll();
    }

    TestServer server;
    TestGame game{server};
};

TEST_F(Tournament, CountsTheBestTryBehindEachDoor) {
    EXPECT_EQ(open(2), Value("-1")) << "the first one comes first";
    EXPECT_EQ(open(1), Value("1"));
    EXPECT_EQ(open(1), Value("-3"));
    EXPECT_EQ(game.ask("begin_stage_match", {{"step", 1}}, "begin_stage_match_resp")["result"],
              Value("false"));
    cure(60);
    EXPECT_EQ(game.ask("finish_competion_quest", {}, "finish_competion_quest_resp")["ret"], Value("-1"));
    server.pass(1200);
    game.send("finish_competion_quest");
    std::vector<std::string> order;
    for (const auto& [name, fields] : game.hearAll()) {
        if (name.find("competion") != name.npos) order.push_back(name);
    }
    EXPECT_EQ(order, (std::vector<std::string>{"competion_info_resp", "finish_competion_quest_resp"}))
        << "its patients would go on coming";
    const int first = state()["competion_info"]["score"].whole();
    EXPECT_NEAR(first, 600, 20);
    EXPECT_EQ(open(1), Value("-1"));
    EXPECT_EQ(game.ask("competion_retry", {{"pos", 1}}, "competion_retry_resp")["ret"], Value("1"));
    EXPECT_EQ(open(1), Value("1"));
    cure(5);
    game.ask("cancle_competion_quest", {}, "cancle_competion_quest_resp");
    EXPECT_EQ(state()["competion_info"]["score"], Value(first));
}

TEST_F(Tournament, TellsHowADoorEndedWithTheMatch) {
    open(1);
    cure(20);
    server.pass(2 * 86400);
    EXPECT_EQ(state()["quest_record"]["cure"], Value(20));
    EXPECT_FALSE(state()["quest_record"].exists());
}

TEST_F(Tournament, PaysAndMovesWhoeverHasFought) {
    EXPECT_EQ(state()["rank_info"].size(), 0u + 1u) << "a server without neighbours";
    open(1);
    cure(20);
    server.pass(2 * 86400);
    game.hearAll();
    game.send("competion_info");
    EXPECT_EQ(game.wait("competion_reward_resp")["title_reward"].text().empty(), false);
    game.hearAll();
    EXPECT_EQ(state()["match_info"]["open"], Value("0"));
    EXPECT_FALSE(game.hears("competion_reward_resp"));
    EXPECT_EQ(open(1), Value("-1"));
}

}  // namespace
