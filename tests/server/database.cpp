/*
 * Runs the database wrapper against real SQLite files and checks what survives: a failed
 * statement, a missing commit, overwritten pages, a lost log, an older list of tables. The mending
 * cases share one path: a Database writes rows and is closed, a stream overwrites whole pages of
 * 4096 bytes with 'x', and the next Database on the same path has to refuse the file or mend it.
 * The closing comes first, so that the rows are in the file itself and no longer in the log beside
 * it. Row counts then tell whether they came from the damaged file or from the state at an earlier
 * start.
 */
#include "server/database.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <chrono>
#include <csignal>
#include <fstream>
#include <memory>
#include <thread>

#include "temporary_folder.h"

namespace {

using namespace server;

TEST(Database, UndoesWhatIsNotCommitted) {
    Database database;
    database.prepare("cards", {"CREATE TABLE card (colour TEXT PRIMARY KEY, count INTEGER)"});
    const auto add = [&](const char* colour, int count) {
        database.run("INSERT INTO card VALUES (?, ?)", colour, count);
    };
    {
        Transaction request(database);
        add("blue", 1);
        {
            // Ends without a commit inside a transaction that goes on. It takes yellow with it,
            // while blue, written before it, stays.
            Transaction part(database);
            add("yellow", 2);
        }
        // Blue is the key and is taken. The failed statement must leave the transaction usable,
        // since the commit after it still has to keep the first blue.
        EXPECT_THROW(add("blue", 3), DatabaseError);
        request.commit();
    }
    {
        Transaction request(database);
        add("purple", 4);
    }
    // Columns fill these fields in their order, and their number must agree: the last query of
    // this test brings one column for two fields and throws.
    struct Card {
        std::string colour;
        int count;
    };
    const auto cards = database.all<Card>("SELECT colour, count FROM card");
    ASSERT_EQ(cards.size(), 1u);
    EXPECT_EQ(cards[0].colour, "blue");
    EXPECT_EQ(cards[0].count, 1);
    EXPECT_THROW(database.all<Card>("SELECT colour FROM card"), DatabaseError);
}

TEST(Database, OfTheGameKeepsWhatCanBeReadOfADamagedFile) {
    const Sql tables =
        "CREATE TABLE card (number INTEGER PRIMARY KEY, colour TEXT);"
        "CREATE INDEX colour ON card (colour)";
    constexpr int cards = 2000;
    struct Place {
        const char* what;
        // 0 for the whole file.
        const char* page_of;
        // How many cards must be left after mending, exactly. 0 also skips the attempt on the full
        // disk.
        int least;
    };
    // Page 1 holds SQLite's header and schema, so without it no table can be found and no card
    // comes back. An index can be built again from its table. The table "feature" isn't made by
    // this test but by the Database itself, and its loss must cost no card either.
    for (const auto& [what, page_of, least] : {Place{"everything", nullptr, 0},
                                               {"an index", "colour", cards},
                                               {"what is there", "feature", cards}}) {
        const TemporaryFolder folder;
        const auto file = folder / "cards.db";
        std::streamoff page = 1;
        {
            Database whole(file);
            whole.prepare("cards", {tables});
            Transaction all(whole);
            for (int i = 0; i < cards; ++i) whole.run("INSERT INTO card VALUES (?, 'blue')", i);
            all.commit();
            if (page_of)
                page = *whole.first<int>("SELECT rootpage FROM sqlite_schema WHERE name = ?", page_of);
        }
        // SQLite counts pages from 1, so page 1 begins at byte 0 and page 3 at 8192. Opening with
        // in and out together keeps the rest of the file; out alone would empty it.
        std::fstream(file, std::ios::in | std::ios::out).seekp((page - 1) * 4096) << std::string(4096, 'x');
        // Without Damaged::mended a damaged file is refused, and the message has to name it.
        try {
            Database refused(file);
            ADD_FAILURE() << what;
        } catch (const DatabaseError& error) {
            EXPECT_NE(std::string(error.what()).find(file.string()), std::string::npos);
        }
        if (least) {
            rlimit usual{};
            ::getrlimit(RLIMIT_FSIZE, &usual);
            // Plays a full disk: 40000 bytes are less than ten pages. The hard limit stays as it
            // was, or the soft one could not be raised again afterwards.
            const rlimit full{.rlim_cur = 40'000, .rlim_max = usual.rlim_max};
            // A write beyond the limit raises this signal, which ends the process by default.
            // Ignored, it lets the write fail with an error that SQLite can report.
            const auto previous = ::signal(SIGXFSZ, SIG_IGN);
            ::setrlimit(RLIMIT_FSIZE, &full);
            EXPECT_THROW(Database(file, Database::Damaged::mended), DatabaseError) << what;
            ::setrlimit(RLIMIT_FSIZE, &usual);
            ::signal(SIGXFSZ, previous);
        }
        // The first start ends too early.
        EXPECT_TRUE(Database(file, Database::Damaged::mended).wasMended()) << what;
        // The mended file has taken the place of the damaged one, so later starts find nothing to
        // mend and prepare finds its tables already made.
        for (int starts = 0; starts < 2; ++starts) {
            Database mended(file, Database::Damaged::mended);
            EXPECT_FALSE(mended.wasMended()) << what;
            mended.prepare("cards", {tables});
            EXPECT_EQ(mended.first<int>("SELECT count(*) FROM card"), least) << what;
        }
        // The damaged file is kept under the first number. Neither the attempt that failed nor the
        // starts after it may leave a second copy.
        EXPECT_TRUE(std::filesystem::exists(folder / "cards.db.damaged1"));
        EXPECT_FALSE(std::filesystem::exists(folder / "cards.db.damaged2"));
    }
}

// Rows without a key come once, though the file is read from both ends. What somebody wore who is lost is
// free again; but whoever owned something that goes with its owner is back.
TEST(Database, OfTheGameIsMendedWithoutDoublesAndWithoutGhosts) {
    const TemporaryFolder folder;
    const auto file = folder / "cards.db";
    // Each table refers to its player in another way, which decides what happens when the player
    // is lost: NOT NULL and CASCADE need the player back, SET NULL lets go of it. Gift and letter
    // have no key of their own, so nothing but the mending keeps their rows from coming twice.
    const Sql tables =
        "CREATE TABLE player (id INTEGER PRIMARY KEY, name TEXT NOT NULL);"
        "CREATE TABLE gift (player INTEGER NOT NULL REFERENCES player);"
        "CREATE TABLE coat (id INTEGER PRIMARY KEY, worn_by INTEGER REFERENCES player ON DELETE SET NULL);"
        "CREATE TABLE letter (reader INTEGER REFERENCES player ON DELETE CASCADE);"
        "CREATE TABLE room (id INTEGER PRIMARY KEY AUTOINCREMENT, type INTEGER);"
        "CREATE UNIQUE INDEX of_player ON gift (player)";
    int page = 0;
    {
        Database whole(file);
        whole.prepare("cards", {tables});
        for (const int player : {1, 2, 3}) whole.run("INSERT INTO player VALUES (?, 'Anna')", player);
        for (const int player : {1, 2}) whole.run("INSERT INTO gift VALUES (?)", player);
        for (const int player : {1, 3}) whole.run("INSERT INTO coat VALUES (?1, ?1)", player);
        whole.run("INSERT INTO letter VALUES (2)");
        for (const int type : {7, 8}) whole.run("INSERT INTO room (type) VALUES (?)", type);
        // The rooms got the ids 1 and 2. AUTOINCREMENT remembers the 2 although its row is gone,
        // and mending must carry that over: the next room gets 3.
        whole.run("DELETE FROM room WHERE type = 8");
        page = *whole.first<int>("SELECT rootpage FROM sqlite_schema WHERE name = 'player'");
    }
    // Three players fit on one page, so all of them are lost with it.
    std::fstream(file, std::ios::in | std::ios::out).seekp((page - 1) * 4096) << std::string(4096, 'x');
    Database mended(file, Database::Damaged::mended);
    EXPECT_EQ(mended.all<int>("SELECT player FROM gift ORDER BY player"), (std::vector{1, 2}));
    EXPECT_TRUE(mended.has("SELECT 1 FROM sqlite_schema WHERE name = 'of_player'"));
    // A gift brings back 1, a gift and a letter bring back 2. Player 3 had just a coat and stays
    // away.
    EXPECT_EQ(mended.all<int>("SELECT id FROM player ORDER BY id"), (std::vector{1, 2}));
    // Coat 1 is free too, though player 1 is back for the sake of the gift.
    EXPECT_EQ(mended.first<int>("SELECT count(*) FROM coat WHERE worn_by IS NULL"), 2);
    EXPECT_EQ(mended.first<int>("SELECT reader FROM letter"), 2)
        << "without a reader it would be for everybody";
    EXPECT_EQ(mended.first<int>("INSERT INTO room (type) VALUES (9) RETURNING id"), 3)
        << "something may still remember the second";
}

TEST(Database, OfTheGameIsAsItWasAtTheLastStartWhenMuchIsLost) {
    const TemporaryFolder folder;
    const auto file = folder / "cards.db";
    // The pointer it returns is temporary where it is used, so the database is closed again at the
    // end of that statement. Every call is thus a whole start and end of the server.
    const auto start = [&] {
        auto database = std::make_unique<Database>(file, Database::Damaged::mended);
        database->prepare("cards", {"CREATE TABLE card (number INTEGER)"});
        return database;
    };
    start()->run("INSERT INTO card VALUES (1)");
    start()->run("INSERT INTO card VALUES (2)");
    std::fstream(file, std::ios::in | std::ios::out) << std::string(4096, 'x');
    // Card 2 was written after the second start, at which there was just card 1.
    EXPECT_EQ(start()->all<int>("SELECT number FROM card"), std::vector{1});
    start()->run("INSERT INTO card VALUES (3)");
    std::filesystem::resize_file(file, 0);
    // An empty file is a valid new database for SQLite. Here it has to count as damaged, or all
    // cards would be gone without a word.
    EXPECT_EQ(start()->all<int>("SELECT number FROM card"), std::vector{1});
    start()->run(
        "WITH RECURSIVE n(i) AS (SELECT 2 UNION ALL SELECT i + 1 FROM n WHERE i < 9000)"
        "INSERT INTO card SELECT i FROM n");
    start()->run("INSERT INTO card VALUES (9001)");
    // Rounds down to whole pages: 25 pages are 102400 bytes, which gives 12 * 4096. So pages 13 to
    // 24 are overwritten, too many to go on with what is left, and card 9001 is given up for a
    // complete older state.
    const auto half = std::filesystem::file_size(file) / 8192 * 4096;
    std::fstream(file, std::ios::in | std::ios::out).seekp(half) << std::string(half, 'x');
    EXPECT_EQ(start()->first<int>("SELECT count(*) FROM card"), 9000);
}

// What players own lies in one place, and is little beside what the town's neighbours own. And a page of
// litter takes nothing else with it.
TEST(Database, OfTheGameIsAsItWasAtTheLastStartWhenThePlayersOwnIsLost) {
    constexpr int page = 4096;
    for (const bool is_litter : {false, true}) {
        const TemporaryFolder folder;
        const auto file = folder / "cards.db";
        const auto start = [&] {
            auto database = std::make_unique<Database>(file, Database::Damaged::mended);
            database->prepare("cards", {"CREATE TABLE player (id INTEGER PRIMARY KEY, account INTEGER);"
                                        "INSERT INTO player VALUES (1, -1), (2, 0);"
                                        "CREATE TABLE litter (player INTEGER);"
                                        "INSERT INTO litter VALUES (2);"
                                        "CREATE TABLE card (player INTEGER)"});
            return database;
        };
        // The first 9000 cards go to player 1, the last 200 to player 2. Written last, those lie
        // at the end of the file.
        start()->run(
            "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 9200)"
            "INSERT INTO card SELECT 1 + (i > 9000) FROM n");
        const int litter = *start()->first<int>("SELECT rootpage FROM sqlite_schema WHERE name = 'litter'");
        // Comes after one more start, so the 201st card is in the file but not in the state kept
        // from that start. The count at the end tells the two apart.
        start()->run("INSERT INTO card VALUES (2)");
        const auto pages = static_cast<int>(std::filesystem::file_size(file) / page);
        // Either the one page of litter, or the last two pages of the file: of 30 pages those that
        // begin at 28 * 4096.
        std::fstream(file, std::ios::in | std::ios::out).seekp((is_litter ? litter - 1 : pages - 2) * page)
            << std::string((is_litter ? 1 : 2) * page, 'x');
        EXPECT_EQ(start()->first<int>("SELECT count(*) FROM card WHERE player = 2"), is_litter ? 201 : 200);
    }
}

// The log of the damaged file still lies there.
TEST(Database, OfTheGameIsMendedAlsoWhenThePowerGoesMeanwhile) {
    const TemporaryFolder folder;
    const auto file = folder / "cards.db", log = folder / "cards.db-wal", old_log = folder / "log";
    const auto fill = [&](int cards) {
        Database database(file);
        database.prepare("cards", {"CREATE TABLE card (number INTEGER)"});
        for (int i = 0; i < cards; ++i) database.run("INSERT INTO card VALUES (?)", i);
        // Copied while the database is open, as SQLite removes the log when the last connection
        // closes. The second call skips this and leaves the log of the first, with its 3 cards.
        std::filesystem::copy_file(log, old_log, std::filesystem::copy_options::skip_existing);
    };
    fill(3);
    std::filesystem::remove(file);
    fill(2000);
    // This is how things lie when the power goes after the mended file is finished and before it
    // has the damaged one's name. Opening must take it up without applying the old log to it.
    std::filesystem::rename(file, folder / "cards.db.mended");
    std::filesystem::rename(old_log, log);
    EXPECT_EQ(Database(file).first<int>("SELECT count(*) FROM card"), 2000);
}

// The log stays short, and reaches the disk without anybody's doing.
TEST(Database, WritesItsLogBack) {
    const TemporaryFolder folder;
    const auto file = folder / "cards.db";
    Database database(file);
    database.prepare("cards", {"CREATE TABLE card (colour TEXT)"});
    const auto size = std::filesystem::file_size(file);
    // Goes to the log first. The file itself grows when the log is written back, which has to
    // happen here while the database stays open and nobody calls it.
    database.run("INSERT INTO card VALUES (?)", std::string(100'000, 'b'));
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (std::filesystem::file_size(file) < size + 100'000 && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_GE(std::filesystem::file_size(file), size + 100'000);
    // With players' addresses in it, it is nobody else's.
    for (const char* part : {"cards.db", "cards.db-wal"})
        EXPECT_EQ(std::filesystem::status(folder / part).permissions(), std::filesystem::perms(0600));
}

TEST(Database, TablesGrowWithTheGameAndNeverBack) {
    TemporaryFolder folder;
    const Sql first = "CREATE TABLE card (colour TEXT)",
              second = "ALTER TABLE card ADD count INTEGER DEFAULT 7";
    {
        Database old(folder / "cards.db");
        old.prepare("cards", {first});
        old.run("INSERT INTO card VALUES ('blue')");
    }
    {
        Database newer(folder / "cards.db");
        newer.prepare("cards", {first, second});
        // Statements that have run are not run again: a second ALTER TABLE would fail, as the
        // column is there.
        newer.prepare("cards", {first, second});
        EXPECT_EQ(newer.first<int>("SELECT count FROM card"), 7);
    }
    {
        Database old(folder / "cards.db");
        EXPECT_THROW(old.prepare("cards", {first}), DatabaseTooNew);
        // The feature was named to prepare, even though that threw, so it isn't an unknown one.
        // The last Database prepares nothing, and there "cards" is.
        EXPECT_NO_THROW(old.expectNoOtherFeature());
    }
    Database older(folder / "cards.db");
    EXPECT_THROW(older.expectNoOtherFeature(), DatabaseTooNew);
}

}  // namespace
