#include <gtest/gtest.h>
#include <sqlite3.h>

#include <filesystem>
#include <map>
#include <string>

#include "data/progress.h"
#include "engine/files.h"
#include "evening.h"
#include "log_lines.h"
#include "temporary_folder.h"
#include "witness.h"

namespace {

using Cells = std::map<std::string, std::string>;

// The second column by the first.
Cells ask(const std::filesystem::path& folder, const std::string& words) {
    sqlite3* database = nullptr;
    sqlite3_open((folder / "hospitals.db").c_str(), &database);
    Cells found;
    const auto add = [](void* all, int, char** cells, char**) {
        (*static_cast<Cells*>(all))[cells[0]] = cells[1] ? cells[1] : "";
        return 0;
    };
    EXPECT_EQ(sqlite3_exec(database, words.c_str(), add, &found, nullptr), SQLITE_OK)
        << sqlite3_errmsg(database);
    sqlite3_close(database);
    return found;
}

// What sqlite3's .dump has written of an older server.
void restore(const std::filesystem::path& folder, const char* name) {
    ask(folder,
        *engine::readFile(std::filesystem::path(GAME_RESOURCES).parent_path() / "tests/server" / name));
}

// Today's server goes on with it, and has the tables of one that is new.
void update(const std::filesystem::path& folder) {
    const TemporaryFolder fresh;
    for (const auto& each : {folder, fresh.path}) TestServer server(each);
    const std::string tables = "SELECT name, sql FROM sqlite_schema";
    Cells grown = ask(folder, tables);
    for (const auto& [name, words] : ask(fresh.path, tables)) EXPECT_EQ(grown[name], words);
}

// The tables of all features, and nobody in them: a step that has landed is still what it was.
TEST(OldHospitals, HadTheTablesOfToday) {
    const TemporaryFolder old;
    restore(old.path, "old_tables.sql");
    update(old.path);
}

// The data of early servers: four players who used everything that there was. It shows what an old row lacks.
TEST(OldHospitals, GoOnOnANewServer) {
    const TemporaryFolder old;
    restore(old.path, "old_hospitals.sql");
    const std::string owned =
        "SELECT 'records', group_concat(player || key || value) FROM record"
        " UNION ALL SELECT 'stock', group_concat(player || ' ' || item || ' ' || number) FROM stock"
        " UNION ALL SELECT 'rooms', group_concat(id) FROM room"
        " UNION ALL SELECT 'staff', group_concat(id) FROM member"
        " UNION ALL SELECT 'devices', group_concat(id) FROM device"
        " UNION ALL SELECT 'gear', group_concat(id) FROM gear"
        " UNION ALL SELECT 'unions', group_concat(player || ' ' || home) FROM union_member"
        " UNION ALL SELECT 'visits', group_concat(owner || ' ' || visitor) FROM visit"
        " UNION ALL SELECT 'shields', group_concat(player || ' ' || other) FROM chat_shield";
    const Cells before = ask(old.path, owned);
    const ErrorLines errors;
    update(old.path);
    EXPECT_EQ(ask(old.path, owned), before);

    const Witness witness(old.path);
    Liar liar(1);
    Evening evening(old.path, Evening::first + 7 * 86400, liar);
    for (int i = 0; i < 500; ++i) evening.lie();
    for (const auto& line : errors) EXPECT_EQ(line.find("failed"), std::string::npos) << line;
}

// It knew of a quest only how much of it was done.
TEST(OldHospitals, GoOnWithTheQuestAtWhichTheyStood) {
    const TemporaryFolder old;
    const auto told = [&old] {
        TestServer server(old.path);
        TestGame game(server);
        game.logIn();
        return game.ask("get_questsystem_info", Value::table(), "get_questsystem_info_resp");
    };
    told();
    ask(old.path,
        "ALTER TABLE quest DROP COLUMN goal; ALTER TABLE quest DROP COLUMN target;"
        "UPDATE feature SET version = 10 WHERE name = 'quests';"
        "UPDATE quest SET id = 59199, before = -300, told = 300");
    EXPECT_EQ(told(), (Value{{"qid", "59199"}, {"num", "300"}, {"state", false}}));
}

// They stayed until a race was over, with a date of joining that was still to come. Whoever leads is welcome.
TEST(OldHospitals, LoseWhomTheirUnionHadBanned) {
    const TemporaryFolder old;
    restore(old.path, "old_hospitals.sql");
    ask(old.path,
        "INSERT INTO union_member VALUES (222766332, 1, 3, 1800000000);"
        "INSERT INTO union_ban VALUES (1, 222766332, 1700442000), (1, 220488979, 1700442000)");
    update(old.path);
    EXPECT_EQ(ask(old.path, "SELECT player, home FROM union_member"), (Cells{{"220488979", "1"}}));
    EXPECT_EQ(ask(old.path, "SELECT player, home FROM union_outcast"), (Cells{{"222766332", "1"}}));
}

// Levels above 20 took less then. Whoever had nearly done one still has.
TEST(OldHospitals, AreAsFarOnTheirWayToTheNextLevel) {
    const TemporaryFolder old;
    restore(old.path, "old_hospitals.sql");
    ask(old.path,
        "DELETE FROM record WHERE key IN ('hl', 'h_exp');"
        "INSERT INTO record VALUES (220488979, 'hl', 30), (220488979, 'h_exp', 90000),"
        " (118921805, 'hl', 90), (118921805, 'h_exp', 620000)");
    update(old.path);
    const Cells now = ask(old.path, "SELECT player, value FROM record WHERE key = 'h_exp'");
    EXPECT_GT(levelShare(30, std::stoll(now.at("220488979"))), 90);
    EXPECT_GT(levelShare(90, std::stoll(now.at("118921805"))), 75);
}

// From then on, the server remembers what each level took when it was there last.
TEST(OldHospitals, KeepTheirShareWhenALevelTakesMore) {
    const TemporaryFolder old;
    restore(old.path, "old_hospitals.sql");
    update(old.path);
    const auto needed = HospitalLevelRow::get(30)->exp;
    ask(old.path,
        "DELETE FROM record WHERE key IN ('hl', 'h_exp');"
        "INSERT INTO record VALUES (220488979, 'hl', 30), (220488979, 'h_exp', 900),"
        " (118921805, 'hl', 31), (118921805, 'h_exp', 900);"
        "UPDATE level_took SET exp = 1000 WHERE level = 30");
    for (int start = 0; start < 2; ++start) {
        update(old.path);
        const Cells now = ask(old.path, "SELECT player, value FROM record WHERE key = 'h_exp'");
        EXPECT_EQ(now.at("220488979"), std::to_string(std::int64_t{needed} * 9 / 10));
        EXPECT_EQ(now.at("118921805"), "900");
    }
}

TEST(OldHospitals, GetBackOnceWhatTheyHavePaidForLandThatCostsLessNow) {
    const TemporaryFolder old;
    restore(old.path, "old_hospitals.sql");
    ask(old.path,
        "DELETE FROM land;"
        "INSERT INTO land VALUES (220488979, 91), (220488979, 92), (220488979, 93)");
    for (int start = 0; start < 2; ++start) update(old.path);
    EXPECT_EQ(ask(old.path,
                  "SELECT item, group_concat(player || ' ' || number) FROM letter WHERE item > 0"
                  " GROUP BY item"),
              (Cells{{"60001", "220488979 81"}, {"60002", "220488979 81"}, {"60003", "220488979 81"}}));
}

}  // namespace
