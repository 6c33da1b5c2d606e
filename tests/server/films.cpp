/*
 * Watches advertising films as a player would and claims what they bring. A reward takes three
 * steps: get_ad reports the start, prepare() asks for the reward once enough time has passed, and
 * take() fetches it. The last test spends the tickets in the shop.
 */
#include "data/films.h"

#include "server/staff.h"
#include "test_server.h"

namespace {

using server::Count;

class FilmsTest : public testing::Test {
 protected:
    FilmsTest() { game.logIn(); }

    server::Player player() { return server.player(game.player); }
    static Value numbered(Film film) { return {{"pos", static_cast<int>(film)}}; }
    // The heartbeat is answered after get_ad, so the server knows of the start before the clock
    // moves on. Fewer seconds than film_seconds make a film that was broken off.
    bool watch(Film film, int seconds = film_seconds) {
        game.send("get_ad");
        game.ask("heartbeat", Value::table(), "heartbeat_resp");
        server.pass(seconds);
        return prepare(film);
    }
    bool prepare(Film film) {
        // Success shows in ret being there at all, whatever its value. take() reads its answer in
        // the same way.
        return game.ask("ad_prepare_reward", numbered(film), "resp_ad_prepare_reward")["ret"].exists();
    }
    bool take(Film film) {
        return game.ask("ad_gain_reward", numbered(film), "resp_ad_gain_reward")["ret"].exists();
    }
    std::string trade(int good) {
        return game.ask("ad_to_sundry", {{"id", good}}, "resp_ad_to_sundry")["ret"].text();
    }

    TestServer server;
    TestGame game{server};
};

TEST_F(FilmsTest, OnlyWhoHasSeenAFilmIsPaidAndOnlyOnce) {
    EXPECT_FALSE(prepare(Film::gems)) << "none has begun";
    EXPECT_FALSE(watch(Film::gems, 1));
    EXPECT_FALSE(take(Film::gems));
    // Noted before the film, to show that prepare() leaves the gems alone and that one comes with
    // take().
    const auto gems = held(player(), Count::gems);
    EXPECT_TRUE(watch(Film::gems));
    EXPECT_FALSE(prepare(Film::tickets)) << "one film for two rewards";
    EXPECT_EQ(held(player(), Count::gems), gems) << "it waits for the player";
    EXPECT_TRUE(take(Film::gems));
    EXPECT_FALSE(take(Film::gems));
    EXPECT_EQ(held(player(), Count::gems), gems + 1);
}

TEST_F(FilmsTest, AFilmMayBeginLaterForTheServerThanForThePlayer) {
    const auto hearOfStart = [&](int late) {
        // The time of the start is reported in milliseconds, late seconds before the server's
        // present time.
        game.send("get_ad", {{"report", (static_cast<std::int64_t>(server.now) - late) * 1000}});
        game.ask("heartbeat", Value::table(), "heartbeat_resp");
    };
    hearOfStart(4);
    // Four seconds had gone by when the start was reported, so film_seconds - 4 more complete the
    // film.
    server.pass(film_seconds - 4);
    EXPECT_TRUE(prepare(Film::tickets));
    server.pass(60);
    hearOfStart(40);
    EXPECT_TRUE(prepare(Film::gems)) << "the connection was lost until both could be told";
    server.pass(1);
    // The reported start is 100 seconds back, and so before that of the film just rewarded. The
    // two would overlap, and the second is refused.
    hearOfStart(100);
    EXPECT_FALSE(prepare(Film::tickets)) << "nobody sees two films at once";
}

TEST_F(FilmsTest, ADayHasItsNumberAndTheNextGameFindsTheReward) {
    for (int film = 1; film <= filmsADay(Film::tickets); ++film) {
        EXPECT_TRUE(watch(Film::tickets));
        // The last reward of the day is prepared but not fetched, so that it is still waiting when
        // the next game logs in.
        if (film < filmsADay(Film::tickets)) take(Film::tickets);
    }
    TestGame next(server);
    next.logIn();
    next.send("ad_sundry_info");
    // The waiting reward is announced again without a new film, and taking it brings the tickets
    // to 6.
    EXPECT_EQ(next.wait("resp_ad_prepare_reward")["pos"], Value("1"));
    EXPECT_EQ(next.wait("resp_ad_sundry_info")["possundry"], Value("6"));
    EXPECT_EQ(next.ask("ad_gain_reward", numbered(Film::tickets), "resp_ad_gain_reward")["ret"], Value("1"));
    EXPECT_EQ(held(player(), Count::ad_tickets), 6);
    // Back in the first game, the day's number still holds for the player. It takes a whole day
    // until another film counts.
    game.connect();
    game.logIn();
    EXPECT_FALSE(watch(Film::tickets));
    server.pass(seconds_a_day);
    EXPECT_TRUE(watch(Film::tickets));
}

TEST_F(FilmsTest, TheShopTradesWhatItShows) {
    constexpr int boots = 8, fine_boots = 12, doctor = 3, sunflower = 15, vouchers = 2;
    // The codes that ad_to_sundry answers with, as trade() returns them.
    constexpr const char *done = "0", *not_possible = "1", *no_more_today = "6";
    EXPECT_EQ(trade(boots), not_possible) << "without a ticket";
    game.give({{Count::ad_tickets, 400}});
    EXPECT_EQ(trade(boots), done);
    EXPECT_EQ(trade(boots), done);
    EXPECT_EQ(trade(boots), no_more_today);
    EXPECT_EQ(trade(fine_boots), not_possible) << "for grown hospitals";
    EXPECT_EQ(trade(99), not_possible);
    EXPECT_EQ(trade(sunflower), done);
    EXPECT_EQ(trade(doctor), done);
    EXPECT_TRUE(employs(player(), 50009));
    EXPECT_EQ(trade(doctor), not_possible) << "comes once";
    // Fills the stage tickets up to their limit, so the vouchers are refused although there are
    // enough tickets to pay.
    game.give({{Count::stage_tickets, 10}});
    EXPECT_EQ(trade(vouchers), not_possible) << "ten are all that one can carry";
    // Two pairs of boots at 3 each, and 20 and 80 for the sunflower and the doctor, leave 294. The
    // refused trades cost nothing.
    EXPECT_EQ(held(player(), Count::ad_tickets), 400 - 3 - 3 - 20 - 80);
}

}  // namespace
