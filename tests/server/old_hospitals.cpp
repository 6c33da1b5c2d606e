#include <gtest/gtest.h>
#include <sqlite3.h>

#include <filesystem>
#include <map>
#include <string>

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

// The data of early servers, as sqlite3's .dump writes them: four players who used everything that there was.
// It shows when a step of a feature's tables has changed after it landed, and what an old row lacks.
TEST(OldHospitals, GoOnOnANewServer) {
    const TemporaryFolder old, fresh;
    ask(old.path, *engine::readFile(std::filesystem::path(GAME_RESOURCES).parent_path() /
                                    "tests/server/old_hospitals.sql"));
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
    for (const auto& folder : {old.path, fresh.path}) TestServer server(folder);
    EXPECT_EQ(ask(old.path, owned), before);
    const std::string tables = "SELECT name, sql FROM sqlite_schema";
    Cells grown = ask(old.path, tables);
    for (const auto& [name, words] : ask(fresh.path, tables)) EXPECT_EQ(grown[name], words);

    const Witness witness(old.path);
    Liar liar(1);
    Evening evening(old.path, Evening::first + 7 * 86400, liar);
    for (int i = 0; i < 500; ++i) evening.lie();
    for (const auto& line : errors) EXPECT_EQ(line.find("failed"), std::string::npos) << line;
}

}  // namespace
