/*
 * Starts servers with a chosen number of neighbours, hospitals that have no game behind them, and
 * checks how they live. The tests find them in the database, let time pass, and look either
 * through a client that visits or at the server's own records. Growth is caught up with when a
 * client refreshes, so a test has to ask for that after moving the clock. The last test needs no
 * server and checks the table from which neighbours get their names and faces.
 */
#include "server/neighbours.h"

#include <algorithm>
#include <set>

#include "data/dirty_words.h"
#include "data/hospital_name.h"
#include "data/neighbours.h"
#include "server/deeds.h"
#include "server/records.h"
#include "server/rooms.h"
#include "server/staff.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

using server::Count;
using server::Deed;

// With a data folder, a later server on the same folder finds the neighbours of the earlier one.
server::Settings withNeighbours(int number, const std::filesystem::path& data = {}) {
    server::Settings settings;
    settings.data = data;
    settings.ground = TestServer::ground();
    settings.kept_hospitals = server::keptIn(GAME_RESOURCES);
    settings.neighbours = number;
    return settings;
}

// In the order of their numbers, so front() is the one that stays longest when a server wants
// fewer.
std::vector<server::PlayerId> neighboursOf(TestServer& server) {
    return server.running.world().database.all<server::PlayerId>(
        "SELECT player FROM neighbour ORDER BY number");
}

TEST(Neighbours, GrowByThemselves) {
    TestServer server(withNeighbours(1));
    TestGame anna(server);
    anna.logIn();
    const server::PlayerId id = neighboursOf(server).front();
    // These read the database anew at each call, so they can be compared before and after.
    const auto level = [&] { return held(server::Player(server.running.world(), id), Count::level); };
    const auto likes = [&] { return times({server.running.world(), id}, Deed::like_received); };
    const auto level_before = level(), likes_before = likes();
    anna.visit(std::to_string(id));
    // Adds one like of Anna's own, which is why the growth below has to bring more than
    // likes_before + 1.
    EXPECT_TRUE(anna.ask("set_person_saygood", {}, "set_person_saygood_resp")["result"].boolean());
    const auto contribution = [&] {
        return held(server::Player(server.running.world(), id), Count::union_contribution);
    };
    // Gives the neighbour something to lose: growing must not eat up its contribution.
    exchange({server.running.world(), id}, {{Count::union_contribution, 5000}}, server::Reason::none);
    const auto contribution_before = contribution();

    // Not while somebody is looking.
    server.pass(100 * seconds_a_day);
    anna.ask("refresh_time", {}, "refresh_time_resp");
    EXPECT_EQ(level(), level_before);
    // Going home ends the visit. The hundred days that have already passed count from the next
    // refresh.
    anna.visit(anna.player);
    anna.ask("refresh_time", {}, "refresh_time_resp");
    EXPECT_GT(level(), level_before);
    EXPECT_GT(likes(), likes_before + 1);
    EXPECT_GE(contribution(), contribution_before);
    EXPECT_FALSE(server::roomsOf({server.running.world(), id}).empty());
    EXPECT_FALSE(server::staffOf({server.running.world(), id}).empty());
}

TEST(Neighbours, LookAfterTheirDevices) {
    TestServer server(withNeighbours(1));
    TestGame anna(server);
    anna.logIn();
    server.pass(5 * seconds_a_day);
    anna.visit(std::to_string(neighboursOf(server).front()));
    const Value devices = unserialize(anna.ask("get_person_device", {}, "get_person_device_resp")["rs"]);
    // An empty list would let the loop pass without looking at a device.
    ASSERT_GT(devices.size(), 0u);
    for (const auto& [id, device] : devices) EXPECT_EQ(device["state"].bytes(), "0") << device["tp"].bytes();
}

// Whatever somebody was building when these hospitals were kept is finished.
TEST(Neighbours, AreWorthWhatTheRankingsSay) {
    struct Ranked {
        server::PlayerId player;
        std::int64_t score;
    };
    TestServer server(withNeighbours(60));
    server.pass(seconds_a_day / 2);
    server::World& world = server.running.world();
    const auto all = world.database.all<Ranked>("SELECT player, value FROM ranked WHERE kind = 1");
    EXPECT_FALSE(all.empty());
    // The stored score must equal the one measured now, or a hospital would move in the ranking
    // without having done anything.
    for (const Ranked& one : all)
        EXPECT_EQ(one.score, measured(server::Player(world, one.player), server::Standing::score));
}

TEST(Neighbours, VisitNoHospitalBeforeItWasThere) {
    TestServer server(withNeighbours(12));
    TestGame anna(server);
    anna.logIn();
    anna.ask("build_create", {{"tp", "99"}, {"x", "20"}, {"y", "30"}, {"dr", "f"}, {"z", "90"}},
             "build_create_resp");
    const auto visits = unserialize(anna.ask("get_person_guest", {}, "get_person_guest_resp")["rs"])["visit"];
    ASSERT_GT(visits.size(), 0u);
    // The server has just started, so a visit dated more than 100 seconds back would be older than
    // Anna's hospital.
    for (const auto& [place, visit] : visits)
        EXPECT_GE(unserialize(visit)["time"].integer(), server.running.world().now - 100);
}

TEST(Neighbours, StayOrLeaveWithTheServersSettings) {
    const TemporaryFolder folder;
    // The server ends when this returns, so what the next start finds comes from the folder alone.
    const auto start = [&](int number) {
        TestServer server(withNeighbours(number, folder.path));
        return neighboursOf(server);
    };
    const auto first = start(3);
    ASSERT_EQ(first.size(), 3u);
    EXPECT_EQ(start(3), first);
    {
        TestServer server(withNeighbours(3, folder.path));
        // Puts the first and third neighbour into a table that is about players. With room for
        // one, the third must not be kept because it is named there.
        server.running.world().database.run("INSERT INTO unwanted_writer VALUES (?, ?)", first[0], first[2]);
    }
    EXPECT_EQ(start(1), std::vector{first.front()}) << "nobody stays for having been shut out";
    EXPECT_TRUE(start(0).empty());
}

TEST(Neighbours, HaveNamesOfTheirOwnThatPlayersCouldHave) {
    TestServer::protocol();
    std::set<std::string_view> names;
    std::set<int> faces;
    for (const auto& row : NeighbourRow::all()) {
        EXPECT_EQ(hospitalNameLength(row.name), NameLength::fits) << row.name;
        EXPECT_FALSE(filterDirtyWords(row.name).found) << row.name;
        // insert tells by second whether the value was new, so a name or face used twice fails
        // here.
        EXPECT_TRUE(names.insert(row.name).second && faces.insert(row.face).second) << row.name;
    }
}

}  // namespace
