/*
 * Runs SQL on one SQLite database in memory. A call prepares its statement, binds the values in
 * their order and steps through the rows, handing each to the callback before it goes on. What
 * SQLite refuses becomes a std::runtime_error with the words of the statement, and the statement
 * is finalized on every way out.
 */
#include "app/local_database.h"

#include <sqlite3.h>

#include <stdexcept>

namespace {

struct Finalize {
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};

}  // namespace

void LocalDatabase::Close::operator()(sqlite3* database) const {
    sqlite3_close(database);
}

LocalDatabase::LocalDatabase() {
    sqlite3* database = nullptr;
    const int result = sqlite3_open(":memory:", &database);
    // Owned before the result is looked at: SQLite usually gives a handle even when opening fails,
    // and that must be closed too.
    database_.reset(database);
    if (result != SQLITE_OK) throw std::runtime_error("there is no memory for the game's own tables");
}

void LocalDatabase::each(Sql sql, Values values, const std::function<void(const Row&)>& found) {
    const auto fail = [&] {
        throw std::runtime_error(std::string(sql.words) + ": " + sqlite3_errmsg(database_.get()));
    };
    sqlite3_stmt* prepared = nullptr;
    // Only the first statement in the words is prepared; what follows its semicolon is not run.
    if (sqlite3_prepare_v2(database_.get(), sql.words, -1, &prepared, nullptr) != SQLITE_OK) fail();
    const std::unique_ptr<sqlite3_stmt, Finalize> statement(prepared);
    // SQLite would silently take a parameter without a value as NULL.
    if (sqlite3_bind_parameter_count(prepared) != static_cast<int>(values.size()))
        throw std::runtime_error(std::string(sql.words) + ": got " + std::to_string(values.size()) +
                                 " values");
    int place = 0;
    for (const Value& value : values) {
        // Parameters count from 1, unlike columns.
        ++place;
        if (const auto* number = std::get_if<std::int64_t>(&value.value_)) {
            sqlite3_bind_int64(prepared, place, *number);
        } else if (const auto* fraction = std::get_if<double>(&value.value_)) {
            sqlite3_bind_double(prepared, place, *fraction);
        } else {
            const auto text = std::get<std::string_view>(value.value_);
            // Never null, which would not be equal to any text.
            sqlite3_bind_text64(prepared, place, text.empty() ? "" : text.data(), text.size(),
                                SQLITE_TRANSIENT, SQLITE_UTF8);
        }
    }
    int result = sqlite3_step(prepared);
    for (; result == SQLITE_ROW; result = sqlite3_step(prepared)) {
        // The row reads from the statement itself, so it is good only until the callback returns.
        if (found) found(Row(prepared));
    }
    if (result != SQLITE_DONE) fail();
}

std::int64_t LocalDatabase::Row::integer(int column) const {
    return sqlite3_column_int64(statement_, column);
}

double LocalDatabase::Row::number(int column) const {
    return sqlite3_column_double(statement_, column);
}

std::string LocalDatabase::Row::text(int column) const {
    const auto* const text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
    // The length comes from SQLite, so a zero byte inside does not cut the text short.
    return text ? std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement_, column)))
                : std::string();
}
