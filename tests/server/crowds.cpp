// Whoever comes in great numbers, or misbehaves, leaves all others what is theirs: at other addresses, and at
// their own.
#include <array>
#include <chrono>
#include <cstdio>
#include <deque>
#include <thread>

#include "data/chat_rules.h"
#include "engine/digest.h"
#include "server/accounts.h"
#include "server/origin.h"
#include "test_server.h"

namespace {

using namespace server;

// Games come from addresses that the tests choose, since the server shares out connections, lines,
// guesses and new hospitals by where somebody comes from. Default addresses are the same, so
// whoever names none belongs to the one crowd.
class Crowds : public testing::Test {
 protected:
    // Somebody who comes from there.
    TestGame& game(const std::string& from = "203.0.113.7") {
        // Has to be set before the game is made, which connects from this address.
        server.from = from;
        // Tests hold on to the returned references. A deque leaves its elements in place when more
        // are added at the end.
        TestGame& one = games_.emplace_back(server);
        one.wait("cypher_verify_resp");
        return one;
    }
    TestGame& player(const std::string& id, const std::string& from = "203.0.113.7") {
        TestGame& one = game(from);
        EXPECT_EQ(one.logIn("the long secret id of " + id)["login_state"], Value("90005")) << id;
        return one;
    }

    // The player can also log in with this name from now on, and the password of all of them.
    void giveName(const TestGame& game, const std::string& name) {
        // The hash is made once and shared by all names.
        static const std::string hash = newPassword("secret");
        server.player(game.player)
            .database.run("INSERT INTO named_login VALUES (?, ?, '', ?)", name, hash,
                          server.player(game.player).account());
    }
    static std::string logInWithName(TestGame& game, const std::string& name, const std::string& password) {
        const Value login = {
            {"login_account", name}, {"login_pwd", engine::md5(password)}, {"version", "1.0"}};
        const Value answer = game.ask("login_account", login, "login_response");
        // Set after a refused login as well, so the game may then have no valid player.
        game.player = answer["login_pid"].text();
        return answer["login_state"].text();
    }
    // Gives the game what a speaker needs, empties its messages and tells whether it hears its own
    // line. False means that the server has held the line back.
    bool speaks(TestGame& game) {
        game.give({{Count::level, chat_from_level}});
        server.player(game.player).database.run("INSERT INTO played VALUES (?, 5, 0)", game.player);
        game.hearAll();
        game.send("chat_send_world", {{"msg", serialize({{"tp", 10}, {"msg", "Hello"}})}});
        return game.hears("recv_msg_in_world");
    }
    static constexpr const char *right = "90005", *wrong = "90004", *refused = "90006";

    TestServer server{Settings{.most_connections = 100, .ground = TestServer::ground()}};

 private:
    // Declared after the server, so the games go before the server that they are connected to.
    std::deque<TestGame> games_;
};

TEST_F(Crowds, OfOneLineAreOneHoweverManyNetworksItHas) {
    giveName(player("Anna", "198.51.100.1"), "Anna");
    const auto network = [](int number) {
        std::array<char, 40> text;
        // Multiplying by 257 spreads the numbers over the fourth group without a repeat: 0 gives
        // 0, 1 gives 101 and 255 gives ffff. The first three groups stay the same, and by these
        // they are one line.
        std::snprintf(text.data(), text.size(), "2001:db8:7:%x::%x", number * 257 % 65536, number + 1);
        return std::string(text.data());
    };
    int guesses = 0, lines = 0;
    for (int i = 0; i < 256; ++i) {
        TestGame& one = player("one of many, number " + std::to_string(i), network(i));
        lines += speaks(one);
        // Only a guess that was really compared with the password counts here. After ten the
        // server refuses without looking.
        guesses += logInWithName(one, "Anna", "a guess") == wrong;
    }
    EXPECT_EQ(guesses, 10);
    EXPECT_EQ(lines, 30);
    // Next door, nobody waits for that.
    TestGame& anna = game("2001:db8:8::1");
    // The next line has shares of its own, and the guesses from elsewhere haven't locked Anna's
    // account.
    EXPECT_EQ(logInWithName(anna, "Anna", "secret"), right);
    EXPECT_TRUE(speaks(anna));
}

// One of them connects without end, guesses at passwords and founds one hospital after the other.
TEST_F(Crowds, OfASchoolPlayOnWhateverOneOfThemDoes) {
    for (const char* name : {"Anna", "Ben", "Clara"}) giveName(player(name, "198.51.100.1"), name);
    TestGame& bad = player("a bad one");
    Origin& school = server.running.world().online.at(std::stoll(bad.player)).origin;
    for (int i = 0; i < 40; ++i) bad.logIn("a false guest with the number " + std::to_string(i));
    // Takes until nothing is left. The clock stands still meanwhile, so nothing grows back and the
    // loop ends.
    while (school.take(Share::new_hospitals, server.running.world().now)) {
    }
    for (int account = 1000; account < 1030; ++account) {
        while (school.mayTry(account, server.running.world().now)) {
        }
    }
    const auto connectALot = [&] {
        // Together with the pupils these are 180 connections, more than the 100 that the server
        // holds.
        for (int i = 0; i < 5; ++i) game();
    };
    for (int i = 0; i < 30; ++i) {
        connectALot();
        EXPECT_TRUE(speaks(player("pupil " + std::to_string(i)))) << i;
    }
    for (const char* name : {"Anna", "Ben", "Clara"}) {
        TestGame& one = game();
        connectALot();
        // The answer has to be wrong and not refused: it shows that the tries used up on other
        // accounts haven't cost this one its own.
        EXPECT_EQ(logInWithName(one, name, "a typing error"), wrong);
        EXPECT_EQ(logInWithName(one, name, "secret"), right);
    }
}

// Nobody needs so many day and night.
TEST_F(Crowds, OfPlayersFoundOnlySoManyHospitals) {
    TestGame& first = player("the first one");
    Origin& home = server.running.world().online.at(std::stoll(first.player)).origin;
    while (home.take(Share::new_hospitals, server.running.world().now)) {
    }
    EXPECT_EQ(game().logIn("the long secret id of one too many")["login_state"], Value(refused));
    // This hospital exists already, so logging in takes nothing from the share of new ones.
    EXPECT_EQ(first.logIn("the long secret id of the first one")["login_state"], Value(right));
    // A minute gives back enough for one more hospital; player() checks the login itself.
    server.pass(60);
    player("somebody who came back later");
}

TEST_F(Crowds, OfStrangersGoFirstWhenTheServerIsFull) {
    TestGame& first = player("the first one", "198.51.100.1");
    // With the first player that makes 100 connections, as many as the server holds. None of these
    // 99 logs in, so one of them has to go for the late one.
    for (int i = 0; i < 99; ++i) game("203.0.113." + std::to_string(i));
    for (int second = 0; second < 10; ++second) server.pass(1);
    player("a late one", "198.51.100.2");
    EXPECT_EQ(first.record()["hl"], Value("1"));
}

// All have logged in, so that nobody is a stranger.
TEST_F(Crowds, GiveWayWhenTheServerIsFull) {
    TestGame& first = player("the first one", "198.51.100.1");
    const auto fill = [&](const std::string& crowd) {
        // 110 from one address are more than the server holds, so the crowd has to make room out
        // of its own number and not at the cost of the two who come from elsewhere.
        for (int i = 0; i < 110; ++i) player(crowd + std::to_string(i));
    };
    fill("a crowd");
    TestGame& late = player("a late one", "198.51.100.2");
    fill("another crowd");
    EXPECT_EQ(late.record()["hl"], Value("1"));
    EXPECT_EQ(first.record()["hl"], Value("1"));
}

// Whoever has a password waits for a turn, but not for the whole crowd's, and pays nothing for that.
TEST_F(Crowds, ThatSignUpKeepNobodyOut) {
    Aside aside;
    for (int house = 0; house < 20; ++house) {
        const std::string line = "house " + std::to_string(house);
        for (int i = 0; aside.hasRoom(line, 0); ++i) {
            // Stops the test if a house never gets full, since the loop would have no end
            // otherwise.
            ASSERT_LT(i, 200);
            aside.start(1, line, 0, [] {
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
                return Aside::Then([](Connection&) {});
            });
        }
    }
    EXPECT_TRUE(aside.hasRoom("somebody else's house", 0));
    // House 1 is full for those without an account, but account 17 still gets a turn there.
    EXPECT_TRUE(aside.hasRoom("house 1", 17)) << "an account of their own";
}

TEST_F(Crowds, HoldUpOnlyThemselves) {
    std::deque<TestGame*> crowd;
    for (int i = 0; i < 50; ++i) crowd.push_back(&player("one of a crowd, number " + std::to_string(i)));
    // One shares the crowd's address, the other doesn't. Neither may have to wait for the crowd.
    TestGame &neighbour = game(), &other = game("198.51.100.1");
    for (TestGame* const one : crowd) {
        for (int i = 0; i < 40; ++i) one->send("build_info");
    }
    // Lets the server take in the 2000 requests without any time passing, so that they are waiting
    // before the two ask.
    server.pass(0);
    const std::size_t before = server.running.answered();
    for (TestGame* const one : {&neighbour, &other}) one->ask("heartbeat", {}, "heartbeat_resp");
    // If requests were answered in the order in which they came, about 2000 would go before these
    // two.
    EXPECT_LT(server.running.answered() - before, 1000u) << "of two thousand";
}

}  // namespace
