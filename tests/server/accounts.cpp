/*
 * Tests who gets which hospital: guests known by an id, names with a password, and shop accounts
 * that take over the hospitals of a device. Every test has its own TestServer, joined by one or
 * more TestGames that send messages and compare the codes in the answers; `player` tells whose
 * hospital a game has entered. Coming back is played by a new TestGame with the same id or by
 * another login of the same one. Where time matters, server.pass() moves the server's clock by
 * hand.
 */
#include "engine/digest.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

const std::string id = "f3a9c2d47be85160", other_id = "0b1c8e6ad2f97435";

TEST(Accounts, AGuestComesBackToTheOwnHospital) {
    TestServer server;
    TestGame anna(server), ben(server);
    EXPECT_EQ(anna.wait("cypher_verify_resp")["state"], Value("1"));
    const Value first = anna.logIn(id);
    EXPECT_EQ(first["login_state"], Value("90005"));
    EXPECT_EQ(first["is_new"], Value(true));
    ben.logIn(other_id);
    EXPECT_NE(anna.player, ben.player);

    TestGame later(server);
    const Value second = later.logIn(id);
    EXPECT_EQ(second["is_new"], Value(false));
    EXPECT_EQ(second["level"], Value("1"));
    EXPECT_EQ(later.player, anna.player);
}

TEST(Accounts, TheSecondLoginPushesTheFirstOneOut) {
    TestServer server;
    TestGame first(server), second(server);
    first.logIn(id);
    second.logIn(id);
    first.wait("kick_by_other");
    while (!first.closed()) first.listen();
    EXPECT_TRUE(second.record()["hm"].exists());
}

TEST(Accounts, NamesNeedTheirPassword) {
    TestServer server;
    TestGame game(server);
    const std::string password = engine::md5("secret");
    const auto signUp = [&](const std::string& name) {
        return game
            .ask("signup", {{"account", name}, {"pwd", password}, {"email", "anna@example.org"}},
                 "signup_response")["signup_state"]
            .text();
    };
    const auto logIn = [&](const std::string& name, const std::string& pwd) {
        return game
            .ask("login_account", {{"login_account", name}, {"login_pwd", pwd}, {"version", "1.0"}},
                 "login_response")["login_state"]
            .text();
    };
    // Of the codes, 90002 is a name that was accepted and 90001 one that is taken, whether in
    // capitals or not. At the login, 90003 is an unknown name, 90004 a wrong password, 90005
    // success and 90006 a refusal of another kind.
    EXPECT_EQ(signUp("Anna"), "90002");
    EXPECT_EQ(signUp("ANNA"), "90001");
    EXPECT_EQ(logIn("Ben", password), "90003");
    EXPECT_EQ(logIn("Anna", engine::md5("guess")), "90004");
    // An older desktop game is told so, also one that didn't name its version yet.
    for (const Value& older : {Value(), Value("0.9")}) {
        const Value login = {{"login_account", "Anna"}, {"login_pwd", password}, {"version", older}};
        EXPECT_EQ(game.ask("login_account", login, "check_version_resp")["rs"], Value(false));
    }
    // Nobody gets in with the name alone.
    EXPECT_EQ(game.logIn("Anna")["login_state"], Value("90006"));
    EXPECT_FALSE(game.hears("home_main_info"));
    EXPECT_EQ(logIn("Anna", password), "90005");
    EXPECT_EQ(game.record()["hl"], Value("1"));
}

// A crowd that signs up fills no disk, and a name is kept all the same.
TEST(Accounts, WhoeverHasOnlyLookedInBeginsAnew) {
    TestServer server;
    // Signs up and logs in as Anna, then plays for so many minutes. The answer to the sign-up
    // isn't looked at: on later visits the name may exist already, and the login alone tells by
    // its pid which hospital she got.
    const auto visit = [&](int minutes) {
        TestGame game(server);
        const std::string password = engine::md5("secret");
        game.ask("signup", {{"account", "Anna"}, {"pwd", password}, {"email", "anna@example.org"}},
                 "signup_response");
        const Value login = game.ask("login_account",
                                     {{"login_account", "Anna"}, {"login_pwd", password}, {"version", "1.0"}},
                                     "login_response");
        for (int minute = 0; minute < minutes; ++minute) {
            server.pass(60);
            game.ask("refresh_time", {}, "refresh_time_resp");
        }
        return login["login_pid"].text();
    };
    const auto passDays = [&](const std::string& newcomer) {
        server.pass(4 * 86400);
        TestGame(server).logIn(newcomer);
    };
    // One minute of play doesn't keep the hospital over four days, so the next visit gets another
    // pid. Six minutes do, and the last visit finds the second one again.
    const std::string first = visit(1);
    passDays(id);
    const std::string second = visit(6);
    EXPECT_NE(second, first);
    passDays(other_id);
    EXPECT_EQ(visit(0), second);
}

TEST(Accounts, AnAccountTakesOverTheHospitalsOfItsDevice) {
    TestServer server;
    TestGame game(server);
    game.logIn(id);
    const std::string hospital = game.player;

    // The same device comes with an account of its shop.
    const Value login = {{"platform", 2}, {"id", other_id}, {"mac", id}, {"channel", "shop"}};
    // `mac` carries the id the guest has logged in with, which brings the old hospital into the
    // offer. The list counts from 1: first the hospital that is there, then an entry for a new
    // one.
    const Value offer = game.ask("login", login, "login_response");
    EXPECT_EQ(offer["login_state"], Value("90004"));
    const Value hospitals = unserialize(offer["account_list"]);
    ASSERT_EQ(hospitals.size(), 2u);
    EXPECT_EQ(hospitals[1]["pid"].text(), hospital);
    EXPECT_EQ(hospitals[2]["new_account"].integer(), 1);

    TestGame stranger(server);
    stranger.logIn("somebody else's id");
    EXPECT_EQ(stranger.ask("bind_account", {{"bind_id", hospital}}, "bind_account_resp")["ret"],
              Value(false));
    EXPECT_EQ(game.ask("bind_account", {{"bind_id", stranger.player}}, "bind_account_resp")["ret"],
              Value(false));

    // A new hospital beside the old one, and back to the old one.
    const Value bound = game.ask("bind_account", {{"bind_id", "0"}}, "bind_account_resp");
    EXPECT_EQ(bound["account"], Value(other_id));
    EXPECT_EQ(game.logIn(other_id)["login_state"], Value("90005"));
    EXPECT_NE(game.player, hospital);
    EXPECT_EQ(unserialize(game.ask("multi_account", {}, "resp_multi_account")["list"]).size(), 2u);
    const auto change = [&](const std::string& wanted) {
        return game.ask("exchange_account", {{"wanted", wanted}}, "resp_exchange_account")["ret"].integer();
    };
    // 0 means that the change was made, but the game enters the other hospital only when it logs
    // in again.
    EXPECT_NE(change(stranger.player), 0);
    EXPECT_EQ(change(hospital), 0);
    game.logIn(other_id);
    EXPECT_EQ(game.player, hospital);
}

// A class begins to play at once, and one of them has forgotten the password.
TEST(Accounts, EveryLoginIsAnswered) {
    TestServer server;
    const std::string password = engine::md5("secret");
    TestGame first(server);
    first.ask("signup", {{"account", "Anna"}, {"pwd", password}, {"email", "anna@example.org"}},
              "signup_response");
    // A deque builds its games in place and doesn't move them as it grows at its end. Thirty
    // logins are sent before the first answer is waited for, so the server has a crowd before it.
    std::deque<TestGame> crowd;
    for (int i = 0; i < 30; ++i)
        crowd.emplace_back(server).send(
            "login_account", {{"login_account", "nobody"}, {"login_pwd", password}, {"version", "1.0"}});
    for (TestGame& game : crowd) EXPECT_EQ(game.wait("login_response")["login_state"], Value("90003"));

    const auto tryIt = [&](TestGame& game, const std::string& pwd) {
        return game.ask("login_account", {{"login_account", "anna"}, {"login_pwd", pwd}, {"version", "1.0"}},
                        "login_response");
    };
    std::string state = "90004";
    int guesses = 0;
    // Eleven guesses come from eleven games, so the count can't belong to a connection. Ten wrong
    // ones are answered with 90004; the eleventh, made with `guesses` at 10, gets 90006, and the
    // step of the loop then makes it 11. The right password is refused as well until a minute has
    // passed.
    for (; state == "90004" && guesses < 100; ++guesses)
        state = tryIt(crowd[guesses % 30], engine::md5(std::to_string(guesses)))["login_state"].text();
    EXPECT_EQ(state, "90006");
    EXPECT_EQ(guesses, 11);
    EXPECT_EQ(tryIt(first, password)["login_state"], Value("90006"));
    server.pass(60);
    EXPECT_EQ(tryIt(first, password)["login_state"], Value("90005"));
}

TEST(Accounts, HaveAnEndToTheirHospitals) {
    TestServer server;
    TestGame game(server), elsewhere(server);
    game.logIn(id);
    const auto logIn = [](TestGame& game, const std::string& account) {
        return game.ask("login", {{"platform", 2}, {"id", account}, {"mac", id}, {"channel", "shop"}},
                        "login_response");
    };
    const auto bind = [](TestGame& game) {
        return game.ask("bind_account", {{"bind_id", "0"}}, "bind_account_resp")["ret"].boolean();
    };
    // The guest's hospital is the first. Each round comes with another account of the same device
    // and binds a new hospital, so nine rounds lead from 1 to 10 and the next one fails.
    int hospitals = 1;
    while (logIn(game, "an account with the number " + std::to_string(hospitals))["login_state"] ==
               Value("90004") &&
           bind(game))
        ++hospitals;
    EXPECT_EQ(hospitals, 10);
    EXPECT_EQ(unserialize(logIn(game, other_id)["account_list"]).size(), 10u) << "no new one is offered";
    // Another device has bound the account meanwhile.
    const std::string own = game.player;
    // Both games have now logged in with this account before anything was bound to it. The first
    // binding settles it, so the same request fails the second time.
    logIn(elsewhere, other_id);
    const auto take = [&](TestGame& game) {
        return game.ask("bind_account", {{"bind_id", own}}, "bind_account_resp")["ret"].boolean();
    };
    EXPECT_TRUE(take(elsewhere));
    EXPECT_FALSE(take(elsewhere));
}

// Whoever has played for a while finds it again, however long it takes.
TEST(Newcomers, LeaveNothingWhenTheyOnlyLookIn) {
    TestServer server;
    const auto comes = [&](const std::string& id) {
        TestGame game(server);
        game.logIn(id);
        return game.player;
    };
    const std::string idle = comes("somebody who only looks");
    std::string played;
    {
        // Of these guests, `other` is the one who plays on. Starting over, being visited and
        // praised, or owning two hospitals must not count as playing. The block ends their
        // connections before the days pass.
        TestGame game(server);
        game.logIn("somebody who starts over");
        game.ask("reset_game", {}, "reset_game_resp");
        TestGame other(server);
        other.logIn("somebody who plays");
        played = other.player;
        for (int minute = 0; minute < 5; ++minute) {
            server.pass(60);
            other.ask("refresh_time", {}, "refresh_time_resp");
        }
        other.visit(idle);
        other.ask("set_person_saygood", {}, "set_person_saygood_resp");
        TestGame greedy(server);
        greedy.logIn("somebody with two hospitals");
        greedy.ask("login", {{"platform", 2}, {"id", other_id}, {"mac", "somebody with two hospitals"}},
                   "login_response");
        EXPECT_EQ(greedy.ask("bind_account", {{"bind_id", "0"}}, "bind_account_resp")["ret"], Value(true));
    }
    server.pass(3600);
    EXPECT_EQ(comes("somebody who only looks"), idle);
    server.pass(4 * 86400);
    comes("somebody new, with a long id");
    EXPECT_NE(comes("somebody who only looks"), idle);
    EXPECT_EQ(comes("somebody who plays"), played);
    // Left are the one who played, the newcomer and the new hospital of the one who only looked.
    // That of the one who started over and the two of the greedy guest are gone.
    EXPECT_EQ(server.running.world().database.first<int>("SELECT count(*) FROM hospital"), 3);
}

}  // namespace
