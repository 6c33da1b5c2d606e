#include "server/write_back.h"

#include <sqlite3.h>

#include <chrono>

namespace server {
namespace {

// What a power cut may take.
constexpr auto longest_delay = std::chrono::seconds(2);

// In pages of 4 KB: when it is worth the while before that. Whoever commits while the log goes to the disk
// may have to wait for it, so with many players it shouldn't do so all the time.
constexpr int enough_pages = 8000;

// A log that grows faster than it is written back must begin anew at some point, and then everybody waits a
// moment.
constexpr int longest_log = 16'384;

constexpr int longest_wait = 10'000;  // milliseconds

void execute(sqlite3* database, const char* words) {
    sqlite3_exec(database, words, nullptr, nullptr, nullptr);
}

sqlite3* connect(const std::string& file) {
    sqlite3* database = nullptr;
    sqlite3_open_v2(file.c_str(), &database, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    sqlite3_busy_timeout(database, longest_wait);
    // A connection knows of the log only once it has read something.
    execute(database, "SELECT count(*) FROM sqlite_schema");
    return database;
}

}  // namespace

WriteBack::WriteBack(const std::string& file)
    : database_(connect(file)), reader_(connect(file)), thread_([this] { run(); }) {}

WriteBack::~WriteBack() {
    {
        const std::lock_guard lock(mutex_);
        ending_ = true;
    }
    woken_.notify_one();
    thread_.join();
    sqlite3_close(reader_);
    sqlite3_close(database_);
}

void WriteBack::committed(int logged_pages) {
    {
        const std::lock_guard lock(mutex_);
        // Shorter than before: it has begun anew.
        new_pages_ += logged_pages - (logged_pages < logged_pages_ ? 0 : logged_pages_);
        logged_pages_ = logged_pages;
    }
    woken_.notify_one();
}

void WriteBack::run() {
    std::unique_lock lock(mutex_);
    while (!ending_) {
        woken_.wait(lock, [this] { return ending_ || new_pages_ > 0; });
        woken_.wait_for(lock, longest_delay, [this] { return ending_ || new_pages_ >= enough_pages; });
        // Whoever closes the file at the end writes everything back.
        if (ending_) return;
        new_pages_ = 0;
        lock.unlock();
        tidy();
        lock.lock();
    }
}

void WriteBack::tidy() {
    int logged = 0;
    execute(reader_, "ROLLBACK");
    execute(reader_, "BEGIN");
    execute(reader_, "SELECT count(*) FROM sqlite_schema");
    sqlite3_wal_checkpoint_v2(database_, nullptr, SQLITE_CHECKPOINT_PASSIVE, &logged, nullptr);
    if (logged < longest_log) return;
    execute(reader_, "ROLLBACK");
    sqlite3_wal_checkpoint_v2(database_, nullptr, SQLITE_CHECKPOINT_RESTART, nullptr, nullptr);
}

}  // namespace server
