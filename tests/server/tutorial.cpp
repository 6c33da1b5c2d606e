#include "server/deeds.h"
#include "server/staff.h"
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

// Whoever comes back can always reach the first cure.
TEST(Tutorial, BeginsAgainForWhoeverIsStuck) {
    using server::Count;
    constexpr int doctor = 11000, nurse = 21000;
    const struct {
        const char* what;
        std::vector<server::Change> changes;
        int doctors, nurses;
        bool begins_again;
    } cases[] = {
        {"no money", {{Count::money, -39600}, {Count::gems, -50}}, 0, 0, true},
        {"gems do", {{Count::money, -20000}}, 1, 0, false},
        {"only doctors, and no place for a nurse", {}, 11, 0, true},
        {"everybody is there", {{Count::money, -21000}, {Count::gems, -50}}, 9, 2, false},
        {"somebody was cured", {{Count::money, -39600}, {Count::patients_cured, 1}}, 11, 0, false},
    };
    TestServer server;
    for (const auto& now : cases) {
        TestGame game(server);
        const std::string id = std::string("the long id of ") + now.what;
        game.logIn(id);
        game.record();
        const auto player = server.player(game.player);
        game.give(now.changes);
        for (int i = 0; i < now.doctors; ++i) addMember(player, *EmployeeRow::get(doctor + i));
        for (int i = 0; i < now.nurses; ++i) addMember(player, *EmployeeRow::get(nurse + i));
        const auto before = game.record()["hm"];
        TestGame later(server);
        const Value login = later.logIn(id);
        EXPECT_EQ(later.record()["hm"], now.begins_again ? Value("40000") : before) << now.what;
        EXPECT_EQ(staffSize(player), now.begins_again ? 0 : now.doctors + now.nurses) << now.what;
        const Value letters = later.ask("get_sys_reward_lst", {}, "get_sys_reward_lst_resp")["rt"];
        EXPECT_EQ(letters.text() != "[]", now.begins_again) << now.what << letters.text();
        // Else the game would forget this one with its next start.
        EXPECT_EQ(TestGame(server).logIn(id)["begun"], login["begun"]) << now.what;
    }
}

// Later on nobody loses what they have reached.
TEST(Tutorial, HelpsUpWhoCantPayForACureAnyMore) {
    using server::Count;
    constexpr int doctor = 11000, nurse = 21000;
    TestServer server;
    TestGame game(server);
    game.logIn();
    const auto player = server.player(game.player);
    // What there is a minute after the player has spent all but this.
    const auto coinsAfter = [&](std::int64_t left) {
        game.give({{Count::money, left - held(player, Count::money)}});
        game.ask("refresh_time", {}, "refresh_time_resp");
        return held(player, Count::money);
    };
    EXPECT_EQ(coinsAfter(500), 500) << "a new hospital begins again";
    game.give({{Count::level, 1}});
    EXPECT_EQ(coinsAfter(500), 27000) << "three rooms, a doctor and a nurse";
    EXPECT_EQ(coinsAfter(500), 500) << "only once a day";
    server.pass(86400);
    addMember(player, *EmployeeRow::get(doctor));
    addMember(player, *EmployeeRow::get(nurse));
    EXPECT_EQ(coinsAfter(30000), 30000);
    EXPECT_EQ(coinsAfter(500), 19000);
    // Yesterday's bill takes none of it.
    did(player, server::Deed::fee_earned, 100'000);
    server.pass(86400);
    EXPECT_EQ(coinsAfter(500), 19000);
    // Nobody pulls down their desk to have a large one paid.
    player.database.run("UPDATE bill SET debt = 5000000");
    server.pass(86400);
    EXPECT_EQ(coinsAfter(500), 19000);
    player.database.run("UPDATE bill SET debt = 0");
    // A desk from one of the shops is as good as the first.
    constexpr int carousel_desk = 95;
    player.database.run("INSERT INTO room (player, type, stored) VALUES (?, ?, 1)", player.id, carousel_desk);
    server.pass(86400);
    EXPECT_EQ(coinsAfter(500), 16000);
    // Who has nobody left finds some at once who work for that. By then nobody with one star looks for work.
    game.give({{Count::level, 18}});
    player.database.run("DELETE FROM member WHERE player = ?", player.id);
    server.pass(86400);
    EXPECT_EQ(coinsAfter(500), 37600);
    const Value lists = game.ask("get_recruitlist", {}, "get_recruitlist_resp");
    for (const char* const list : {"d_rt", "n_rt"}) {
        int cheap = 0;
        for (const auto& [place, kind] : unserialize(lists[list]))
            cheap += EmployeeRow::get(kind.whole())->salary <= 10800;
        EXPECT_GE(cheap, 2) << list;
    }
}

}  // namespace
