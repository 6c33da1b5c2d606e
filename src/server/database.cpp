#include "server/database.h"

#include <sqlite3.h>

namespace server {
namespace {

// Answers that were given survive the end of the process, however it ends: whatever is committed lies in the
// log beside the file, and the next start reads it. One server at a time has the file.
constexpr const char* settings =
    "PRAGMA locking_mode = EXCLUSIVE;"
    "PRAGMA journal_mode = WAL;"
    "PRAGMA synchronous = NORMAL;"
    "PRAGMA foreign_keys = ON;"
    "BEGIN IMMEDIATE;"
    "CREATE TABLE IF NOT EXISTS feature (name TEXT PRIMARY KEY, version INTEGER NOT NULL) WITHOUT ROWID;"
    "COMMIT;";

}  // namespace

Database::Database(const std::filesystem::path& file) {
    const std::string name = file.empty() ? ":memory:" : file.string();
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    try {
        if (sqlite3_open_v2(name.c_str(), &database_, flags, nullptr) != SQLITE_OK) fail("opening " + name);
        const int result = sqlite3_exec(database_, settings, nullptr, nullptr, nullptr);
        if (result == SQLITE_BUSY) throw DatabaseError(name + " is in use by another server");
        if (result != SQLITE_OK) fail("opening " + name);
    } catch (...) {
        sqlite3_close(database_);
        throw;
    }
}

Database::~Database() {
    for (const auto& [words, statement] : statements_) sqlite3_finalize(statement);
    sqlite3_close(database_);
}

void Database::prepare(std::string_view feature, const std::vector<Sql>& steps) {
    Transaction all(*this);
    const std::size_t seen =
        first<std::size_t>("SELECT version FROM feature WHERE name = ?", feature).value_or(0);
    if (seen > steps.size())
        throw DatabaseError("the stored hospitals belong to a newer version of the game (" +
                            std::string(feature) + " " + std::to_string(seen) + ")");
    for (std::size_t step = seen; step < steps.size(); ++step) execute(steps[step].words);
    if (seen < steps.size()) run("INSERT OR REPLACE INTO feature VALUES (?, ?)", feature, steps.size());
    all.commit();
}

sqlite3_stmt* Database::prepared(Sql sql, std::size_t values) {
    sqlite3_stmt*& statement = statements_[sql.words];
    if (!statement && sqlite3_prepare_v3(database_, sql.words, -1, SQLITE_PREPARE_PERSISTENT, &statement,
                                         nullptr) != SQLITE_OK) {
        fail(sql.words);
    }
    if (sqlite3_bind_parameter_count(statement) != static_cast<int>(values))
        throw DatabaseError(std::string(sql.words) + ": got " + std::to_string(values) + " values");
    return statement;
}

int Database::changes() const {
    return sqlite3_changes(database_);
}

void Database::execute(const char* words) {
    if (sqlite3_exec(database_, words, nullptr, nullptr, nullptr) != SQLITE_OK) fail(words);
}

void Database::fail(std::string_view doing) const {
    throw DatabaseError(std::string(doing) + ": " + sqlite3_errmsg(database_));
}

void Database::expectColumns(sqlite3_stmt* statement, std::size_t count) {
    const auto found = static_cast<std::size_t>(sqlite3_column_count(statement));
    if (found != count)
        throw DatabaseError(std::string(sqlite3_sql(statement)) + ": " + std::to_string(found) +
                            " columns for " + std::to_string(count) + " fields");
}

void Database::bindInteger(sqlite3_stmt* statement, int place, std::int64_t value) {
    sqlite3_bind_int64(statement, place, value);
}

void Database::bindNumber(sqlite3_stmt* statement, int place, double value) {
    sqlite3_bind_double(statement, place, value);
}

void Database::bindText(sqlite3_stmt* statement, int place, std::string_view value) {
    // Never null, which would not be equal to any text; and gone again before the caller's text is.
    sqlite3_bind_text64(statement, place, value.empty() ? "" : value.data(), value.size(), SQLITE_STATIC,
                        SQLITE_UTF8);
}

Database::Query::~Query() {
    sqlite3_reset(statement_);
    sqlite3_clear_bindings(statement_);
}

bool Database::Query::next() {
    const int result = sqlite3_step(statement_);
    if (result == SQLITE_ROW) return true;
    if (result != SQLITE_DONE) database_.fail(sqlite3_sql(statement_));
    return false;
}

std::int64_t Database::Cell::integer() const {
    return sqlite3_column_int64(statement_, column_);
}

double Database::Cell::number() const {
    return sqlite3_column_double(statement_, column_);
}

std::string Database::Cell::text() const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column_));
    return text ? std::string(text, sqlite3_column_bytes(statement_, column_)) : std::string();
}

Transaction::Transaction(Database& database) : database_(database) {
    database_.run("SAVEPOINT step");
}

Transaction::~Transaction() {
    if (!open_) return;
    try {
        database_.run("ROLLBACK TO step");
        database_.run("RELEASE step");
    } catch (const DatabaseError&) {
        // The database has undone everything by itself: whoever commits around this scope hears of it.
    }
}

void Transaction::commit() {
    database_.run("RELEASE step");
    open_ = false;
}

}  // namespace server
