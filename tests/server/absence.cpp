/*
 * Tests what a player earns while the game is closed: how it is reckoned, offered, doubled for
 * gems and paid. The fixture keeps one server and one game; away() closes the connection, lets the
 * server's clock run and logs in again, after which waiting() asks for the offer, makeDouble()
 * pays for twice as much and take() collects it. held() looks into the server itself to see what
 * these messages did. An offer that wasn't doubled goes on waiting until it is taken.
 */
#include "data/absence.h"

#include <algorithm>
#include <set>
#include <string>

#include "data/rooms.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/rooms.h"
#include "test_server.h"

using server::Count;

namespace {

constexpr double hour = 3600;

class AbsenceTest : public testing::Test {
 protected:
    explicit AbsenceTest() {
        server.running.world().first_level = 20;
        game.logIn();
    }

    // The request and its answers come before the close, so that they aren't cut off by it. The
    // two rounds of no seconds let the server notice the closed socket while its clock stands
    // still; the time that follows then passes with nobody connected.
    void away(double seconds) {
        // A game that starts asks for a present.
        game.send("get_baits");
        game.hearAll();
        game.socket.close();
        for (int round = 0; round < 2; ++round) server.pass(0);
        server.pass(seconds);
        game.connect();
        game.logIn();
    }

    // What waits for whoever has just come back, or nothing.
    Value waiting() {
        game.send("offline");
        return game.hears("offline_resp") ? game.wait("offline_resp") : Value();
    }
    bool take() { return game.ask("offline_reward", Value::table(), "offline_reward_resp")["ret"].boolean(); }
    bool makeDouble() {
        return game.ask("use_gem", {{"tp", 6}, {"num", "1"}}, "use_gem_resp")["rs"].boolean();
    }
    std::int64_t held(Count count) { return server::held(server.player(game.player), count); }

    TestServer server;
    TestGame game{server};
};

// Their game may keep silent about everything else.
TEST_F(AbsenceTest, WhoeverIsPaidIsThere) {
    game.send("get_baits");
    game.hearAll();
    // 96 rounds of 300 seconds make 8 hours, as long as a night in the other tests. The game sends
    // nothing meanwhile; the fee noted in each round counts as being there, so nothing waits after
    // the new login.
    for (int minutes = 0; minutes < 480; minutes += 5) {
        server.pass(300);
        did(server.player(game.player), server::Deed::fee_earned, 1);
    }
    game.connect();
    game.logIn();
    EXPECT_FALSE(waiting().exists());
}

TEST_F(AbsenceTest, WhatANightHasEarnedIsReckonedOnceAndTakenOnce) {
    EXPECT_FALSE(waiting().exists()) << "a new player was never away";
    constexpr int cure_many = 59101;
    const auto player = server.player(game.player);
    // The quest starts from the number of cures so far, so the patients of the night have to meet
    // it; its `state` is asked for below.
    player.database.run("INSERT OR REPLACE INTO quest (player, id, before, told) VALUES (?, ?, ?, 0)",
                        player.id, cure_many, times(player, server::Deed::cured));
    away(8 * hour);
    const Value first = waiting();
    EXPECT_NEAR(first["time"].number(), 8 * hour, 120);
    const Earnings earned = Earnings::of(unserialize(first["rt"]));
    EXPECT_GT(earned.money, 1000);
    EXPECT_LT(earned.money, 1e6);
    EXPECT_GT(earned.cured, earned.came / 2);
    EXPECT_EQ(game.ask("get_questsystem_info", Value::table(), "get_questsystem_info_resp")["state"],
              Value(true))
        << "the quest has come on as well";

    game.connect();
    game.logIn();
    EXPECT_EQ(waiting()["rt"], first["rt"]) << "a lost connection changes nothing";

    const auto money = held(Count::money);
    EXPECT_TRUE(take());
    // A new level brings a gift.
    const auto richer = held(Count::money);
    EXPECT_GE(richer, money + earned.money);
    EXPECT_FALSE(take());
    EXPECT_FALSE(makeDouble());
    EXPECT_EQ(held(Count::money), richer);
    EXPECT_FALSE(waiting().exists());
}

TEST_F(AbsenceTest, SomeMinutesAtMidnightMakeNoBillCheaper) {
    constexpr std::int64_t fees = 10'000'000, coins = 100'000'000;
    // Walks up to the last ten minutes of a day, sets the purse to exactly 100,000,000 and returns
    // how much is missing after the absence. The fee in each step keeps the way there from being
    // an absence itself. At most 600 seconds are left then, so 900 seconds away reach across
    // midnight.
    const auto billAfter = [&](double seconds) {
        while (server.player(game.player).secondsToNextDay() > 600) {
            server.pass(300);
            did(server.player(game.player), server::Deed::fee_earned, 1);
            game.ask("refresh_time", Value::table(), "refresh_time_resp");
        }
        did(server.player(game.player), server::Deed::fee_earned, fees);
        game.give({{Count::money, coins - held(Count::money)}});
        away(seconds);
        game.ask("refresh_time", Value::table(), "refresh_time_resp");
        return coins - held(Count::money);
    };
    billAfter(900);  // the first one is free
    EXPECT_GE(billAfter(900), fees * 15 / 100);
    take();
    EXPECT_LT(billAfter(8 * hour), fees * 15 / 100)
        << "whoever slept pays half of what the night has brought";
    EXPECT_GE(billAfter(900), fees * 15 / 100) << "that still waits, but was another night";
}

TEST_F(AbsenceTest, OnlyWhoPaysGetsItTwice) {
    away(8 * hour);
    const int price = doublingPrice(
        patientsDuring({0, waiting()["time"].integer(), static_cast<int>(held(Count::level)), 9999}), 20);
    // Whatever the player holds, this leaves one gem less than the price. The single gem given
    // later makes it exact, so none is left after the doubling.
    game.give({{Count::gems, price - 1 - held(Count::gems)}});
    EXPECT_FALSE(makeDouble());
    EXPECT_FALSE(waiting()["gem"].boolean());
    game.give({{Count::gems, 1}});
    EXPECT_TRUE(makeDouble());
    EXPECT_EQ(held(Count::gems), 0);
    game.give({{Count::gems, 2 * price}});
    EXPECT_FALSE(makeDouble()) << "once is enough";
    EXPECT_EQ(held(Count::gems), 2 * price);
    const Value paid = waiting();
    EXPECT_TRUE(paid["gem"].boolean());

    // `rt` still names the simple sum after the doubling, hence the factor 2 below.
    const auto earned = Earnings::of(unserialize(paid["rt"]));
    const auto money = held(Count::money);
    EXPECT_TRUE(take());
    EXPECT_GE(held(Count::money), money + 2 * earned.money);
}

TEST_F(AbsenceTest, NothingComesOfAShortOneNorOfAClosedHospital) {
    away(9 * 60);
    EXPECT_FALSE(waiting().exists());
    // Asked without a mode, the server tells the present one; with one, it sets it and answers
    // with the new value.
    EXPECT_EQ(game.ask("offline_mode", Value::table(), "offline_mode_resp")["mode"], Value("1"));
    EXPECT_EQ(game.ask("offline_mode", {{"mode", "0"}}, "offline_mode_resp")["mode"], Value("0"));
    away(8 * hour);
    EXPECT_FALSE(waiting().exists());
    game.ask("offline_mode", {{"mode", "1"}}, "offline_mode_resp");
    away(8 * hour);
    EXPECT_TRUE(waiting().exists());

    // What is left lying is still there the next time.
    away(8 * hour);
    const Value both = waiting();
    EXPECT_GT(both["time"].number(), 15 * hour);
    const auto money = held(Count::money);
    EXPECT_TRUE(take());
    EXPECT_GE(held(Count::money), money + Earnings::of(unserialize(both["rt"])).money);
}

TEST_F(AbsenceTest, WhoeverRestedHasRested) {
    const auto hire = [&] {
        game.give({{server::item(11000), 1}});
        return game.wait("get_recruit_resp")["id"].text();
    };
    const std::string rests = hire(), works = hire();
    const auto rooms = server::roomsOf(server.player(game.player));
    const std::string room = std::to_string(std::ranges::find(rooms, rest_room, &server::Room::type)->id);
    game.send("member_place_update", {{"mem_id", rests}, {"room_id", room}});
    // Both start with the same values, so the room has to explain why one reaches 100 and the
    // other stays at 12.
    game.send("member_values", {{"r_t", Value::list({{{"mem_id", rests}, {"a1", 12}, {"a3", 34}},
                                                     {{"mem_id", works}, {"a1", 12}, {"a3", 34}}})}});
    away(8 * hour);
    const Value staff = unserialize(game.ask("get_memberlist", Value::table(), "get_memberlist_resp")["rt"]);
    EXPECT_GE(staff[rests]["a1"].integer(), 100);
    EXPECT_GE(staff[rests]["a3"].integer(), 100);
    EXPECT_EQ(staff[works]["a1"].integer(), 12);
}

// Whoever knew what a length brings would stay away for just as long, again and again.
TEST_F(AbsenceTest, LeavesItToChanceWhatIsFound) {
    std::set<std::string> earned;
    for (int time = 0; time < 10; ++time) {
        away(1200);
        earned.insert(waiting()["rt"].text());
        EXPECT_TRUE(take());
    }
    EXPECT_GT(earned.size(), 5u);
}

TEST_F(AbsenceTest, NothingIsDoubledTwice) {
    away(8 * hour);
    game.give({{Count::gems, 1000}});
    EXPECT_TRUE(makeDouble());
    const auto earned = Earnings::of(unserialize(waiting()["rt"]));
    const auto money = held(Count::money);
    // Nobody took it, and another night has passed.
    away(8 * hour);
    // No take() stands between: the doubled sum of the first night has been paid by itself when
    // the second one is over, and the new offer starts undoubled.
    EXPECT_GE(held(Count::money), money + 2 * earned.money) << "it was paid for";
    EXPECT_FALSE(waiting()["gem"].boolean());
    EXPECT_TRUE(makeDouble());
    EXPECT_TRUE(take());
}

}  // namespace
