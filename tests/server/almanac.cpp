/*
 * Tests when the occasions of the game run and that features hear of it once. The first tests read
 * an Almanac straight from text and ask it for editions; the later ones use a fixture that writes
 * almanac.txt into a temporary folder, sets the date of a server on it and compares what a
 * listening Feature has noted. Those notes are global, and passTo() empties them with each call.
 * TestServer::protocol() has to come before activities are read, as it brings the tables.
 */
#include "server/almanac.h"

#include <chrono>
#include <fstream>

#include "engine/files.h"
#include "log_lines.h"
#include "server/holidays.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

using namespace server;
using namespace std::chrono;

// Seconds since the beginning of 1970 in UTC: at(1970, 1, 2, 1) is 86,400 + 3,600 = 90,000. The
// almanac and the server's clock are asked in the same unit.
constexpr std::int64_t at(sys_days day, int hour = 0) {
    return seconds(day.time_since_epoch()).count() + hour * 3600;
}
constexpr std::int64_t at(int in_year, unsigned in_month, unsigned on_day, int hour = 0) {
    return at(sys_days(year(in_year) / month(in_month) / day(on_day)), hour);
}

const Almanac& almanac() {
    static const Almanac read = [] {
        TestServer::protocol();  // the tables
        return Almanac(*engine::readFile(std::filesystem::path(GAME_RESOURCES) / "data/almanac.txt"));
    }();
    return read;
}

TEST(Almanac, KnowsWhenEverythingRuns) {
    // `ends` is the first second after an edition, so the tournament of Saturday 26 and Sunday 27
    // December ends at the midnight that begins the 28th. Easter is checked with an early and a
    // very late date, 28 March 2027 and 25 April 2038; the edition begins nine days before each.
    const struct {
        Occasion occasion;
        std::int64_t begins, ends;
    } editions[] = {
        {Occasion::race, at(2026, 12, 21), at(2026, 12, 25)},
        {Occasion::tournament, at(2026, 12, 26), at(2026, 12, 28)},
        {Occasion::christmas, at(2026, 12, 15), at(2027, 1, 7)},
        {Occasion::party, at(2027, 7, 1), at(2027, 7, 11)},
        {Occasion::summer, at(2027, 7, 15), at(2027, 9, 1)},
        {Occasion::easter, at(2027, 3, 19), at(2027, 4, 5)},
        {Occasion::easter, at(2038, 4, 16), at(2038, 5, 3)},
        {Occasion::red_packets, at(2027, 1, 30), at(2027, 2, 13)},
        {Occasion::mid_autumn, at(2036, 9, 29), at(2036, 10, 9)},
    };
    for (const auto& [occasion, begins, ends] : editions) {
        const auto name = occasion_names[static_cast<std::size_t>(occasion)];
        EXPECT_EQ(almanac().next(occasion, begins - 1)->begins, begins) << name;
        EXPECT_FALSE(almanac().running(occasion, begins - 1)) << name;
        for (const auto now : {begins, ends - 1}) {
            ASSERT_TRUE(almanac().running(occasion, now)) << name;
            EXPECT_EQ(almanac().running(occasion, now)->ends, ends) << name;
        }
        // The last deeds may still be on their way.
        const auto over = ends + World::longest_way;
        EXPECT_FALSE(almanac().running(occasion, over)) << name;
        EXPECT_EQ(almanac().last(occasion, over)->begins, begins) << name;
    }
}

TEST(Almanac, AlwaysHasSomethingOn) {
    int before = 0;
    for (sys_days day = 2024y / 1 / 1; day < sys_days(2045y / 1 / 1); day += days(1)) {
        EXPECT_TRUE(almanac().running(Occasion::season_pass, at(day)));
        const auto activity = almanac().running(Occasion::activity, at(day));
        EXPECT_TRUE(activity || almanac().running(Occasion::race, at(day))) << at(day);
        if (!activity || activity->begins != at(day)) continue;
        EXPECT_NE(activity->activity, before) << at(day);
        before = activity->activity;
    }
    for (const Occasion yearly : {Occasion::easter, Occasion::red_packets, Occasion::mid_autumn}) {
        std::int64_t now = at(2024, 1, 1);
        // Each step goes from the beginning of one edition to the next, so the loop moves on only
        // if next() looks past the moment it is given. The assertion runs first, since the step
        // dereferences the same result.
        for (int year = 2024; year < 2050; ++year, now = almanac().next(yearly, now)->begins)
            ASSERT_TRUE(almanac().next(yearly, now)) << year;
    }
}

TEST(Almanac, RunsUntilTheEndOfFebruaryInEveryYear) {
    // 2027 has no 29 February, and yet the line holds: in both years the edition ends at the
    // midnight that begins 1 March.
    const Almanac winter("party 02-20 02-29\n");
    EXPECT_EQ(winter.next(Occasion::party, at(2027, 1, 1))->ends, at(2027, 3, 1));
    EXPECT_EQ(winter.next(Occasion::party, at(2028, 1, 1))->ends, at(2028, 3, 1));
}

// The other lines of an almanac that has one still hold.
TEST(Almanac, LeavesOutActivitiesThatChangeNothing) {
    TestServer::protocol();  // the tables
    const Almanac older("activity Monday Sunday 89021=1\nparty 07-01 07-10\n");
    EXPECT_FALSE(older.next(Occasion::activity, at(2027, 7, 1)));
    EXPECT_TRUE(older.running(Occasion::party, at(2027, 7, 1)));
}

TEST(Almanac, ReadsWhatAnyEditorHasWritten) {
    TestServer::protocol();  // the tables
    const Almanac own("\xEF\xBB\xBFparty 07-01 07-10\r\n\r\n# ours\r\nsummer 07-15 08-31");
    for (const auto occasion : {Occasion::party, Occasion::summer})
        EXPECT_TRUE(own.next(occasion, at(2027, 6, 1)));
}

TEST(Almanac, SaysWhichLineIsWrong) {
    almanac();
    // 257 is among the months because it becomes 1, a good one, when it is cut down to a byte.
    const struct {
        const char *line, *fault;
    } wrong[] = {{"turnament Monday Tuesday", "\"turnament\" is no occasion"},
                 {"race Moonday Tuesday", "\"Moonday\" is no day"},
                 {"race Monday", "a first and a last day are expected"},
                 {"party 02-30 03-01", "\"02-30\" is no day"},
                 {"party 257-01 07-01", "\"257-01\" is no day"},
                 {"party 07-01 Friday", "\"Friday\" is no end of what begins so"},
                 {"party 2026-07-10 2026-07-01", "\"2026-07-01\" is no end of what begins so"},
                 {"easter easter+x easter", "\"easter+x\" is no day"},
                 {"season_pass 2026-01-01 0 days", "\"0\" is no number of days"},
                 {"activity Monday Monday", "activities stand behind \"activity\", and only there"},
                 {"activity Monday Monday 1=2", "\"1=2\" is no activity"},
                 {"activity Monday Monday 89010=-20", "\"89010=-20\" is no activity"}};
    for (const auto& [line, fault] : wrong) {
        try {
            Almanac(std::string("# ours\n\nrace Monday Monday\n") + line + "\n");
            ADD_FAILURE() << line;
        } catch (const std::invalid_argument& refused) {
            EXPECT_EQ(refused.what(), std::string("line 4: ") + fault);
        }
    }
}

// --- A feature hears when it begins and ends.

std::vector<std::string> heard;

const Feature listener({.name = "a holder of the test",
                        .holds = {{.occasion = Occasion::tournament,
                                   .begins = [](World&, const Edition&) { heard.emplace_back("begins"); },
                                   .ends = [](World&, const Edition&) { heard.emplace_back("ends"); },
                                   .moves = [](World&, const Edition&) { heard.emplace_back("moves"); }}}});

// The server is made by the first passTo(), so a test can write the file or change the settings
// before. After running.reset() the next call starts a new one on the same folder, as a restart
// would. `running` stands behind `folder` and is therefore destroyed before it.
class Weekend : public testing::Test {
 protected:
    Weekend() {
        settings.data = folder.path;
        settings.ground = TestServer::ground();
        write("tournament Saturday Sunday");
        heard.clear();
    }
    void write(const std::string& words) {
        const auto file = folder.path / "almanac.txt";
        std::ofstream(file) << words << "\n";
        // A file system may count in whole seconds.
        std::filesystem::last_write_time(file, std::filesystem::file_time_type() + seconds(++written_));
    }
    // What is heard on the way there.
    std::vector<std::string> passTo(std::int64_t date) {
        if (!running) running.emplace(TestServer::protocol(), settings);
        running->update(static_cast<double>(date));
        return std::exchange(heard, {});
    }

    const TemporaryFolder folder;
    server::Settings settings;
    std::optional<Server> running;

 private:
    int written_ = 0;
};

using Heard = std::vector<std::string>;

TEST_F(Weekend, EachBeginsOnceAndIsSettledOnce) {
    EXPECT_EQ(passTo(at(2026, 12, 25, 23)), Heard());
    EXPECT_EQ(passTo(at(2026, 12, 26)), Heard{"begins"});
    EXPECT_EQ(passTo(at(2026, 12, 27, 23)), Heard());
    running.reset();
    EXPECT_EQ(passTo(at(2026, 12, 27, 23)), Heard());
    EXPECT_EQ(passTo(at(2026, 12, 28)), Heard()) << "what was done in time is still to be heard";
    EXPECT_EQ(passTo(at(2026, 12, 28) + World::longest_way), Heard{"ends"});
    EXPECT_EQ(passTo(at(2027, 1, 2, 1)), Heard{"begins"});
    running.reset();
    // Nobody played for a week.
    EXPECT_EQ(passTo(at(2027, 1, 9, 1)), (Heard{"ends", "begins"}));
    running.reset();
    // The edition of the 9th ends, then that of Saturday the 16th begins and ends, all in one
    // update and in the order of time.
    EXPECT_EQ(passTo(at(2027, 1, 20)), (Heard{"ends", "begins", "ends"})) << "one came and went meanwhile";
}

TEST_F(Weekend, IsSettledOnceAlsoWhenTheServerIsKilledRightThen) {
    passTo(at(2026, 12, 27, 23));
    passTo(at(2026, 12, 28));
    EXPECT_EQ(passTo(at(2026, 12, 28) + World::longest_way), Heard{"ends"});
    const TemporaryFolder killed;
    // The copy is taken while the server still runs, as destroying it first could write what a
    // killed one never would. A server started on the copy, with the date one second later, must
    // not settle the tournament again.
    std::filesystem::copy(folder.path, killed.path, std::filesystem::copy_options::recursive);
    running.reset();
    settings.data = killed.path;
    EXPECT_EQ(passTo(at(2026, 12, 28) + World::longest_way + 1), Heard());
}

TEST_F(Weekend, ABrokenFileChangesNothing) {
    EXPECT_EQ(passTo(at(2026, 12, 26)), Heard{"begins"});
    write("tournament Someday Sunday");
    const ErrorLines errors;
    EXPECT_EQ(passTo(at(2026, 12, 26, 1)), Heard());
    running.reset();
    EXPECT_EQ(passTo(at(2026, 12, 26, 2)), Heard());
    // One line comes from the running server and one from the restarted one; both keep to the
    // words that held before.
    EXPECT_EQ(errors, std::vector<std::string>(2, "almanac.txt, line 1: \"Someday\" is no day"));
    std::filesystem::resize_file(folder.path / "almanac.txt", 0);
    EXPECT_EQ(passTo(at(2026, 12, 26, 2) + 120), Heard()) << "it couldn't be written";
    // Monday to Sunday ends at the same midnight as Saturday to Sunday, so not even "moves" is
    // heard.
    write("tournament Monday Sunday");
    EXPECT_EQ(passTo(at(2026, 12, 26, 3)), Heard()) << "it goes on";
}

TEST_F(Weekend, ANewServerGoesByTheOtherLines) {
    write("party Someday Sunday\ntournament Saturday Sunday");
    const ErrorLines errors;
    EXPECT_EQ(passTo(at(2026, 12, 26)), Heard{"begins"});
    EXPECT_EQ(errors, std::vector<std::string>{"almanac.txt, line 1: \"Someday\" is no day"});
}

// Its server took it before an update.
TEST_F(Weekend, GoesOnWhenAnotherLineIsTakenNoMore) {
    passTo(at(2026, 12, 26));
    const std::string older = "activity Monday Sunday 89010=-20\ntournament Saturday Sunday";
    // Puts the old words where the server keeps its own, as if it had accepted them before. They
    // stand in the file too, but the fault is told just once.
    running->world().database.run("UPDATE almanac SET words = ?", older);
    running.reset();
    write(older);
    const ErrorLines errors;
    EXPECT_EQ(passTo(at(2026, 12, 26, 1)), Heard());
    EXPECT_EQ(errors, std::vector<std::string>{"almanac.txt, line 1: \"89010=-20\" is no activity"});
}

// Whoever runs a server puts a day right.
TEST_F(Weekend, WhatHasBegunStaysWhatItIs) {
    const auto isOn = [this](std::int64_t now) {
        return running->world().almanac.running(Occasion::tournament, now);
    };
    passTo(at(2026, 12, 26, 12));
    // Friday to Monday would have begun on the 25th. The running edition keeps its beginning on
    // the 26th and gets the later end, the midnight that begins the 29th, so it is still on when
    // the server starts again on the 28th.
    write("tournament Friday Monday");
    EXPECT_EQ(passTo(at(2026, 12, 26, 13)), Heard{"moves"});
    EXPECT_EQ(isOn(at(2026, 12, 28))->begins, at(2026, 12, 26));
    running.reset();
    EXPECT_EQ(passTo(at(2026, 12, 28, 1)), Heard());
    EXPECT_EQ(passTo(at(2026, 12, 29, 1)), Heard{"ends"});
    EXPECT_EQ(running->world().almanac.last(Occasion::tournament, at(2026, 12, 29, 1))->begins,
              at(2026, 12, 26));
    EXPECT_EQ(passTo(at(2027, 1, 1)), Heard{"begins"});
    // 1 January 2027 is a Friday, which the new words leave out: the edition ends in the same
    // update, and Sunday the 3rd begins another.
    write("tournament Sunday Sunday");
    EXPECT_EQ(passTo(at(2027, 1, 1, 1)), Heard{"ends"}) << "it was put off";
    EXPECT_EQ(running->world().almanac.last(Occasion::tournament, at(2027, 1, 1, 1))->begins, at(2027, 1, 1));
    EXPECT_EQ(passTo(at(2027, 1, 3)), Heard{"begins"});
    EXPECT_EQ(isOn(at(2027, 1, 3))->begins, at(2027, 1, 3));
    EXPECT_EQ(passTo(at(2027, 1, 5)), Heard{"ends"});
    write("tournament Saturday Sunday");
    EXPECT_EQ(passTo(at(2027, 1, 5, 1)), Heard{"moves"}) << "for some days, games still tell when it ended";
}

// What was won has been paid, and would be lost or paid once more.
TEST_F(Weekend, IsAnotherWhenItGoesOnAfterItsEnd) {
    const auto begun = [this] {
        const auto& world = running->world();
        return world.almanac.running(Occasion::tournament, world.now)->begins;
    };
    passTo(at(2026, 12, 26, 12));
    // On a Saturday, Friday to Friday ends the running edition at once. When the old words come
    // back, the new edition must begin later than the midnight of the 26th, or it would pass for
    // the one already settled.
    write("tournament Friday Friday");
    EXPECT_EQ(passTo(at(2026, 12, 26, 13)), Heard{"ends"});
    write("tournament Saturday Sunday");
    EXPECT_EQ(passTo(at(2026, 12, 26, 14)), Heard{"begins"}) << "it was a slip";
    EXPECT_GT(begun(), at(2026, 12, 26));
    EXPECT_EQ(passTo(at(2026, 12, 28, 1)), Heard{"ends"});
    // Monday joins the weekend after that has been settled. A new edition takes up where the old
    // one ended, at the midnight that begins the 28th, and doesn't reach back to Saturday.
    write("tournament Saturday Monday");
    EXPECT_EQ(passTo(at(2026, 12, 28, 2)), Heard{"begins"});
    EXPECT_EQ(begun(), at(2026, 12, 28));
    EXPECT_EQ(passTo(at(2026, 12, 29, 1)), Heard{"ends"});
    EXPECT_EQ(passTo(at(2027, 1, 2)), Heard{"begins"});
}

}  // namespace
