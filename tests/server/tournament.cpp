/*
 * Checks the tournament, where a player opens doors one after the other and treats patients behind
 * each until its time or its patients run out. The fixture prepares what a cure needs, a finished
 * pharmacy with a nurse in it, on a day when a match is on. Tests open a door, report patients
 * with tournament_result and then read the score or the record from competion_info. Many of them
 * are about time: a report carries the moment at which it happened, and the server has to judge it
 * by that, by the end of the round and by what a room could have done until then.
 */
#include "data/tournament.h"

#include <algorithm>
#include <set>
#include <string>

#include "data/patients.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "server/accounts.h"
#include "server/deeds.h"
#include "server/hospital.h"
#include "server/neighbours.h"
#include "server/staff.h"
#include "server/transfers.h"
#include "server/union.h"
#include "test_server.h"

namespace {

using namespace server;

constexpr int flu = 200006;

class Tournament : public testing::Test {
 protected:
    // One hour after midnight UTC on a Saturday, when a match is running.
    static constexpr double saturday = 1'700'265'600 + 3600;
    static constexpr int seconds_for_a_cure = 30;

    Tournament() {
        server.pass(saturday - server.now);
        game.logIn();
        game.give({{Count::level, 40}, {Count::gems, 100}});
        pharmacy = game.ask("build_create", {{"tp", "200"}, {"x", "30"}, {"y", "22"}, {"dr", "f"}},
                            "build_create_resp")["id"]
                       .text();
        // A room can't be used while it is being built, so the nurse moves in after that.
        server.pass(RoomTypeRow::get(200)->build_cd);
        addMember(server.player(game.player), *EmployeeRow::get(21000));
        nurse = game.wait("get_recruit_resp")["id"].text();
        game.send("member_place_update", {{"mem_id", nurse}, {"room_id", pharmacy}});
        game.hearAll();
    }

    // More than a look: the first request enters the player among the fighters, and the record of
    // a door that has ended is handed out once and then gone.
    Value state() { return unserialize(game.ask("competion_info", {}, "competion_info_resp")["rt"]); }
    Value open(int door) {
        return game.ask("competion_accept_quest", {{"pos", door}}, "competion_accept_quest_resp")["ret"];
    }
    // The room, the nurse and the disease are named only for a cure, as the server needs them to
    // judge whether there was time for it.
    void goHome(bool cured) {
        // Whatever the game says, each is one.
        Value report = {{"action", cured ? "s" : "f"}, {"num", 2}};
        if (cured) {
            report.set("bid", pharmacy);
            report.set("t_id", nurse);
            report.set("m", flu);
        }
        game.send("tournament_result", report);
    }
    void cure(int patients) {
        for (int patient = 0; patient < patients; ++patient) {
            // Cures count only if the room had time for them, so the clock moves before each
            // report. Twenty of them take 600 seconds.
            server.pass(seconds_for_a_cure);
            goHome(true);
        }
        game.hearAll();
    }

    TestServer server;
    TestGame game{server};
    std::string pharmacy, nurse;
};

TEST_F(Tournament, CountsTheBestTryBehindEachDoor) {
    EXPECT_EQ(open(2), Value("-1")) << "the first one comes first";
    EXPECT_EQ(open(1), Value("1"));
    EXPECT_EQ(open(1), Value("-1"));
    EXPECT_EQ(game.ask("begin_stage_match", {{"step", 1}}, "begin_stage_match_resp")["result"],
              Value("false"));
    cure(20);
    // Only ten minutes have gone by and the round still runs, so it can't be finished yet.
    EXPECT_EQ(game.ask("finish_competion_quest", {}, "finish_competion_quest_resp")["ret"], Value("-1"));
    server.pass(1200);
    game.send("finish_competion_quest");
    std::vector<std::string> order;
    for (const auto& [name, fields] : game.hearAll()) {
        if (name.find("competion") != name.npos) order.push_back(name);
    }
    // The game must hear of the new state before the answer to its request, so the order is
    // checked and not just the presence.
    EXPECT_EQ(order, (std::vector<std::string>{"competion_info_resp", "finish_competion_quest_resp"}))
        << "its patients would go on coming";
    const int first = state()["competion_info"]["score"].whole();
    EXPECT_EQ(first, 200);
    EXPECT_EQ(open(1), Value("-1"));
    // A door that has been played stays shut until a retry is asked for. Just then can it be
    // opened again.
    EXPECT_EQ(game.ask("competion_retry", {{"pos", 1}}, "competion_retry_resp")["ret"], Value("1"));
    EXPECT_EQ(open(1), Value("1"));
    cure(5);
    const auto played = times(server.player(game.player), Deed::tournament_quest_done);
    const auto leave = [this] {
        return game.ask("cancle_competion_quest", {}, "cancle_competion_quest_resp")["ret"];
    };
    EXPECT_EQ(leave(), Value("1"));
    EXPECT_EQ(leave(), Value("1")) << "it had ended by itself";
    // Five cures are fewer than the twenty before, and the round was given up besides: the better
    // score has to stay.
    EXPECT_EQ(state()["competion_info"]["score"], Value(first));
    EXPECT_EQ(times(server.player(game.player), Deed::tournament_quest_done), played) << "it was left";
}

TEST_F(Tournament, CountsCuresForWhichThereWasTheTime) {
    server.pass(3600);
    open(1);
    // Time for one cure. Ten are then reported at once, and an eleventh names no room at all:
    // eleven patients are counted, but one cure.
    server.pass(seconds_for_a_cure);
    for (int patient = 0; patient < 10; ++patient) goHome(true);
    game.send("tournament_result", {{"action", "s"}, {"num", 1}});
    game.hearAll();
    EXPECT_EQ(state()["quest_info"]["accept"], Value(11));
    EXPECT_EQ(state()["quest_info"]["cure"], Value(1)) << "what a room could have done before isn't saved up";
}

// Nobody else comes meanwhile: an evening behind the doors would else bring the hospital nowhere.
TEST_F(Tournament, TeachesTheHospital) {
    const auto experience = [this] { return held(server.player(game.player), Count::experience); };
    const auto before = experience();
    open(1);
    // Somebody who leaves uncured brings no experience, unlike the cure that follows.
    goHome(false);
    game.hearAll();
    EXPECT_EQ(experience(), before);
    cure(1);
    EXPECT_GT(experience(), before);
}

// The game sends everybody away when it hears that the door is open: until then they are treated.
TEST_F(Tournament, LetsTreatmentsEndAsADoorOpens) {
    server.pass(3600);
    open(1);
    // An ordinary patient is reported after the door opened but before the game has read that it
    // did, so the cure still counts.
    game.send("role_event", {{"action", "s"}, {"bid", pharmacy}, {"t_id", nurse}, {"m", flu}});
    game.hearAll();
    EXPECT_EQ(times(server.player(game.player), Deed::cured), 1);
}

// They stay when a door opens. Whom the server didn't let go would come again with the next start.
TEST_F(Tournament, LetsThoseOfTheUnionBeCuredMeanwhile) {
    const Player player = server.player(game.player);
    const auto kind = std::ranges::find(PatientRow::all(), flu, &PatientRow::disease)->id;
    foundUnion(player, "Night Owls", {}, {1, 1, 1});
    // Takes in exactly one patient from the union. The same cure is then reported twice, and the
    // second report has nobody left to count for.
    takeIn(player, {.id = 1, .sender = player.id, .patient_kind = kind});
    open(1);
    for (int report = 0; report < 2; ++report)
        game.send("role_event", {{"action", "s"},
                                 {"bid", pharmacy},
                                 {"t_id", nurse},
                                 {"m", flu},
                                 {"model", kind},
                                 {"event", static_cast<int>(PatientEvent::transferred)}});
    game.hearAll();
    EXPECT_EQ(times(server.player(game.player), Deed::cured_of_others), 1);
    EXPECT_EQ(times(server.player(game.player), Deed::cured), 1) << "nobody else needs no time";
}

TEST_F(Tournament, EndsARoundWithItsLastPatient) {
    open(1);
    server.pass(100);
    // A round takes in 100 patients at most. The last one ends it although most of its time is
    // left.
    for (int patient = 0; patient < 100; ++patient) goHome(false);
    game.hearAll();
    EXPECT_FALSE(state()["quest_info"]["q_id"].exists());
    EXPECT_EQ(times(server.player(game.player), Deed::tournament_quest_done), 1);
}

// The last report of a round may come in when its time is up.
TEST_F(Tournament, CountsWhoWasCuredInTime) {
    open(1);
    game.hearAll();
    const auto ends = state()["quest_info"]["end_time"].integer();
    // Reports a cure that happened at the given second. Reports are in thousandths, hence the
    // factor.
    const auto cureAt = [&](std::int64_t second) {
        game.send("tournament_result", {{"action", "s"},
                                        {"num", 1},
                                        {"bid", pharmacy},
                                        {"t_id", nurse},
                                        {"m", flu},
                                        {"report", second * 1000}});
    };
    // The round is over by now, but nobody has asked to finish it, so late reports can still come
    // in. The one from a second before the end counts and the one from a second after doesn't.
    server.pass(1203);
    cureAt(ends - 1);
    cureAt(ends + 1);
    game.hearAll();
    game.send("finish_competion_quest");
    Value record;
    for (const auto& [name, fields] : game.hearAll()) {
        if (name == "competion_info_resp") record = unserialize(fields["rt"])["quest_record"];
    }
    EXPECT_EQ(record["accept"], Value(1));
    EXPECT_EQ(record["cure"], Value(1));
}

// What comes in at once was done one after the other.
TEST_F(Tournament, CountsNobodyWhomARoomHadNoTimeFor) {
    open(1);
    game.hearAll();
    const auto begun = static_cast<std::int64_t>(server.now);
    // In 170 seconds a room could do five cures of 30 seconds. The reports all say that they
    // happened within two seconds of the start, though, and that is what has to limit them.
    server.pass(170);
    for (int patient = 0; patient < 20; ++patient)
        game.send("tournament_result", {{"action", "s"},
                                        {"num", 1},
                                        {"bid", pharmacy},
                                        {"t_id", nurse},
                                        {"m", flu},
                                        {"report", (begun + 2) * 1000 + patient}});
    game.hearAll();
    EXPECT_LE(state()["quest_info"]["cure"].whole(), 2);
}

// Whoever looked at the tournament while the connection hung was still playing.
TEST_F(Tournament, CountsWhoWasCuredWhileTheConnectionHung) {
    open(1);
    const auto ends = state()["quest_info"]["end_time"].integer();
    // Goes to 40 seconds before the end of the round. The 90 seconds below then lead to 50 seconds
    // after it.
    server.pass(static_cast<double>(ends) - server.now - 40);
    game.hearAll();
    server.pass(90);
    // Holds for the next two messages, which are sent as by a client whose connection hung. Asking
    // for the state must not settle the round before the cure from five seconds before its end is
    // counted.
    game.late = 60;
    game.send("competion_info");
    game.send("tournament_result", {{"action", "s"},
                                    {"num", 1},
                                    {"bid", pharmacy},
                                    {"t_id", nurse},
                                    {"m", flu},
                                    {"report", (ends - 5) * 1000}});
    game.late = 0;
    game.send("finish_competion_quest");
    game.hearAll();
    EXPECT_GT(state()["competion_info"]["score"].whole(), 0);
}

// No door stays open for longer than the match, and what was done in time is heard before it is settled.
TEST_F(Tournament, EndsItsRoundsWithTheMatch) {
    const auto ends = state()["match_info"]["end_time"].integer();
    server.pass(static_cast<double>(ends) - server.now - 60);
    open(1);
    game.hearAll();
    // A door opened a minute before the match ends gets that minute and not its full time.
    EXPECT_EQ(state()["quest_info"]["end_time"], Value(ends));
    // Three seconds past the end: no new try may begin, but a cure from the last second is still
    // accepted.
    server.pass(63);
    EXPECT_EQ(game.ask("competion_retry", {{"pos", 2}}, "competion_retry_resp")["ret"], Value("-1"));
    game.send("tournament_result", {{"action", "s"},
                                    {"num", 1},
                                    {"bid", pharmacy},
                                    {"t_id", nurse},
                                    {"m", flu},
                                    {"report", (ends - 1) * 1000}});
    game.hearAll();
    server.pass(60);
    game.send("competion_info");
    EXPECT_EQ(game.wait("competion_reward_resp")["title_reward"].text().empty(), false);
}

TEST_F(Tournament, OpensItsDoorsToWhoeverReachesItsLevel) {
    TestGame young(server);
    young.logIn("somebody who is young");
    young.give({{Count::level, 18}});
    young.hearAll();
    // The level given before makes it 19, and this experience leads to 20. The tournament's state
    // must then come unasked.
    young.give({{Count::experience, HospitalLevelRow::get(19)->exp}});
    const Value told = unserialize(young.wait("competion_info_resp")["rt"]);
    EXPECT_EQ(told["competion_info"]["step"], Value(1));
}

TEST_F(Tournament, ShowsNewcomersWhatCanBeWonBetweenMatches) {
    // Three days after the Saturday no match is on, and the rewards still have to be listed.
    server.pass(3 * 86400);
    TestGame newcomer(server);
    newcomer.logIn("somebody who is new");
    newcomer.give({{Count::level, 20}});
    const Value told = unserialize(newcomer.ask("competion_info", {}, "competion_info_resp")["rt"]);
    EXPECT_EQ(told["match_info"]["open"], Value("0"));
    EXPECT_EQ(told["competion_info"]["reward_lst"][2].size(), 3u);
}

TEST_F(Tournament, TellsHowADoorEndedWithTheMatch) {
    open(1);
    cure(20);
    server.pass(2 * 86400);
    EXPECT_EQ(state()["quest_record"]["cure"], Value(20));
    // The first look has told it, so the second finds nothing.
    EXPECT_FALSE(state()["quest_record"].exists());
}

TEST_F(Tournament, BeginsAnewForWhoeverLeftADoorOpen) {
    open(1);
    cure(20);
    // A week later the next match is on, while the door of the last one was never closed. The
    // score has to start from 0 and not from those 20 cures.
    server.pass(7 * 86400);
    game.send("competion_between_matches");
    game.send("cancle_competion_quest");
    game.hearAll();
    EXPECT_EQ(state()["competion_info"]["score"], Value(0));
}

// A crowd of them would else keep everybody away whom one has to beat.
TEST_F(Tournament, FindsRivalsBesideWhoeverOnlyLooksOn) {
    // Enters the player among the fighters, as the rows below are copied from that entry.
    state();
    auto& world = server.running.world();
    // Adds enough copies, each under a new player, to fill the group together with the player.
    // None of them has fought.
    for (int idle = 1; idle < tournament::places_in_a_group; ++idle)
        world.database.run(
            "INSERT INTO tournament_fighter SELECT ?, begins, team, tier, last_tier, level"
            " FROM tournament_fighter WHERE player = ?",
            newPlayer(world), game.player);
    world.database.run("INSERT INTO neighbour VALUES (1, ?, 0, 20)", newPlayer(world));
    // The 0u makes the sum unsigned, so that it can be compared with a size.
    EXPECT_EQ(state()["rank_info"].size(), 0u + tournament::places_in_a_group + 1u);
}

// The tier goes by the place among them: nobody finds another one because they have grown.
TEST_F(Tournament, KeepsItsRivals) {
    auto& world = server.running.world();
    for (int number = 1; number <= 60; ++number) {
        const PlayerId id = newPlayer(world);
        exchange({world, id}, {{Count::level, 20 + number}}, Reason::granted);
        world.database.run("INSERT INTO neighbour VALUES (?, ?, 0, ?)", number, id, 20 + number);
    }
    const auto rivals = [&] {
        // A set of ids, so a change of places among the same rivals makes no difference.
        std::set<std::string> all;
        const Value now = state();
        for (const auto& [place, one] : now["rank_info"]) all.insert(one["pid"].text());
        return all;
    };
    const auto before = rivals();
    EXPECT_EQ(before.size(), 0u + tournament::places_in_a_group);
    // Its hospital stays one of the smallest.
    EXPECT_FALSE(before.contains(std::to_string(*neighbour(world, 28))));
    // Twenty more levels would suggest other rivals if they were chosen anew.
    game.give({{Count::level, 20}});
    EXPECT_EQ(rivals(), before);
}

TEST_F(Tournament, PaysAndMovesWhoeverHasFought) {
    EXPECT_EQ(state()["rank_info"].size(), 0u + 1u) << "a server without neighbours";
    open(1);
    cure(20);
    // By now the match is over, and the next request settles it: the reward comes with that one
    // and must not come again with the one after.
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
