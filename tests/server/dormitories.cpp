/*
 * Plays dormitories through a test server: they are opened and enlarged for gems, staff lies down
 * and gets up, and the time between becomes experience, energy and morale. A sleep may be reported
 * late, with the time at which it began, so much here checks how far back the server believes such
 * a report. The fixture gives each test a player with two members of staff of the same kind. The
 * last two tests use no fixture, because they end one server and start another on the same folder.
 */
#include <string>
#include <vector>

#include "data/dormitories.h"
#include "data/growth_prices.h"
#include "data/staff_rules.h"
#include "net/report_number.h"
#include "server/staff.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

using server::Count;

class Dormitories : public testing::Test {
 protected:
    Dormitories() {
        game.logIn();
        hire(11000);
        hire(11000);
    }

    // The new member is told of without a request, and its id is added at the end, so staff[0] is
    // the first one hired.
    void hire(int kind) {
        game.give({{server::item(kind), 1}});
        staff.push_back(game.wait("get_recruit_resp")["id"].text());
    }
    std::string open(int number) {
        return game.ask("unlock_dorm", {{"dorm_index", number}}, "unlock_dorm_resp")["ret"].text();
    }
    std::string addRoom(int number) {
        return game.ask("unlock_dorm_room", {{"dorm_index", number}}, "unlock_dorm_room_resp")["ret"].text();
    }
    // A way of 1 lies down and -1 gets up, in dormitory 1. The report says when it happened; left
    // empty, it gives the server no earlier time.
    Value bed(TestGame& who, int way, int number, const std::string& member, const Value& report = {}) {
        return who.ask(
            "update_dorm_info",
            {{"tp", way}, {"dorm_index", 1}, {"pos", number}, {"role_id", member}, {"report", report}},
            "update_dorm_info_resp");
    }
    Value rooms() { return unserialize(game.ask("get_dorm_info", {}, "get_dorm_info_resp")["rt"]); }

    TestServer server;
    TestGame game{server};
    std::vector<std::string> staff;
};

TEST_F(Dormitories, OpenAndGrowForGems) {
    EXPECT_EQ(open(1), "0") << "nobody starts with so many gems";
    // Enough for the dormitory and three more rooms, so a refusal on the way isn't for want of
    // gems.
    game.give({{Count::gems, dormitory_price + 3 * dormitory_room_price}});
    EXPECT_EQ(open(1), "1");
    EXPECT_EQ(open(1), "-1") << "it is open";
    EXPECT_EQ(open(4), "-1");
    EXPECT_EQ(addRoom(2), "0") << "it is closed";
    for (int i = 0; i < 3; ++i) EXPECT_EQ(addRoom(1), "1");
    // Pays for a fourth room, which leaves the full house as the reason for the refusal.
    game.give({{Count::gems, dormitory_room_price}});
    EXPECT_EQ(addRoom(1), "0") << "there is no room for more";
    EXPECT_EQ(rooms()["1"]["len"].integer(), most_dormitory_rooms);
}

TEST_F(Dormitories, StaffLearnsInItsSleep) {
    game.give({{Count::gems, dormitory_price}});
    open(1);
    EXPECT_EQ(bed(game, 1, 5, staff[0])["ret"], Value("-1")) << "the third room isn't there yet";
    EXPECT_EQ(bed(game, 1, 2, staff[0])["ret"], Value("1"));
    EXPECT_EQ(bed(game, 1, 2, staff[1])["ret"], Value("-1")) << "somebody lies there";
    EXPECT_EQ(bed(game, 1, 3, staff[0])["ret"], Value("-1")) << "nobody sleeps twice";

    // Another player can't wake the sleeper, who is found in the same bed an hour later.
    TestGame thief(server);
    thief.logIn("the id of somebody else");
    EXPECT_EQ(bed(thief, -1, 2, staff[0])["ret"], Value("-1"));

    server.pass(3600);
    const Value sleeper = rooms()["1"]["member_lst"]["2"];
    EXPECT_EQ(sleeper["role_id"].text(), staff[0]);
    EXPECT_GE(sleeper["reset_time"].integer(), 3600);
    const Value up = bed(game, -1, 2, staff[0]);
    EXPECT_EQ(up["add_exp"].integer(), restExperience(3600, 1));
    EXPECT_GT(up["add_exp"].integer(), 0);
    // A second report of getting up is refused, so an hour's sleep is paid once.
    EXPECT_EQ(bed(game, -1, 2, staff[0])["ret"], Value("-1")) << "it is up already";
}

// The connection may be lost before the game tells how whoever has just got up feels.
TEST_F(Dormitories, StaffIsRestedAsSoonAsItGetsUp) {
    game.give({{Count::gems, dormitory_price}});
    open(1);
    // Energy 3 and morale 90 are what the server knows before the sleep. A minute in bed must make
    // them 13 and 100.
    game.send("member_values", {{"r_t", Value::list({{{"mem_id", staff[0]}, {"a1", 3}, {"a3", 90}}})}});
    bed(game, 1, 1, staff[0]);
    server.pass(60);
    bed(game, -1, 1, staff[0]);
    // Looks into the server's own records, because the game has sent no new values since.
    const auto member = findMember(server.player(game.player), staff[0]);
    EXPECT_EQ((std::pair{member->energy, member->morale}), (std::pair{13, 100}));
}

// The connection was lost as it lay down.
TEST_F(Dormitories, ASleepCountsFromItsBeginning) {
    game.give({{Count::gems, dormitory_price}});
    open(1);
    const auto lost = static_cast<std::int64_t>(server.now);
    server.pass(3600);
    // The sleep is reported an hour late and dated five seconds after the connection was lost.
    // That leaves 3595 seconds, where counting from the arrival of the report would give about
    // none.
    EXPECT_EQ(bed(game, 1, 2, staff[0], (lost + 5) * 1000)["ret"], Value("1"));
    EXPECT_GE(rooms()["1"]["member_lst"]["2"]["reset_time"].integer(), 3500);
}

// A game that lies tells of it only when the night is over, and then again and again.
TEST_F(Dormitories, NobodySleepsTheSameNightTwiceOrInABedThatSomebodyElseHad) {
    game.give({{Count::gems, dormitory_price}});
    open(1);
    const auto lost = static_cast<std::int64_t>(server.now);
    server.pass(8 * 3600);
    std::vector<bool> learned;
    for (const std::string& member : {staff[0], staff[0], staff[1]}) {
        // Each report gets a number of its own, 0, 1 or 2 above the same second, so none can be
        // dropped as a mere repetition. The server has to see from the times that the night is
        // used up.
        bed(game, 1, 1, member, (lost + 5) * 1000 + std::ssize(learned));
        learned.push_back(bed(game, -1, 1, member)["add_exp"].integer() > 0);
    }
    // The first sleep counts. The second covers a night that this member has already slept, and
    // the third one in which the bed was somebody else's.
    EXPECT_EQ(learned, (std::vector{true, false, false}));
}

TEST_F(Dormitories, TwoOfAKindSwapTheirStars) {
    // Fetched anew for each use, so that what is read is the state after the latest request.
    const auto player = [&] { return server.player(game.player); };
    const auto swap = [&](const std::string& one, const std::string& other) {
        return game.ask("change_exp", {{"mid", one}, {"t_mid", other}}, "changeExp_resp")["ret"].text();
    };
    learnAnew(player(), *findMember(player(), staff[0]), {12, 34});
    learnAnew(player(), *findMember(player(), staff[1]), {9, 5});
    game.give({{Count::gems, 42}});
    // The gems are there but the level isn't, and nothing may be swapped yet.
    EXPECT_EQ(swap(staff[0], staff[1]), "-1") << "it is too early";
    game.give({{Count::level, 29}});
    EXPECT_EQ(swap(staff[0], staff[0]), "-1");
    // Read right before the swap, so that nothing but its price lies between the two readings.
    const auto before = held(player(), Count::gems);
    EXPECT_EQ(swap(staff[0], staff[1]), "1");
    EXPECT_EQ(held(player(), Count::gems), before - 42);
    const auto one = findMember(player(), staff[0]), other = findMember(player(), staff[1]);
    // Star and experience go over together: 12 and 34 for 9 and 5.
    EXPECT_EQ((std::pair{one->star, one->experience}), (std::pair{9, std::int64_t{5}}));
    EXPECT_EQ((std::pair{other->star, other->experience}), (std::pair{12, std::int64_t{34}}));
    // Equal stars still cost one gem, and a third argument of 80 brings that down to nothing.
    EXPECT_EQ(swapPrice(5, 5), 1);
    EXPECT_EQ(swapPrice(5, 5, 80), 0);
}

// What the game remembers when it closes: who went to bed, and the server's time in seconds. The
// server itself hasn't been told.
struct Evening {
    std::string member;
    std::int64_t date = 0;
};

// Somebody may go to bed, and the player closes the game.
Evening closeInTheEvening(TestServer& server) {
    // Lives as long as this function, so returning closes the connection as a player does who
    // leaves.
    TestGame game(server);
    game.logIn();
    game.give({{Count::gems, dormitory_price}, {server::item(11000), 1}});
    const std::string member = game.wait("get_recruit_resp")["id"].text();
    game.ask("unlock_dorm", {{"dorm_index", 1}}, "unlock_dorm_resp");
    server.pass(30);
    game.hearAll();
    return {member, static_cast<std::int64_t>(server.now)};
}

// How long they have slept by the next start: only then does the server hear of it.
int sleptSince(const Evening& evening, TestServer& server) {
    // Logs in the same way as in the evening and is therefore the same player, with the same staff
    // and dormitory.
    TestGame game(server);
    game.logIn();
    game.send("update_dorm_info", {{"tp", 1},
                                   {"dorm_index", 1},
                                   {"pos", 1},
                                   {"role_id", evening.member},
                                   {"report", evening.date * reports_in_a_second}});
    const Value rooms = unserialize(game.ask("get_dorm_info", {}, "get_dorm_info_resp")["rt"]);
    return rooms["1"]["member_lst"]["1"]["reset_time"].whole();
}

constexpr int night = 12 * 3600;

// Whoever plays alone has the server inside the game. It ends with the game.
TEST(Dormitory, CountsANightThroughWhichItsServerRested) {
    // Outlives both servers, as the second has to find in it what the first has stored.
    const TemporaryFolder folder;
    Evening evening;
    {
        TestServer server(folder.path);
        evening = closeInTheEvening(server);
    }
    TestServer server(folder.path);
    server.pass(night);
    // A minute either way leaves room for the seconds spent on logging in and closing.
    EXPECT_NEAR(sleptSince(evening, server), night, 60);
}

// Hours after the player had gone.
TEST(Dormitory, CountsANightInWhichItsServerWasStartedAnew) {
    const TemporaryFolder folder;
    Evening evening;
    {
        TestServer server(folder.path);
        evening = closeInTheEvening(server);
        // It hears that the game has gone, and a moment later nobody is there any more.
        for (const int seconds : {1, night / 2}) server.pass(seconds);
    }
    // The first server is gone by now, so whatever it noted about its last hours has to come from
    // the folder.
    TestServer server(folder.path);
    server.pass(night);
    EXPECT_NEAR(sleptSince(evening, server), night, 60);
}

}  // namespace
