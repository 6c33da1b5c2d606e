// Features hear who is there, and speak to a group.
#include "server/deeds.h"
#include "server/likes.h"
#include "server/until_heard.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

using namespace server;

std::vector<std::string> heard;

const Feature listener({.name = "a listener of the test",
                        .comes = [](const Player& player) { heard.push_back(std::to_string(player.id)); },
                        .goes =
                            [](const Player& player) { heard.push_back("-" + std::to_string(player.id)); }});

std::vector<std::string> news(TestServer& server) {
    // One round to see that a connection is gone, and one to say so.
    for (int round = 0; round < 2; ++round) server.pass(0);
    return std::exchange(heard, {});
}

TEST(Presence, FeaturesHearWhoComesAndGoes) {
    TestServer server;
    TestGame anna(server), ben(server);
    news(server);
    anna.logIn("the long id of Anna");
    ben.logIn("the long id of Ben");
    EXPECT_EQ(news(server), (std::vector{anna.player, ben.player}));
    ben.socket.close();
    EXPECT_EQ(news(server), std::vector{"-" + ben.player});

    // Another phone takes over: one game goes, and she is still there.
    TestGame phone(server);
    phone.logIn("the long id of Anna");
    while (!anna.closed()) anna.listen();
    EXPECT_EQ(news(server), (std::vector{"-" + phone.player, phone.player}));
}

TEST(Presence, AGroupHearsWhatIsMeantForIt) {
    TestServer server;
    TestGame anna(server), ben(server), carla(server);
    anna.logIn("the long id of Anna");
    ben.logIn("the long id of Ben");
    carla.logIn("the long id of Carla");
    constexpr PlayerId nobody = 4711;
    const std::vector<PlayerId> group = {std::stoll(anna.player), nobody, std::stoll(carla.player)};
    server.running.world().sendTo(group, "get_time_resp", {{"now", 5}});
    EXPECT_TRUE(anna.hears("get_time_resp"));
    EXPECT_FALSE(ben.hears("get_time_resp"));
    EXPECT_TRUE(carla.hears("get_time_resp"));
}

// Over a bad line a hospital loads for a minute, and the game has heard nothing until it has loaded.
TEST(Presence, WhatIsToldOnceOutlivesALoadingThatBreaksOff) {
    TestServer server;
    TestGame anna(server);
    anna.logIn();
    const Value news = {{"rewarded", "{}"}};
    server.player(anna.player)
        .send("notice_rewarded", news, untilHeard(server.player(anna.player), "notice_rewarded", news));
    for (int loading = 0; loading < 2; ++loading) {
        anna.connect();
        anna.logIn();
        EXPECT_TRUE(anna.hears("notice_rewarded")) << loading;
        server.pass(60);
        anna.hearAll();
    }
}

// Others like a hospital most while its owner is away.
TEST(Presence, WhoeverWasAwayIsToldWhatTheyHaveAchieved) {
    TestServer server;
    TestGame anna(server);
    anna.logIn();
    anna.socket.close();
    server.pass(60);
    did(server.player(anna.player), Deed::like_received, 100, from_a_player);
    for (const bool is_new : {true, false}) {
        anna.connect();
        anna.logIn();
        EXPECT_EQ(anna.hears("achievement_update"), is_new);
        server.pass(400);
        anna.ask("refresh_time", {}, "refresh_time_resp");
    }
}

// It waits behind the bell, and the player doesn't care.
TEST(Presence, WhatIsLeftUnreadIsntToldForEver) {
    TestServer server;
    TestGame anna(server);
    anna.logIn();
    const Value news = {{"rewarded", "{}"}};
    const auto number = untilHeard(server.player(anna.player), "notice_rewarded", news);
    int told = 0;
    for (int start = 0; start < 10; ++start) {
        anna.send("heard", {{"number", number}, {"waits", true}});
        anna.hearAll();
        anna.connect();
        anna.logIn();
        told += anna.hears("notice_rewarded");
    }
    EXPECT_EQ(told, 4);
}

// Nobody says goodbye to a server that ends with the game.
TEST(Presence, WhatIsLeftUnreadIsntToldForEverByTheGamesOwnServer) {
    const TemporaryFolder folder;
    int told = 0;
    for (int evening = 0; evening < 10; ++evening) {
        TestServer server(folder.path);
        TestGame anna(server);
        anna.logIn();
        told += anna.hears("notice_rewarded");
        const auto player = server.player(anna.player);
        if (evening == 0) untilHeard(player, "notice_rewarded", {{"rewarded", "{}"}});
        anna.send("heard", {{"number", 1}, {"waits", true}});
        anna.hearAll();
    }
    EXPECT_EQ(told, 4);
}

}  // namespace
