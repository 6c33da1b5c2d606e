/*
 * Tests the timed stage matches of a hospital by sending a game's requests to a server and reading
 * both its answers and the stored counts. The usual path is to begin a stage, let the test clock
 * run, report cures or fees straight to the server, and end the stage with the time that the game
 * claims. What a test may expect depends on how time passes: in short beats with the game heard in
 * between, the challenge's clock runs on, while after a long silence it stands still. Tries,
 * tickets, gems and the day's patients are checked around the same steps.
 */
#include <algorithm>

#include "data/stages.h"
#include "server/contests.h"
#include "server/deeds.h"
#include "server/hospital.h"
#include "server/quota.h"
#include "server/records.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

using namespace server;

class Challenges : public testing::Test {
 protected:
    // What is given is added to what a new hospital has: the 50 gems make 100, which the test of
    // the costs counts on.
    Challenges() {
        game.logIn();
        game.give({{Count::level, 40}, {Count::gems, 50}, {Count::stage_tickets, 1}});
    }

    // Returns how many free tries are left after this one. The attempt tells one try from the next
    // when an end is told late; tests that don't need this leave it at 0.
    int begin(int stage, bool with_ticket = false, int attempt = 0) {
        Value request = {{"step", stage}, {"attempt", attempt}};
        if (with_ticket) request.set("tp", 2);
        return game.ask("begin_stage_match", request, "begin_stage_match_resp")["num"].whole();
    }
    // While the game says now and then that it is there.
    void pass(int seconds) {
        constexpr int beat = 15;
        // A silence of more than some seconds stops the challenge's clock, so a long time is cut
        // into beats: 38 seconds pass as 15, 15 and 8. Tests that want the silence call
        // server.pass themselves.
        for (; seconds > 0; seconds -= beat) {
            server.pass(std::min(beat, seconds));
            game.hearAll();
        }
    }
    enum { restart = 1, quit, won, failed };
    // The time is only what the game claims, and the server may answer with another. Step and time
    // go out as text, the code as a number.
    Value end(int stage, int code, int seconds = -1, int attempt = 0) {
        return game.ask("finish_stage",
                        {{"step", std::to_string(stage)},
                         {"time", std::to_string(seconds)},
                         {"restart", code},
                         {"attempt", attempt}},
                        "finish_stage_resp");
    }
    // The challenge is packed as text inside the answer, so it has to be unpacked a second time.
    // Without a running challenge the value doesn't exist.
    Value running() { return unserialize(game.ask("get_stage_info", {}, "get_stage_info_resp")["on"]); }
    // Everything that the goals of a stage ask for, without a patient lost.
    void play(const StageRow& stage) { play(stage, server.player(game.player)); }
    // Takes the player apart from the stage so that a test can hand in one whose deeds are dated
    // earlier than now.
    static void play(const StageRow& stage, const Player& player) {
        for (std::size_t goal = 0; goal < 2; ++goal) {
            const auto kind = static_cast<StageGoal>(stage.target.at(goal));
            if (kind == StageGoal::money) did(player, Deed::fee_earned, stage.num.at(goal));
            // Goals of other kinds need no report here. A money goal has been met by the line
            // above and leaves the loop here too.
            if (kind != StageGoal::cureNum && kind != StageGoal::cureRate && kind != StageGoal::cure)
                continue;
            const int disease = stage.patient_id.at(goal);
            // Reports are capped at 40 for a goal: one that asks for 12 gets 12, one with a larger
            // number gets 40.
            for (int patient = 0; patient < stage.num.at(goal) && patient < 40; ++patient)
                countForContest(player, PatientEvent::stage, {Deed::cured, disease, 1, ""});
        }
    }

    TestServer server;
    TestGame game{server};
    const StageRow& first = *StageRow::get(1);
};

TEST_F(Challenges, AreWonByWhatHappenedInThem) {
    EXPECT_EQ(begin(1), 3);
    pass(first.time[1] - 5);
    // A refused win doesn't end the challenge: the same one is won below without another begin.
    EXPECT_EQ(end(1, won, first.time[1] - 5)["result"], Value("false")) << "nobody was cured";
    play(first);
    pass(60);  // the connection was lost at that moment
    const Value answer = end(1, won, 1);
    EXPECT_EQ(answer["result"], Value("true"));
    // The clock is taken from the last cure, not from the end. Were time[1] 100, the cures would
    // come at 95 and the end at 155; the claim of 1 is raised to 94, one second below the cures.
    EXPECT_EQ(answer["time"].whole(), first.time[1] - 6) << "whatever the game's clock says";
    EXPECT_EQ(answer["stage"], Value("1"));
    EXPECT_GE(answer["rank"].whole(), 1);
    EXPECT_EQ(answer["stars"], Value("2"));
    EXPECT_EQ(end(1, won, first.time[1] - 5)["result"], Value("false")) << "twice";
}

// The day's own patients are away meanwhile: a win makes up for them each time. What it teaches beside that
// has grown with the hospital, but only once.
TEST_F(Challenges, AreWorthItForAGrownHospital) {
    // Plays the stage from begin to a win worth two stars, so that two calls differ in nothing but
    // the win that came before.
    const auto prize = [&] {
        begin(1);
        pass(first.time[1] - 5);
        play(first);
        const Value answer = end(1, won, first.time[1] - 5);
        return std::pair(answer["exp"].whole(), answer["coins"].whole());
    };
    const auto [learned, earned] = prize();
    const auto [learned_again, earned_again] = prize();
    EXPECT_GT(learned_again, 100 * first.reward[1]);
    EXPECT_GT(learned, learned_again * 3 / 2);
    EXPECT_GT(earned_again, 0);
    EXPECT_EQ(earned, earned_again);
    // Asks the table directly, as a fourth win: two stars against one, then three against two.
    // More stars have to pay more even when the first win's bonus is gone.
    constexpr int grown = 30, won_before = 3;
    for (const int stars : {2, 3}) {
        const auto fewer = first.prize(stars - 1, grown, won_before),
                   more = first.prize(stars, grown, won_before);
        EXPECT_GT(more.experience, fewer.experience) << stars << " stars, once more";
        EXPECT_GT(more.coins, fewer.coins) << stars << " stars, once more";
    }
}

// It stands still now and then, and so does its clock.
TEST_F(Challenges, AreWonInTimeWhenTheyAreSoOnASlowMachine) {
    begin(1);
    pass(first.time[0] + 60);
    play(first);
    // By the server's clock the win comes 60 seconds after time[0], by the game's 5 seconds before
    // it. It is accepted, but booked as time[0] itself, which is still worth one star.
    const Value answer = end(1, won, first.time[0] - 5);
    EXPECT_EQ(answer["time"].whole(), first.time[0]);
    EXPECT_EQ(answer["stars"], Value("1"));
}

TEST_F(Challenges, LeaveTheDaysPatientsAlone) {
    const Player player = server.player(game.player);
    const int left = patientsLeft(player);
    begin(1);
    lowerQuota(player, 1);
    // The patient taken off during the challenge isn't made up for later either: after the end,
    // taking off two leaves exactly two fewer.
    EXPECT_EQ(patientsLeft(player), left);
    end(1, quit);
    lowerQuota(player, 2);
    EXPECT_EQ(patientsLeft(player), left - 2);

    const int several = 20;
    // Uses up a great part of the day's patients at once, so that the twenty below would be too
    // many if they were counted as ordinary ones.
    EXPECT_TRUE(countPatients(player, 0, PatientFlowRow::of(40)->cap + PatientFlowRow::of(40)->max));
    begin(1);
    pass(200);
    EXPECT_TRUE(countPatients(player, 0, several)) << "they pay at the desk";
    end(1, quit);
    EXPECT_TRUE(countPatients(player, 0)) << "so does an ordinary patient afterwards";
}

// The times for them may change afterwards.
TEST_F(Challenges, KeepTheStarsThatWereWon) {
    const Player player = server.player(game.player);
    // The stored time alone is worth one star, but the deeds say that two were won. The answer has
    // to follow the deeds.
    player.database.run("INSERT INTO stage_best VALUES (?, 1, ?, 0)", player.id, first.time[0]);
    did(player, Deed::stage_won, 1, 1);
    did(player, Deed::stage_won_with_two_stars, 1, 1);
    EXPECT_EQ(unserialize(game.ask("get_stage_info", {}, "get_stage_info_resp")["stars"])[1], Value(2));
}

TEST_F(Challenges, AreOnTheMapAsAGrownHospitalsGoalsCountThem) {
    const Player player = server.player(game.player);
    putUpGrown(player, 30);
    const std::vector<int> won = subjectsOf(player, Deed::stage_won);
    // Without a won stage there would be no maximum to take below, and the loop would check
    // nothing.
    ASSERT_FALSE(won.empty());
    const Value told = game.ask("get_stage_info", {}, "get_stage_info_resp");
    EXPECT_EQ(told["step"].whole(), std::ranges::max(won));
    for (const int stage : won) {
        // Times and stars are told apart from each other, so the stars worked out from the time
        // must agree with those told for the same stage.
        const int stars = StageRow::get(stage)->starsFor(unserialize(told["tm"])[stage].whole());
        EXPECT_EQ(stars, unserialize(told["stars"])[stage].whole()) << stage;
    }
}

TEST_F(Challenges, CostATryATicketOrGems) {
    // Four tries a day are free, and the answers count down 3, 2, 1, 0.
    for (int left = 3; left >= 0; --left) {
        EXPECT_EQ(begin(1), left);
        end(1, failed);
    }
    // The free tries are gone, so this one takes the ticket and leaves the gems alone. The next
    // has no ticket and costs 15 gems: 100 become 85.
    begin(1, true);
    end(1, failed);
    EXPECT_EQ(held(server.player(game.player), Count::stage_tickets), 0);
    EXPECT_EQ(held(server.player(game.player), Count::gems), 100);
    begin(1);
    EXPECT_EQ(held(server.player(game.player), Count::gems), 85);
    begin(2);
    EXPECT_EQ(held(server.player(game.player), Count::gems), 85) << "the first isn't won";
    end(1, failed);
    server.pass(86400);
    game.give({{Count::stage_tickets, 1}});
    // The ticket is offered, but the new day's first free try is used instead, and the ticket
    // stays.
    EXPECT_EQ(begin(1, true), 3) << "the game doesn't know yet that the day is new";
    EXPECT_EQ(held(server.player(game.player), Count::stage_tickets), 1);
}

// Who begins anew pays for the next try before the last one has ended.
TEST_F(Challenges, CanBeginAnewBeforeTheyHaveEnded) {
    begin(1);
    play(first);
    begin(1);
    // This end belongs to the try before the second begin, so the new one goes on.
    EXPECT_EQ(end(1, restart)["result"], Value("true"));
    pass(60);
    EXPECT_EQ(end(1, won, 60)["result"], Value("false")) << "the last one's cures don't count";
    // The refused win has left the try running, so it can be quit once, and a second time there is
    // nothing to quit.
    EXPECT_EQ(end(1, quit)["result"], Value("true"));
    EXPECT_EQ(end(1, quit)["result"], Value("false"));
}

// Else it would begin whenever the player ends the last one, and the hospital's own patients wouldn't pay.
TEST_F(Challenges, GoOnWithTheNewAttemptWhereTheGameWasClosedBeforeItToldOfTheLastOnesEnd) {
    begin(1, false, 11);
    begin(1, false, 12);
    // No end is told for attempt 11. The game is silent and comes back on a new connection, where
    // attempt 12 must be the one that runs.
    server.pass(300);
    game.connect();
    game.logIn();
    EXPECT_EQ(running()["attempt"], Value(12));
    EXPECT_EQ(end(1, quit, -1, 12)["result"], Value("true"));
    EXPECT_FALSE(running().exists());
}

// The answer to an end may be lost with the connection: the game tells it once more.
TEST_F(Challenges, EndOnceHoweverOftenTheirEndIsTold) {
    begin(1, false, 11);
    pass(first.time[2] - 20);
    play(first);
    pass(15);
    const Value answer = end(1, won, first.time[2] - 25, 11);
    EXPECT_EQ(answer["time"].whole(), first.time[2] - 21) << "what it took, not what the game says";
    begin(1, false, 12);
    const auto coins = held(server.player(game.player), Count::money);
    // The repeated end of attempt 11 gets the first answer again. It pays no second prize and
    // leaves attempt 12 running.
    EXPECT_EQ(end(1, won, first.time[2] - 25, 11)["time"], answer["time"]);
    EXPECT_EQ(held(server.player(game.player), Count::money), coins);
    EXPECT_EQ(running()["attempt"], Value(12));
    // Attempt 13 was never begun, so its end finds nothing.
    EXPECT_EQ(end(1, failed, -1, 13)["result"], Value("false"));
}

TEST_F(Challenges, StandStillWhileTheConnectionIsLost) {
    begin(1);
    server.pass(20);
    EXPECT_EQ(running()["time"], Value(20));
    server.pass(40);
    game.connect();
    game.logIn();
    server.pass(5);
    // The clock goes on with the first question after the login, not with the login itself: the
    // five seconds before it are lost, the next five make 25.
    EXPECT_EQ(running()["time"], Value(20));
    server.pass(5);
    EXPECT_EQ(running()["time"], Value(25));
    // What a hung connection has held back may come in before the next one.
    server.pass(60);
    // What comes in now was sent 60 seconds ago. It must not pass for a sign of life at this
    // moment, or the lost minute would count and 25 would grow.
    game.late = 60;
    EXPECT_FALSE(game.hears("kick_by_other"));
    game.late = 0;
    game.connect();
    game.logIn();
    EXPECT_EQ(running()["time"], Value(25));
}

// A report may have been on its way for a while, or has waited for another connection.
TEST_F(Challenges, AreWonWhenTheLastPatientWasCuredNotWhenThatIsHeard) {
    // Builds the player by hand: the report is heard now, but its deeds are dated to the given
    // moment.
    const auto cureAllAt = [&](double when) {
        play(first, {server.running.world(), std::stoll(game.player), static_cast<std::int64_t>(server.now),
                     static_cast<std::int64_t>(when)});
    };
    begin(1);
    pass(first.time[0] - 20);
    server.pass(38);
    // Heard 18 seconds after time[0] has run out, but cured 20 seconds before that.
    cureAllAt(server.now - 38);
    EXPECT_EQ(end(1, won, first.time[0] - 20)["time"], Value(std::to_string(first.time[0] - 20)));

    begin(1);
    pass(first.time[0] - 50);
    const double lost = server.now;
    server.pass(600);
    game.connect();
    game.logIn();
    // The cures prove that the game went on for 30 seconds after it was last heard: time[0] - 50
    // becomes time[0] - 20. The other 570 seconds of silence don't count.
    cureAllAt(lost + 30);
    EXPECT_EQ(running()["time"], Value(first.time[0] - 20)) << "the game went on for a while";
    EXPECT_EQ(end(1, won, first.time[0] - 20)["result"], Value("true"));
}

TEST_F(Challenges, StandStillWhileTheDeviceSleeps) {
    const auto wakeAfter = [&](int slept) {
        const Value answer = game.ask("get_stage_info", {{"slept", slept}}, "get_stage_info_resp");
        return unserialize(answer["on"])["time"].whole();
    };
    begin(1);
    pass(30);
    server.pass(100);
    EXPECT_EQ(wakeAfter(100), 30);
    // No time has passed since the last answer, so there is nothing left to take off. The ten
    // seconds that follow count in full and make 40.
    EXPECT_EQ(wakeAfter(100), 30) << "nobody sleeps the same hour twice";
    pass(10);
    EXPECT_EQ(wakeAfter(0), 40);
}

// Gems end every wait in the hospital, but nobody comes any earlier for them.
TEST_F(Challenges, CountTheFeesOfThoseWhoCanHaveCome) {
    // Reports a thousand fees of 1 at a single moment and returns the challenge's money, which
    // grows with the time that has passed rather than with the reports.
    const auto earn = [&] {
        for (int fee = 0; fee < 1000; ++fee) did(server.player(game.player), Deed::fee_earned, 1);
        return running();
    };
    begin(1);
    const int at_once = earn()["money"].whole();
    EXPECT_LT(at_once, 20);
    pass(30);
    server.pass(100);
    EXPECT_GT(earn()["money"].whole(), 5 * at_once);
    // The fees show that the game was awake during the silent 100 seconds. If the claimed sleep
    // were still taken off, the clock would fall back to about 30.
    const Value answer = game.ask("get_stage_info", {{"slept", 100}}, "get_stage_info_resp");
    EXPECT_GT(unserialize(answer["on"])["time"].whole(), 100) << "whoever has slept has earned nothing";
}

TEST_F(Challenges, CountWhoeverHasAGhostTwiceButOneVisit) {
    begin(1);
    // Each report counts two cures for one visit, so two reports make four cures and two visits.
    for (int patient = 0; patient < 2; ++patient)
        countForContest(server.player(game.player), PatientEvent::stage, {Deed::cured, 0, 2, ""});
    EXPECT_EQ(running()["cured"], Value(4));
    EXPECT_EQ(running()["visits"], Value(2));
}

TEST_F(Challenges, PayTheNextTryOnlyOnce) {
    begin(1);
    // The second begin pays for a new try, 3 to 2. The third comes before any end was told and
    // finds that try already paid, so 2 stays.
    EXPECT_EQ(begin(1), 2);
    EXPECT_EQ(begin(1), 2);
}

// Whoever plays alone has the server inside the game.
TEST(Challenge, WaitsForAServerThatHasEnded) {
    // Stands before both servers, so that the folder outlives them and the second finds what the
    // first has left.
    const TemporaryFolder folder;
    const auto secondsIn = [](TestGame& game) {
        return unserialize(game.ask("get_stage_info", {}, "get_stage_info_resp")["on"])["time"].whole();
    };
    {
        TestServer server(folder.path);
        TestGame game(server);
        game.logIn();
        game.give({{Count::level, 40}});
        game.ask("begin_stage_match", {{"step", 1}}, "begin_stage_match_resp");
        server.pass(30);
        EXPECT_EQ(secondsIn(game), 30);
    }
    TestServer server(folder.path);
    server.pass(3600);
    TestGame game(server);
    game.logIn();
    server.pass(5);
    // Neither the hour without a game nor the seconds before the first question count. The second
    // of tolerance is for what is rounded when the challenge is stored and read again.
    EXPECT_NEAR(secondsIn(game), 30, 1);
}

}  // namespace
