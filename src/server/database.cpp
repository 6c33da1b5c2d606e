#include "server/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/files.h"
#include "engine/log.h"
#include "server/salvage.h"

namespace server {
namespace {

// Answers that were given survive the end of the process, however it ends: what is committed lies in the log
// beside the file, and the next start reads it. What a step within a transaction may have to undo stays in
// memory: else it would go to a file, page by page.
constexpr const char* settings =
    "PRAGMA journal_mode = WAL;"
    "PRAGMA synchronous = NORMAL;"
    "PRAGMA wal_autocheckpoint = 0;"
    "PRAGMA foreign_keys = ON;"
    "PRAGMA temp_store = MEMORY;"
    "CREATE TABLE IF NOT EXISTS feature (name TEXT PRIMARY KEY, version INTEGER NOT NULL) WITHOUT ROWID;";

// The only one to wait for is the thread that writes the log back, and that takes a moment: after longer and
// longer sleeps, as they are usual, everybody would wait ten times as long. Gives up after some ten seconds.
int waitForWriteBack(void*, int times) {
    ::usleep(200);
    return times < 40'000;
}

// The file itself, and what lies beside it while it is open.
constexpr const char* parts[] = {"", "-wal", "-shm"};

// Players' addresses stand in it: it is nobody else's to read. What is made beside it later takes after it.
void keepPrivate(const std::string& name) {
    const int handle = ::open(name.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (handle < 0) throw DatabaseError(name + " can't be written");
    ::close(handle);
    for (const char* part : parts) ::chmod((name + part).c_str(), 0600);
}

bool isEmpty(const std::string& name) {
    std::error_code none;
    const auto sizeOf = [&](const std::string& file) {
        return std::filesystem::exists(file, none) ? std::filesystem::file_size(file, none) : 0;
    };
    return std::filesystem::exists(name, none) && sizeOf(name) + sizeOf(name + "-wal") == 0;
}

bool isDiskFull(const std::string& name) {
    constexpr std::uintmax_t needed = 256 << 10;
    std::error_code error;
    const auto folder = std::filesystem::absolute(name, error).parent_path();
    const auto space = std::filesystem::space(folder, error);
    return !error && space.available < needed;
}

// With its log, which would else be read into the new file.
void setAside(const std::string& name) {
    for (const char* part : parts) {
        if (std::filesystem::exists(name + part)) engine::keepAside(name + part, "a new one takes its place");
    }
}

std::string mendedName(const std::string& name) {
    return name + ".mended";
}

std::string earlierName(const std::string& name) {
    return name + ".earlier";
}

void mend(const std::string& name) {
    for (const char* part : parts) std::filesystem::remove(mendedName(name) + part);
    keepPrivate(mendedName(name));
    if (!salvage(name, earlierName(name), mendedName(name)))
        throw DatabaseError(mendedName(name) + " can't be written");
    setAside(name);
    std::filesystem::rename(mendedName(name), name);
}

// What was mended when the power went, but not yet put in place.
void finishMending(const std::string& name) {
    if (std::filesystem::exists(name) || !std::filesystem::exists(mendedName(name))) return;
    setAside(name);
    std::filesystem::rename(mendedName(name), name);
}

// As it is at this start, for when nothing of the file can be read any more.
void keepCopy(Database& database, const std::string& name) {
    const std::string copy = earlierName(name), unfinished = copy + ".new";
    try {
        std::filesystem::remove(unfinished);
        keepPrivate(unfinished);
        database.run("VACUUM INTO ?", unfinished);
        std::filesystem::rename(unfinished, copy);
    } catch (const std::exception& error) {
        std::error_code none;
        std::filesystem::remove(unfinished, none);
        engine::logError(std::string("no copy is kept: ") + error.what());
    }
}

}  // namespace

Database::Database(const std::filesystem::path& file, Damaged damaged)
    : name_(file.empty() ? ":memory:" : file.string()) {
    try {
        if (!file.empty()) {
            lock(name_ + ".lock");
            finishMending(name_);
            const bool has_lost_all = isEmpty(name_) && wasUsed();
            keepPrivate(name_);
            mended_ = has_lost_all || isDamaged(name_);
            if (mended_ && damaged == Damaged::refused)
                throw DatabaseError(name_ + (has_lost_all
                                                 ? " is empty, but was not: only without it, all begin anew"
                                             : std::filesystem::exists(name_ + "-wal")
                                                 ? " is damaged, or the log beside it is not its own"
                                                 : " is damaged"));
            if (mended_) mend(name_);
        }
        open();
        if (!file.empty()) noteUse();
        if (!file.empty() && damaged == Damaged::mended && !mended_) keepCopy(*this, name_);
    } catch (...) {
        close();
        throw;
    }
}

Database::~Database() {
    close();
}

std::filesystem::path Database::fileIn(const std::filesystem::path& folder, const char* name) {
    if (folder.empty()) return {};
    std::filesystem::create_directories(folder);
    return folder / name;
}

void Database::lock(const std::string& name) {
    lock_ = ::open(name.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock_ < 0) throw DatabaseError(name + " can't be written");
    if (::flock(lock_, LOCK_EX | LOCK_NB) != 0)
        throw DatabaseInUse("another server uses this folder: it holds " + name);
}

// The file that is locked holds a character once there has been something to lose.
bool Database::wasUsed() const {
    struct stat lock {};
    return ::fstat(lock_, &lock) == 0 && lock.st_size > 0;
}

void Database::noteUse() const {
    if (!wasUsed() && ::write(lock_, "+", 1) != 1) throw DatabaseError(name_ + ".lock can't be written");
}

void Database::open() {
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    if (sqlite3_open_v2(name_.c_str(), &database_, flags, nullptr) != SQLITE_OK) fail("opening it");
    sqlite3_busy_handler(database_, waitForWriteBack, nullptr);
    execute(settings);
    if (name_ == ":memory:") return;
    write_back_ = std::make_unique<WriteBack>(name_);
    const auto committed = [](void* write_back, sqlite3*, const char*, int logged) {
        static_cast<WriteBack*>(write_back)->committed(logged);
        return SQLITE_OK;
    };
    sqlite3_wal_hook(database_, committed, write_back_.get());
}

void Database::close() {
    write_back_.reset();
    for (const auto& [words, statement] : statements_) sqlite3_finalize(statement);
    sqlite3_close(database_);
    if (lock_ >= 0) ::close(lock_);
}

void Database::prepare(std::string_view feature, const std::vector<Sql>& steps) {
    features_.emplace(feature);
    const std::size_t seen =
        first<std::size_t>("SELECT version FROM feature WHERE name = ?", feature).value_or(0);
    if (seen > steps.size())
        throw DatabaseTooNew(name_ + " belongs to a newer version of the game (" + std::string(feature) +
                             " " + std::to_string(seen) + ")");
    if (seen == steps.size()) return;
    // A table may refer to one of a feature that has its turn later.
    execute("PRAGMA foreign_keys = OFF");
    Transaction all(*this);
    for (std::size_t step = seen; step < steps.size(); ++step) {
        try {
            execute(steps[step].words);
        } catch (const DatabaseError&) {
            // The tables were saved, but not the note that they are there: by this start, or by one that
            // ended before it came here.
            const bool were_saved = mended_ || (seen == 0 && std::filesystem::exists(name_ + ".damaged1"));
            if (!were_saved) throw;
        }
    }
    run("INSERT OR REPLACE INTO feature VALUES (?, ?)", feature, steps.size());
    all.commit();
    execute("PRAGMA foreign_keys = ON");
}

bool Database::isNew() {
    return !has("SELECT 1 FROM sqlite_schema WHERE type = 'table' AND name <> 'feature'");
}

void Database::copy(Database& other) {
    sqlite3_backup* const backup = sqlite3_backup_init(database_, "main", other.database_, "main");
    if (!backup) fail("beginning a copy");
    sqlite3_backup_step(backup, -1);
    if (sqlite3_backup_finish(backup) != SQLITE_OK) fail("copying another one");
}

void Database::expectNoOtherFeature() {
    for (const std::string& feature : all<std::string>("SELECT name FROM feature")) {
        if (!features_.contains(feature))
            throw DatabaseTooNew(name_ + " belongs to a newer version of the game (" + feature + ")");
    }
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
    if (name_ != ":memory:" && isDiskFull(name_))
        throw DatabaseError(name_ + " can't be written: the disk is full");
    throw DatabaseError(name_ + ", " + std::string(doing) + ": " + sqlite3_errmsg(database_));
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

bool Transaction::isOpen() const {
    return open_ && !sqlite3_get_autocommit(database_.database_);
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
