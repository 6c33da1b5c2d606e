#include "server/salvage.h"

#include <sqlite3.h>

#include <algorithm>
#include <iterator>
#include <memory>
#include <string_view>
#include <vector>

namespace server {
namespace {

struct Close {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using SqliteFile = std::unique_ptr<sqlite3, Close>;
using Statement = std::unique_ptr<sqlite3_stmt, Close>;

// Whoever only looks changes nothing: a log that lies beside the file may be of another one.
enum class For { reading = SQLITE_OPEN_READONLY, writing = SQLITE_OPEN_READWRITE };
SqliteFile connect(const std::string& file, For what) {
    sqlite3* database = nullptr;
    sqlite3_open_v2(file.c_str(), &database, static_cast<int>(what) | SQLITE_OPEN_NOMUTEX, nullptr);
    return SqliteFile(database);
}

Statement prepare(const SqliteFile& database, const std::string& words) {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(database.get(), words.c_str(), -1, &statement, nullptr);
    return Statement(statement);
}

// Everything here goes on after a fault: what can't be done is what is lost.
void run(const SqliteFile& database, const std::string& words) {
    sqlite3_exec(database.get(), words.c_str(), nullptr, nullptr, nullptr);
}

std::string inQuotes(std::string_view name) {
    std::string text = "\"";
    for (const char c : name) text += c == '"' ? "\"\"" : std::string(1, c);
    return text + '"';
}

std::string textIn(const Statement& row, int column) {
    const auto* const text = reinterpret_cast<const char*>(sqlite3_column_text(row.get(), column));
    return text ? text : "";
}

using Row = std::vector<std::string>;
std::vector<Row> rowsOf(const SqliteFile& database, const std::string& words) {
    std::vector<Row> rows;
    const Statement statement = prepare(database, words);
    while (statement && sqlite3_step(statement.get()) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement.get()); ++column)
            row.push_back(textIn(statement, column));
    }
    return rows;
}

struct Field {
    std::string name, type, start;
    bool is_needed, is_key;
};
std::vector<Field> fieldsOf(const SqliteFile& database, const std::string& table) {
    std::vector<Field> fields;
    for (const Row& field : rowsOf(database, "PRAGMA table_info(" + inQuotes(table) + ")"))
        fields.push_back({inQuotes(field[1]), field[2], field[4], field[3] == "1", field[5] != "0"});
    return fields;
}

// A column of a table, and the one of its owner that it refers to.
struct Reference {
    std::string column, owner, id;
    // The row stays when its owner goes, and is nobody's.
    bool outlives_owner;
};
std::vector<Reference> referencesOf(const SqliteFile& database, const std::string& table) {
    std::vector<Reference> references;
    for (const Row& key : rowsOf(database, "PRAGMA foreign_key_list(" + inQuotes(table) + ")")) {
        const auto fields = fieldsOf(database, key[2]);
        const auto id = std::ranges::find(fields, true, &Field::is_key);
        if (id != fields.end())
            references.push_back({inQuotes(key[3]), key[2], id->name, key[6] == "SET NULL"});
    }
    return references;
}

// From one end to the first place that can't be read: false when there is one. A row keeps its number: from
// the other end it comes again, and not every table has a key by which that shows.
bool copyRows(const SqliteFile& from, const SqliteFile& to, const std::string& table) {
    std::string columns, places;
    const auto add = [&](const std::string& column) {
        columns += (columns.empty() ? "" : ", ") + column;
        places += places.empty() ? "?" : ", ?";
    };
    if (prepare(from, "SELECT rowid FROM " + inQuotes(table))) add("rowid");
    for (const Field& field : fieldsOf(to, table)) add(field.name);
    const Statement read = prepare(from, "SELECT " + columns + " FROM " + inQuotes(table) + " NOT INDEXED");
    const Statement write = prepare(
        to, "INSERT OR IGNORE INTO " + inQuotes(table) + " (" + columns + ") VALUES (" + places + ")");
    int step = SQLITE_ERROR;
    while (read && write && (step = sqlite3_step(read.get())) == SQLITE_ROW) {
        for (int column = 0; column < sqlite3_column_count(read.get()); ++column)
            sqlite3_bind_value(write.get(), column + 1, sqlite3_column_value(read.get(), column));
        sqlite3_step(write.get());
        sqlite3_reset(write.get());
    }
    return step == SQLITE_DONE;
}

// They come again by themselves. All else is worth the way back.
constexpr std::string_view trifles[] = {"chat_line", "litter", "phone_call", "visit"};

// Of those who play here: the town's neighbours have far more of everything. Or all of a table that doesn't
// say whose they are.
int countRows(const SqliteFile& database, const std::string& table, const std::string& players) {
    const std::string own = " WHERE player IN (" + players + ")";
    for (const std::string& whose :
         {own, " WHERE member IN (SELECT id FROM member" + own + ")", std::string()}) {
        const auto rows = rowsOf(database, "SELECT count(*) FROM " + inQuotes(table) + whose);
        if (!rows.empty()) return std::stoi(rows[0][0]);
    }
    return 0;
}

// Else what somebody lost has worn, say, would be nobody's to take.
void freeFromLost(const SqliteFile& database, const std::string& table) {
    for (const auto& [column, owner, id, outlives_owner] : referencesOf(database, table)) {
        if (!outlives_owner) continue;
        run(database, "UPDATE " + inQuotes(table) + " SET " + column + " = NULL WHERE " + column +
                          " NOT IN (SELECT " + id + " FROM " + inQuotes(owner) + ")");
    }
}

// Of the rows of this table that refer to others: those others, where they are missing.
void replaceLost(const SqliteFile& database, const std::string& table) {
    for (const auto& [column, owner, id, outlives_owner] : referencesOf(database, table)) {
        std::string columns, values;
        for (const Field& field : fieldsOf(database, owner)) {
            if (field.is_key || !field.is_needed || !field.start.empty()) continue;
            columns += ", " + field.name;
            values += field.type == "TEXT" ? ", ''" : ", 0";
        }
        run(database, "INSERT OR IGNORE INTO " + inQuotes(owner) + " (" + id + columns +
                          ") SELECT DISTINCT " + column + values + " FROM " + inQuotes(table) + " WHERE " +
                          column + " IS NOT NULL");
    }
}

}  // namespace

bool isDamaged(const std::string& file) {
    const SqliteFile database = connect(file, For::reading);
    const Statement check = prepare(database, "PRAGMA quick_check(1)");
    if (check && sqlite3_step(check.get()) == SQLITE_ROW) return textIn(check, 0) != "ok";
    const int error = sqlite3_errcode(database.get());
    return error == SQLITE_CORRUPT || error == SQLITE_NOTADB;
}

bool salvage(const std::string& damaged, const std::string& earlier, const std::string& to) {
    const SqliteFile into = connect(to, For::writing);
    const SqliteFile from = connect(damaged, For::reading), before = connect(earlier, For::reading);
    const auto parts = [&from](const std::string& type) {
        return rowsOf(from, "SELECT name, sql FROM sqlite_schema WHERE type = '" + type +
                                "' AND sql IS NOT NULL AND name NOT LIKE 'sqlite_%'");
    };
    run(into, "BEGIN");
    const auto tables = parts("table");
    for (const Row& table : tables) run(into, table[1]);
    std::vector<std::string> torn;
    for (const Row& table : tables) {
        if (copyRows(from, into, table[0])) continue;
        run(from, "PRAGMA reverse_unordered_selects = ON");
        copyRows(from, into, table[0]);
        run(from, "PRAGMA reverse_unordered_selects = OFF");
        torn.push_back(table[0]);
    }
    // The neighbours' account is a negative one.
    const auto ids = rowsOf(before, "SELECT group_concat(id) FROM player WHERE account >= 0");
    const std::string players = ids.empty() ? "NULL" : ids[0][0];
    const auto hasLostMuch = [&](const std::string& table) {
        return std::ranges::find(trifles, table) == std::end(trifles) &&
               4 * countRows(into, table, players) < 3 * countRows(before, table, players);
    };
    const bool is_much_lost = tables.empty() || std::ranges::any_of(torn, hasLostMuch);
    const bool is_disk_full = sqlite3_get_autocommit(into.get());
    if (is_much_lost && !is_disk_full && damaged != earlier) {
        run(into, "ROLLBACK");
        return salvage(earlier, earlier, to);
    }
    // No number comes twice, also where the last one has gone.
    run(into, "DELETE FROM sqlite_sequence");
    copyRows(from, into, "sqlite_sequence");
    for (const Row& table : tables) freeFromLost(into, table[0]);
    // One may be missing because of another.
    for (std::size_t times = 0; times < tables.size(); ++times) {
        for (const Row& table : tables) replaceLost(into, table[0]);
    }
    for (const Row& index : parts("index")) run(into, index[1]);
    // On a full disk, everything may have been undone long ago, or nothing was written: nor is this.
    constexpr const char* last = "PRAGMA user_version = 1; COMMIT";
    return !sqlite3_get_autocommit(into.get()) &&
           sqlite3_exec(into.get(), last, nullptr, nullptr, nullptr) == SQLITE_OK;
}

}  // namespace server
