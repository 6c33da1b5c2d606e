#include "server/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/files.h"

namespace server {
namespace {

// Answers that were given survive the end of the process, however it ends: what is committed lies in the log
// beside the file, and the next start reads it.
constexpr const char* settings =
    "PRAGMA journal_mode = WAL;"
    "PRAGMA synchronous = NORMAL;"
    "PRAGMA wal_autocheckpoint = 0;"
    "PRAGMA foreign_keys = ON;"
    "CREATE TABLE IF NOT EXISTS feature (name TEXT PRIMARY KEY, version INTEGER NOT NULL) WITHOUT ROWID;";

// In pages of 4 KB: when tidying is worth the while.
constexpr int enough_pages = 1000;

// A log that grows faster than it is tidied up must begin anew at some point, and then everybody waits a
// moment.
constexpr int longest_log = 65536;
constexpr int longest_wait = 10'000;  // milliseconds

sqlite3* connect(const std::string& name) {
    sqlite3* database = nullptr;
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    sqlite3_open_v2(name.c_str(), &database, flags, nullptr);
    sqlite3_busy_timeout(database, longest_wait);
    return database;
}

bool isDamaged(const std::string& name) {
    sqlite3* const database = connect(name);
    sqlite3_stmt* check = nullptr;
    sqlite3_prepare_v2(database, "PRAGMA quick_check(1)", -1, &check, nullptr);
    const bool answers = check && sqlite3_step(check) == SQLITE_ROW;
    const int error = sqlite3_errcode(database);
    const auto* const found =
        reinterpret_cast<const char*>(answers ? sqlite3_column_text(check, 0) : nullptr);
    const bool damaged =
        found ? std::string_view(found) != "ok" : error == SQLITE_CORRUPT || error == SQLITE_NOTADB;
    sqlite3_finalize(check);
    sqlite3_close(database);
    return damaged;
}

// With its log, which would else be read into the new file.
void setAside(const std::string& name) {
    for (const char* part : {"", "-wal", "-shm"}) {
        if (std::filesystem::exists(name + part)) engine::keepAside(name + part, "a new one takes its place");
    }
}

}  // namespace

Database::Database(const std::filesystem::path& file, Damaged damaged) {
    try {
        if (!file.empty()) lock(file.string() + ".lock");
        if (!file.empty() && damaged == Damaged::kept_aside && isDamaged(file.string()))
            setAside(file.string());
        open(file.empty() ? ":memory:" : file.string());
        if (!file.empty()) tidying_ = connect(file.string());
    } catch (...) {
        close();
        throw;
    }
}

Database::~Database() {
    close();
}

void Database::lock(const std::string& name) {
    lock_ = ::open(name.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock_ < 0) throw DatabaseError(name + " can't be written");
    if (::flock(lock_, LOCK_EX | LOCK_NB) != 0)
        throw DatabaseInUse("another server uses this folder: it holds " + name);
}

void Database::open(const std::string& name) {
    database_ = connect(name);
    execute(settings);
    const auto count = [](void* self, sqlite3*, const char*, int logged) {
        auto& database = *static_cast<Database*>(self);
        // Shorter than before: it has begun anew.
        const int before = logged < database.logged_pages_ ? 0 : database.logged_pages_;
        database.new_pages_ += logged - before;
        database.logged_pages_ = logged;
        return SQLITE_OK;
    };
    sqlite3_wal_hook(database_, count, this);
}

void Database::close() {
    for (const auto& [words, statement] : statements_) sqlite3_finalize(statement);
    sqlite3_close(tidying_);
    sqlite3_close(database_);
    if (lock_ >= 0) ::close(lock_);
}

bool Database::isTidyingDue() {
    if (new_pages_ < enough_pages) return false;
    new_pages_ = 0;
    return true;
}

void Database::tidy() {
    int logged = 0;
    sqlite3_wal_checkpoint_v2(tidying_, nullptr, SQLITE_CHECKPOINT_PASSIVE, &logged, nullptr);
    if (logged >= longest_log)
        sqlite3_wal_checkpoint_v2(tidying_, nullptr, SQLITE_CHECKPOINT_RESTART, nullptr, nullptr);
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

// The outermost one takes the right to write at once: a transaction that has read can't wait for it any more.
Transaction::Transaction(Database& database)
    : database_(database), inside_(!sqlite3_get_autocommit(database.database_)) {
    if (inside_) {
        database_.run("SAVEPOINT step");
    } else {
        database_.run("BEGIN IMMEDIATE");
    }
}

Transaction::~Transaction() {
    if (!open_) return;
    try {
        if (inside_) {
            database_.run("ROLLBACK TO step");
            database_.run("RELEASE step");
        } else {
            database_.run("ROLLBACK");
        }
    } catch (const DatabaseError&) {
        // The database has undone everything by itself: whoever commits around this scope hears of it.
    }
}

void Transaction::commit() {
    if (inside_) {
        database_.run("RELEASE step");
    } else {
        database_.run("COMMIT");
    }
    open_ = false;
}

}  // namespace server
