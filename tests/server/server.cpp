/*
 * Runs the server through trouble from outside the game: kills, clocks that jump, full or damaged
 * disks, maintenance, and connections that are silent, greedy or send garbage. Many tests start a
 * TestServer, connect TestGames to it, cause the trouble and then ask for a record or log in
 * again, where known values show that nothing was lost. The tests of time call the clock functions
 * directly with made-up times. A folder belongs to one running server, so a test has to end the
 * first before it opens the folder again.
 */
#include <sys/resource.h>

#include <algorithm>
#include <csignal>
#include <fstream>

#include "fuzz.h"
#include "killed.h"
#include "log_lines.h"
#include "server/even_time.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

// Overwrites the first page of a table or an index, as a bad disk does.
void spoil(const std::filesystem::path& file, const std::string& name) {
    // The name is looked up in a copy, so that the file itself isn't opened as a database. The
    // copy stays beside it, and copying onto an existing file throws, so this works once for a
    // file.
    std::filesystem::copy(file, file.string() + ".copy");
    const auto page = server::Database(file.string() + ".copy")
                          .first<int>("SELECT rootpage FROM sqlite_schema WHERE name = ?", name)
                          .value();
    // Pages count from 1 and are taken to have 4096 bytes, so page 5 starts at byte 16384. Opening
    // for reading and writing keeps the rest of the file, which opening for writing alone would
    // empty.
    std::fstream(file, std::ios::in | std::ios::out).seekp((page - 1) * 4096) << std::string(4096, 'x');
}

TEST(Server, WhatWasAnsweredOutlivesIt) {
    TemporaryFolder folder, copy;
    std::string hospital, money;
    {
        TestServer server(folder.path);
        TestGame game(server);
        game.logIn();
        hospital = game.player;
        game.ask("recruit_gold", {}, "recruit_gold_resp");
        // As it lies on the disk when the process is killed now.
        std::filesystem::copy(folder.path, copy.path, std::filesystem::copy_options::recursive);
        EXPECT_THROW(TestServer second(folder.path), server::DatabaseError);
        server.pass(30);
    }
    EXPECT_EQ(TestServer(folder.path).running.livedUntil(), 1'700'000'030);
    for (const auto& left : {folder.path, copy.path}) {
        TestServer server(left);
        TestGame game(server);
        game.logIn();
        EXPECT_EQ(game.player, hospital);
        // A new hospital has 50 and the recruit costs 20, so 30 shows that the answered request
        // was stored, in the copy too.
        EXPECT_EQ(game.record()["hg"], Value("30"));
    }
}

TEST(Server, OutlivesBeingKilled) {
    const TemporaryFolder folder;
    TestServer::protocol();
    // The settings of a hospital, 49 in turn.
    const auto speed = [](int number) { return std::to_string(1 + number % 7); };
    const auto rest = [](int number) { return std::to_string(1 + number / 7 % 7); };
    std::string hospital;
    int answered = 0;
    for (int time = 0; time < kills(); ++time) {
        const int safe = killedDuring(
            [&](const auto& report) {
                // Every other time it is killed while it starts.
                const bool starts = time % 2 == 0;
                if (starts) report(0);
                TestServer server(folder.path);
                TestGame game(server);
                game.logIn();
                if (!starts) report(0);
                // This has no end of its own and goes on until the kill. A number is reported
                // after its answer has come, so what was reported must have been stored.
                for (int number = 1;; ++number) {
                    server.pass(0.1);
                    game.ask("save_control_buffer",
                             {{"speed", speed(number)}, {"hp", rest(number)}, {"state", "1"}},
                             "save_control_buffer_resp");
                    report(number);
                }
            },
            time);
        TestServer server(folder.path);
        TestGame game(server);
        game.logIn();
        if (hospital.empty()) hospital = game.player;
        EXPECT_EQ(game.player, hospital);
        if (safe == 0) continue;
        ++answered;
        const Value kept = game.ask("get_control_buffer", Value::table(), "get_control_buffer_resp");
        const auto isKept = [&](int number) {
            return kept["speed"] == Value(speed(number)) && kept["hp"] == Value(rest(number));
        };
        // The request after the last reported one may have been stored before it could be
        // reported, so both are right. After 10, that is speed 4 or 5 with rest 2.
        EXPECT_TRUE(isKept(safe) || isKept(safe + 1)) << "after " << safe;
    }
    EXPECT_GT(answered, 0) << "it was always killed before the first answer";
}

// A machine whose clock is put back and forth by a day, and a server that starts meanwhile.
TEST(Server, TimeNeverGoesBackOrStandsStill) {
    constexpr double day = 86400;
    server::EvenTime time(3 * day);
    // The first value is what the machine's clock shows, the second a count of seconds that goes
    // on evenly whatever happens to the clock.
    EXPECT_EQ(time.at(3 * day, 0), 3 * day);
    EXPECT_EQ(time.at(9 * day, 40), 9 * day) << "the machine has asked the network what time it is";
    EXPECT_EQ(time.at(10 * day, 500), 10 * day);
    EXPECT_EQ(time.at(10 * day + 5, 505), 10 * day + 5);
    // The clock falls back a day while the count goes on by one second, so time goes on by one
    // second too. It follows the count until the clock agrees with it again.
    EXPECT_EQ(time.at(9 * day + 6, 506), 10 * day + 6);
    EXPECT_EQ(time.at(9 * day + 66, 566), 10 * day + 66);
    EXPECT_EQ(time.at(10 * day + 70, 570), 10 * day + 70);
    EXPECT_EQ(time.at(11 * day, 571), 11 * day);
    // What is far ahead is believed when it lasts.
    EXPECT_EQ(time.at(400 * day, 572), 11 * day + 1);
    EXPECT_EQ(time.at(11 * day + 2, 573), 11 * day + 2);
    EXPECT_EQ(time.at(400 * day, 580), 11 * day + 9);
    // From 580 to 4180 the count has gone on for an hour, and the clock has gone along on day 400,
    // so now it is believed.
    EXPECT_EQ(time.at(400 * day + 3600, 4180), 400 * day + 3600);

    server::EvenTime next(12 * day);
    EXPECT_EQ(next.at(11 * day, 3), 12 * day);
    EXPECT_EQ(next.at(11 * day + 7, 10), 12 * day + 7);
    // On the first reading, 288 days ahead are taken for a long rest, but the 388 days below for a
    // wrong clock.
    EXPECT_EQ(server::EvenTime(12 * day).at(300 * day, 3), 300 * day) << "it may have rested for months";
    EXPECT_EQ(server::EvenTime(12 * day).at(400 * day, 3), 12 * day);
}

// Once the game was started with the date of next year, or ran fast.
TEST(Server, AHospitalDoesNotWaitForAClockThatWasFarAhead) {
    // A year is 364 days here, which is 52 whole weeks, so a shift by years keeps the day of the
    // week.
    constexpr double hour = 3600, day = 24 * hour, year = 364 * day, today = 20000 * day;
    const struct {
        // ahead is how far the hospital's time is to lie ahead of the machine's. A lead of 5 hours
        // is kept as it is, while 100 days are rounded up to a year of 364, and a year and 100
        // days to two years.
        double lived_until, ahead;
    } starts[] = {{today - day, 0},
                  {today + 5 * hour, 5 * hour},
                  {today + 100 * day, year},
                  {today + year - day, year},
                  {today + year + 5 * hour, year + 5 * hour},
                  {today + year + 100 * day, 2 * year}};
    for (const auto& [lived_until, ahead] : starts) {
        std::int64_t behind_for = 0;
        double now = 0;
        // Nine evenings in a row share behind_for, which carries over from one call to the next.
        // The answer of the last evening is the one compared.
        for (int evening = -8; evening <= 0; ++evening)
            now =
                server::aheadOf(today + evening * day, lived_until, today + (evening - 1) * day, behind_for);
        EXPECT_EQ(now, ahead) << (lived_until - today) / day;
    }
}

// Its battery is empty, say, and there is no network yet.
TEST(Server, AHospitalLivesOnWithAClockThatIsFarBehindAndLosesNothingByIt) {
    constexpr double day = 86400, began = 20000 * day;
    std::int64_t behind_for = 0;
    double lived_until = began, stored_at = began;
    for (const double machine : {12000 * day, 12001 * day, 12002 * day, 11000 * day, 11001 * day}) {
        // This has to be worked out before stored_at is replaced below. Where the clock has fallen
        // back since the last time, the rest can't be measured and counts as 0.
        const double rest = std::max(0., machine - stored_at);
        const double now =
            machine + server::aheadOf(machine, lived_until, std::exchange(stored_at, machine), behind_for);
        // Three quarters of the rest are lived through: a day on the machine brings the hospital
        // 18 hours.
        EXPECT_EQ(now - std::exchange(lived_until, now), 0.75 * rest) << machine;
    }
    // Three of the five steps had a day of rest, so the hospital stands 2.25 days after its
    // beginning. A machine 5 days after it is ahead of that, and no shift is needed.
    EXPECT_EQ(server::aheadOf(began + 5 * day, lived_until, stored_at, behind_for), 0);
    EXPECT_EQ(behind_for, 0);
}

// It was played once with a clock that was some days ahead.
TEST(Server, AHospitalHasANewDayEachEveningWhileItIsSomeDaysAhead) {
    constexpr double hour = 3600, day = 24 * hour;
    for (const int days : {5, 31}) {
        double machine = 20000 * day, stored_at = machine - day, lived_until = machine + days * day;
        std::int64_t behind_for = 0;
        // Between evenings of 3 hours lie 21 of rest, and three quarters of them are 15.75 hours,
        // about 0.66 of a day. The hospital goes on by 18.75 hours while the machine goes on by
        // 24, so the lead shrinks by 5.25 an evening: 5 days, or 120 hours, take about 23 of the
        // 30 evenings.
        for (int evening = 0; evening < 6 * days; ++evening, machine += day) {
            const double began = machine + server::aheadOf(machine, lived_until, stored_at, behind_for);
            if (began > machine + day) {
                EXPECT_GT(began, lived_until + 0.6 * day) << evening;
                EXPECT_LT(began, lived_until + day) << evening;
            }
            lived_until = began + 3 * hour;
            stored_at = machine + 3 * hour;
        }
        EXPECT_EQ(lived_until, stored_at) << "the clock has caught up";
    }
}

// After a game with a date in three months, in the same folder.
TEST(Server, ThatRunsInTheEveningsHasNewDaysWhileTheClockIsFarBehind) {
    constexpr double hour = 3600, day = 24 * hour;
    double machine = 20000 * day, stored_at = machine - day, lived_until = machine + 90 * day;
    const auto spendEvening = [&] {
        server::EvenTime time(server::wokenAt(machine, lived_until, stored_at));
        time.at(machine, 0);
        lived_until = time.at(machine + 3 * hour, 3 * hour);
        stored_at = machine + 3 * hour;
        machine += day;
    };
    const double before = lived_until;
    for (int evening = 0; evening < 8; ++evening) spendEvening();
    // Eight evenings with three quarters of the rest before each come to about 6.3 days. At 5.25
    // hours an evening, the lead of 90 days is used up after some 411, within the 458 played in
    // all.
    EXPECT_GT(lived_until, before + 6 * day);
    for (int evening = 0; evening < 450; ++evening) spendEvening();
    EXPECT_EQ(lived_until, stored_at) << "the clock has caught up";
    stored_at = machine;
    // The clock falls back by thousands of days, so there is no rest to measure and the 3 hours of
    // play are all that is added.
    machine = 10000 * day;
    const double last = lived_until;
    spendEvening();
    EXPECT_EQ(lived_until, last + 3 * hour) << "the clock is wrong";
}

TEST(Server, AnEmptyFileIsNoNewServer) {
    const TemporaryFolder folder;
    { TestServer whole(folder.path); }
    // An empty file counts as damage and stops the start unless mending is asked for, whereas a
    // missing one means a new server.
    std::filesystem::resize_file(folder / "hospitals.db", 0);
    EXPECT_THROW(TestServer(folder.path), server::DatabaseError);
    EXPECT_TRUE(
        TestServer(folder.path, server::Database::Damaged::mended).running.world().database.wasMended());
    std::filesystem::remove(folder / "hospitals.db");
    EXPECT_NO_THROW(TestServer(folder.path));
}

// Where something goes, what belongs to it goes as well: without an index, everybody waits until a whole
// table has been looked through.
TEST(Server, FindsWhatBelongsToSomebodyByAnIndex) {
    TestServer server;
    // Lists the foreign key columns that come first neither in the primary key nor in an index.
    // SQLite searches an index from its first column on: one on (a, b) helps to find a, but not b
    // alone. A new table that lacks such an index shows up here by name.
    EXPECT_EQ(
        server.running.world().database.all<std::string>(
            "SELECT part.name || '.' || key.\"from\""
            " FROM sqlite_schema part, pragma_foreign_key_list(part.name) key WHERE part.type = 'table'"
            " AND NOT EXISTS (SELECT 1 FROM pragma_table_info(part.name) field"
            "  WHERE field.pk = 1 AND field.name = key.\"from\")"
            " AND NOT EXISTS (SELECT 1 FROM pragma_index_list(part.name) list,"
            "  pragma_index_info(list.name) field WHERE field.seqno = 0 AND field.name = key.\"from\")"),
        std::vector<std::string>());
}

TEST(Server, AnswersNobodyWhoHasNotLoggedIn) {
    TestServer server;
    TestGame game(server), stranger(server);
    game.logIn();
    stranger.send("home_main", {{"hr", 1}, {"pid", game.player}});
    EXPECT_FALSE(stranger.hears("home_main_info"));
}

TEST(Server, ClosedForMaintenanceTellsEverybodyAndLetsNobodyIn) {
    TestServer server;
    TestGame player(server), late(server);
    player.logIn();
    // The greeting on connecting has the same name as the notice awaited below, so it has to be
    // heard first or it would be taken for the notice.
    player.hearAll();
    late.hearAll();
    server.running.setOpen(false);
    EXPECT_EQ(player.wait("cypher_verify_resp")["state"], Value("0"));
    EXPECT_EQ(late.wait("cypher_verify_resp")["state"], Value("0"));
    // Their hospital goes on, and nothing of it is lost.
    EXPECT_EQ(player.record()["hl"], Value("1"));
    const Value login = {{"platform", 2}, {"id", "somebody else's long id"}, {"channel", "demo"}};
    EXPECT_EQ(late.ask("login", login, "cypher_verify_resp")["state"], Value("0"));
    EXPECT_FALSE(late.hears("login_response"));
    EXPECT_EQ(player.ask("login", login, "cypher_verify_resp")["state"], Value("0"));
    server.running.setOpen(false);
    EXPECT_FALSE(player.hears("cypher_verify_resp")) << "once is enough";
    // Right after closing, the record was still answered; 12 seconds later a player's requests no
    // longer are.
    for (int second = 0; second < 12; ++second) server.pass(1);
    player.send("gold_convert_money", {{"num", "69000"}});
    EXPECT_FALSE(player.hears("home_main_info")) << "nobody plays on";

    // Unlike a mere repetition, a new text ends the connections, and it comes with the greeting of
    // the next one.
    server.running.setOpen(false, {{"content", {{"en", "It takes longer"}}}});
    while (!player.closed()) player.listen();
    player.connect();
    EXPECT_NE(player.wait("cypher_verify_resp")["words"].text().find("longer"), std::string::npos);

    server.running.setOpen(true);
    while (!player.closed() || !late.closed()) player.listen(), late.listen();
    player.connect();
    EXPECT_EQ(player.wait("cypher_verify_resp")["state"], Value("1"));
    EXPECT_EQ(player.logIn()["login_state"], Value("90005"));
}

// Reading one would cost as much as a hundred honest requests, and some are read first.
TEST(Server, ReadsNoEndlessText) {
    TestServer server;
    std::string table = "{";
    while (table.size() < 40'000) table += "{1},";
    // Some ten thousand little tables, 40,000 spaces, and a string without an end. The loop below
    // ends when the connection is closed, so a server that kept it open would leave the test
    // hanging.
    for (const std::string& text : {table, std::string(40'000, ' '), "{name=\"" + std::string(40'000, 'a')}) {
        TestGame game(server);
        game.logIn();
        game.send("create_union", {{"info", text}});
        while (!game.closed()) game.listen();
    }
}

TEST(Server, DropsWhoIsSilentOrAsksTooMuch) {
    TestServer server;
    TestGame silent(server), greedy(server), game(server);
    game.logIn();
    for (int second = 0; second < 200; ++second) {
        server.pass(1);
        if (second % 15) continue;
        greedy.send("heartbeat");
        game.send("heartbeat");
    }
    silent.wait("cypher_verify_resp");
    while (!silent.closed()) silent.listen();
    // Hours in which the server slept are nobody's silence.
    server.pass(10'000);
    for (int i = 0; i < 3000; ++i) greedy.send("get_time");
    while (!greedy.closed()) greedy.listen();
    EXPECT_EQ(game.record()["hl"], Value("1"));
}

TEST(Server, GoesOnWhenTheDiskIsFull) {
    TestServer server;
    TestGame game(server);
    game.logIn();
    // Makes SQLite refuse writes while it still reads, which stands in for the full disk.
    server.running.world().database.run("PRAGMA query_only = ON");
    {
        const ErrorLines errors;
        EXPECT_NO_THROW(server.pass(100));
        EXPECT_EQ(errors.size(), 1u);
    }
    const ErrorLines errors;
    TestGame newcomer(server);
    game.send("recruit_gold");
    game.send("heartbeat");
    while (!game.closed()) game.listen();
    newcomer.wait("cypher_verify_resp");
    EXPECT_FALSE(server.running.stores());
    server.running.world().database.run("PRAGMA query_only = OFF");
    game.connect();
    game.logIn();
    EXPECT_TRUE(server.running.stores());
    // These are the 50 of a new hospital: the recruit that couldn't be stored wasn't paid for
    // either.
    EXPECT_EQ(game.record()["hg"], Value("50"));
}

// What a newcomer's login has changed is only refused when all of it is to be stored.
TEST(Server, GoesOnWhenTheDiskIsFullForANewcomer) {
    const TemporaryFolder folder;
    TestServer server(folder.path);
    TestGame newcomer(server);
    newcomer.wait("cypher_verify_resp");
    const ErrorLines errors;
    rlimit usual{};
    ::getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{.rlim_cur = 0, .rlim_max = usual.rlim_max};
    // Writing past the limit raises a signal that ends the process by default; when it is ignored,
    // the write fails instead. So it is ignored before the limit falls and restored after the
    // limit has risen. The hard limit stays as it was, or an ordinary process couldn't raise the
    // limit again.
    const auto previous = ::signal(SIGXFSZ, SIG_IGN);
    ::setrlimit(RLIMIT_FSIZE, &full);
    newcomer.send("login", {{"id", "a newcomer's long id"}, {"mac", "a newcomer's long id"}});
    while (!newcomer.closed()) newcomer.listen();
    ::setrlimit(RLIMIT_FSIZE, &usual);
    ::signal(SIGXFSZ, previous);
    newcomer.connect();
    EXPECT_EQ(newcomer.logIn("a newcomer's long id")["login_state"], Value("90005"));
}

// The game's own server finds the hospital again, whatever page of its file is lost, and takes no neighbour's
// for it.
TEST(Server, OfTheGameOutlivesABadPage) {
    const auto settings = [](const TemporaryFolder& folder) {
        return server::Settings{.data = folder.path,
                                .damaged = server::Database::Damaged::mended,
                                .ground = TestServer::ground(),
                                .kept_hospitals = server::keptIn(GAME_RESOURCES),
                                .neighbours = 1};
    };
    const TemporaryFolder whole;
    std::string hospital, room;
    {
        TestServer server(settings(whole));
        TestGame game(server);
        game.logIn();
        hospital = game.player;
        const Value wish = {{"tp", "99"}, {"x", "20"}, {"y", "30"}, {"dr", "f"}};
        room = game.ask("build_create", wish, "build_create_resp")["id"].text();
        // Nobody wears it.
        server.running.world().database.run("INSERT INTO gear (player, model, attributes) VALUES (?, ?, '')",
                                            std::stoll(hospital), 62001);
    }
    for (const char* lost : {"device_login", "account", "player", "hospital", "hospital_name", "record"}) {
        const TemporaryFolder folder;
        // The block above has ended its server, so this one file can be copied by itself. A new
        // copy for each name keeps the damage to one page at a time.
        std::filesystem::copy(whole / "hospitals.db", folder / "hospitals.db");
        spoil(folder / "hospitals.db", lost);
        const ErrorLines errors;
        TestServer server(settings(folder));
        // Another installation would get another number for a new hospital.
        server.running.world().random = server::Chance(2);
        TestGame game(server);
        EXPECT_EQ(game.logIn()["login_state"], Value("90005")) << lost;
        EXPECT_EQ(game.player, hospital) << lost;
        EXPECT_EQ(game.record()["hl"], Value("1")) << lost;
        const Value rooms = unserialize(game.ask("build_info", Value::table(), "build_info_resp")["rs"]);
        EXPECT_TRUE(rooms[room].exists()) << lost;
    }
}

// Whatever of the file goes bad while the server runs, only those wait who need it.
TEST(Server, OneBadPageDisconnectsNobody) {
    const TemporaryFolder folder;
    { TestServer whole(folder.path); }
    TestServer server(folder.path);
    TestGame game(server), other(server);
    spoil(folder / "hospitals.db", "wallpaper");
    game.logIn();
    other.logIn("somebody else's long id");
    const ErrorLines errors;
    game.give({{server::Count::gems, 1000}});
    game.send("buy_build_wall", {{"w_id", "481"}});
    EXPECT_EQ(other.record()["hl"], Value("1"));
    EXPECT_FALSE(other.closed());
    for (int times = 0; times < 3; ++times) game.listen();
    EXPECT_FALSE(errors.empty());
    // What was taken for it isn't lost.
    if (game.closed()) game.connect();
    game.logIn();
    // That is 50 from the beginning and the 1000 given: the purchase that failed has cost nothing.
    EXPECT_EQ(game.record()["hg"], Value("1050"));
}

TEST(Server, ReadsNothingMoreOfWhoSendsGarbage) {
    TestServer server;
    TestGame bad(server);
    const ErrorLines errors;
    // A hundred broken messages are sent at once, and the single line in the log shows that the
    // rest weren't read one by one.
    for (int i = 0; i < 100; ++i) bad.socket.send(frame(Sender::game, "x").value());
    while (!bad.closed()) bad.listen();
    EXPECT_EQ(errors.size(), 1u);
}

TEST(Server, LetsAnOlderGamePlayOn) {
    TestServer server;
    TestGame game(server);
    game.logIn();
    constexpr int gone = 88;  // no request has this number any more
    ASSERT_FALSE(TestServer::protocol().c2s.find(gone));
    // The schema of requests can't encode this number, so the one of the server's answers does it.
    // The result is well formed and merely unknown, and the connection has to survive it.
    game.socket.send(frame(Sender::game, TestServer::protocol().s2c.encode(gone, {}).value()).value());
    EXPECT_EQ(game.record()["hm"], Value("40000"));
}

// Whatever a player sends, the others play on.
TEST(Server, SurvivesAnyRequest) {
    TestServer server;
    TestGame game(server), bad(server);
    game.logIn();
    bad.logIn("somebody with bad intentions");
    const Schema& requests = TestServer::protocol().c2s;
    std::vector<std::string> seeds;
    // Well-formed requests for fuzz to start from. Two of them name the other player's hospital,
    // whose money is compared at the end.
    for (const auto& [name, fields] : std::initializer_list<std::pair<std::string, Value>>{
             {"login", {{"id", "somebody with another id"}, {"mac", "somebody with bad intentions"}}},
             {"bind_account", {{"bind_id", game.player}}},
             {"exchange_account", {{"wanted", game.player}}},
             {"home_main", {{"hr", 1}}},
             {"get_recruit", {{"id", 11000}, {"t", true}}},
             {"member_place_update", {{"mem_id", "1"}, {"x", 1}, {"y", 1}, {"a3", 70}, {"salary", 100}}},
             {"member_values", {{"r_t", Value::list({{{"mem_id", "1"}, {"a1", 12}, {"a3", 34}}})}}},
             {"memberfire", {{"id", "1"}}}}) {
        seeds.push_back(requests.encode(name, fields, {.session = 3}).value());
    }
    ErrorLines errors;
    fuzz(seeds, 1000, [&](const std::string& packed) {
        // An earlier request may have cost the connection. Without a new login, those that follow
        // would be turned away as a stranger's and test little.
        if (bad.closed()) {
            bad.connect();
            bad.logIn("somebody with bad intentions");
        }
        if (const auto framed = frame(Sender::game, packed)) bad.socket.send(*framed);
        bad.listen();
    });
    for (const auto& line : errors) EXPECT_EQ(line.find("failed"), std::string::npos) << line;
    EXPECT_EQ(game.record()["hm"], Value("40000"));
}

}  // namespace
