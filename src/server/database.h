#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "server/write_back.h"

struct sqlite3;
struct sqlite3_stmt;

namespace server {

// The words of a statement. Only a literal will do: nothing that a player sends can become SQL.
class Sql {
 public:
    consteval Sql(const char* words) : words(words) {}
    const char* const words;
};

// Says what was expected of the database and what it answered.
struct DatabaseError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Another server has this file open.
struct DatabaseInUse : DatabaseError {
    using DatabaseError::DatabaseError;
};

// A newer version of the game has written it.
struct DatabaseTooNew : DatabaseError {
    using DatabaseError::DatabaseError;
};

// Everything that the server remembers. A row is read as a struct whose fields take the columns in their
// order, or as a single number or text; an empty cell is 0 or "".
//
//     struct Card { int colour; std::int64_t count; };
//     for (const Card& card : database.all<Card>("SELECT colour, count FROM card WHERE player = ?", id)) ...
//     database.run("UPDATE card SET count = count - ? WHERE player = ? AND colour = ?", price, id, blue);
class Database {
 public:
    // A damaged file can't be opened. Where nobody looks after it, a new one takes its place, with everything
    // that could still be read.
    enum class Damaged { refused, mended };

    // In this file, or in memory when there is none. Throws a DatabaseInUse when another server has it open.
    explicit Database(const std::filesystem::path& file = {}, Damaged damaged = Damaged::refused);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // Where a server keeps it in its folder, which is made if it isn't there; none for a server without one.
    static std::filesystem::path fileIn(const std::filesystem::path& folder, const char* name);

    // Changes rows, and tells how many.
    template <class... Values>
    int run(Sql sql, const Values&... values);
    template <class Row, class... Values>
    std::vector<Row> all(Sql sql, const Values&... values);
    // Also for an INSERT or UPDATE that ends in RETURNING.
    template <class Row, class... Values>
    std::optional<Row> first(Sql sql, const Values&... values);
    // Whether there is such a row.
    template <class... Values>
    bool has(Sql sql, const Values&... values);

    // Brings the tables of a feature to its newest version: runs the steps that this database hasn't seen.
    // Meanwhile nobody looks after references: what a step deletes takes nothing else with it.
    void prepare(std::string_view feature, const std::vector<Sql>& steps);

    // Whether nobody has made a table in it yet.
    bool isNew();
    // Becomes like another one, with all that is in it.
    void copy(Database& other);

    // When all features have prepared theirs: others come from a newer version, and nobody here would look
    // after them. Throws then.
    void expectNoOtherFeature();

    // The file was damaged, and something may be missing now.
    bool wasMended() const { return mended_; }

 private:
    friend class Transaction;
    friend class TableWriter;

    // A prepared statement for as long as its rows are read.
    class Query {
     public:
        Query(Database& database, sqlite3_stmt* statement) : database_(database), statement_(statement) {}
        ~Query();
        Query(const Query&) = delete;
        Query& operator=(const Query&) = delete;

        bool next();
        sqlite3_stmt* statement() const { return statement_; }

     private:
        Database& database_;
        sqlite3_stmt* statement_;
    };

    // One cell, which becomes what the field that it lands in holds.
    class Cell {
     public:
        Cell() = default;
        Cell(sqlite3_stmt* statement, int column) : statement_(statement), column_(column) {}

        template <class Field>
        requires std::is_arithmetic_v<Field> || std::is_enum_v<Field> || std::same_as<Field, std::string>
        operator Field() const {
            if constexpr (std::same_as<Field, std::string>) {
                return text();
            } else if constexpr (std::is_floating_point_v<Field>) {
                return static_cast<Field>(number());
            } else {
                return static_cast<Field>(integer());
            }
        }

     private:
        std::int64_t integer() const;
        double number() const;
        std::string text() const;

        sqlite3_stmt* statement_ = nullptr;
        int column_ = 0;
    };

    template <class Row, class... cells>
    static constexpr std::size_t fields() {
        if constexpr (requires { Row{cells()..., Cell()}; }) {
            return fields<Row, cells..., Cell>();
        } else {
            return sizeof...(cells);
        }
    }
    template <class Row>
    static Row read(sqlite3_stmt* statement) {
        if constexpr (std::is_aggregate_v<Row>) {
            constexpr std::size_t count = fields<Row>();
            expectColumns(statement, count);
            return [&]<std::size_t... Place>(std::index_sequence<Place...>) {
                return Row{Cell(statement, Place)...};
            }
            (std::make_index_sequence<count>());
        } else {
            expectColumns(statement, 1);
            return Cell(statement, 0);
        }
    }
    static void expectColumns(sqlite3_stmt* statement, std::size_t count);

    template <class Value>
    static void bind(sqlite3_stmt* statement, int place, const Value& value) {
        if constexpr (std::is_floating_point_v<Value>) {
            bindNumber(statement, place, value);
        } else if constexpr (std::is_arithmetic_v<Value> || std::is_enum_v<Value>) {
            bindInteger(statement, place, static_cast<std::int64_t>(value));
        } else {
            bindText(statement, place, value);
        }
    }
    static void bindInteger(sqlite3_stmt* statement, int place, std::int64_t value);
    static void bindNumber(sqlite3_stmt* statement, int place, double value);
    static void bindText(sqlite3_stmt* statement, int place, std::string_view value);

    template <class... Values>
    sqlite3_stmt* filled(Sql sql, const Values&... values) {
        sqlite3_stmt* const statement = prepared(sql, sizeof...(values));
        int place = 0;
        (bind(statement, ++place, values), ...);
        return statement;
    }
    sqlite3_stmt* prepared(Sql sql, std::size_t values);
    int changes() const;
    void execute(const char* words);
    [[noreturn]] void fail(std::string_view doing) const;

    void lock(const std::string& name);
    bool wasUsed() const;
    void noteUse() const;
    void open();
    void close();

    // Held for as long as the file is open.
    int lock_ = -1;
    sqlite3* database_ = nullptr;
    std::string name_;
    std::set<std::string, std::less<>> features_;
    bool mended_ = false;
    std::unique_ptr<WriteBack> write_back_;
    // By the address of the words: a literal never moves.
    std::unordered_map<const char*, sqlite3_stmt*> statements_;
};

// All or nothing: what isn't committed when the scope ends has never happened. They can stand inside each
// other; only the outermost one writes.
class Transaction {
 public:
    explicit Transaction(Database& database);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;

    void commit();
    // Some faults make the database undo everything by itself: what comes after them would be stored alone.
    bool isOpen() const;

 private:
    Database& database_;
    const bool inside_;  // another one
    bool open_ = true;
};

template <class... Values>
int Database::run(Sql sql, const Values&... values) {
    Query query(*this, filled(sql, values...));
    while (query.next()) {
    }
    return changes();
}

template <class Row, class... Values>
std::vector<Row> Database::all(Sql sql, const Values&... values) {
    Query query(*this, filled(sql, values...));
    std::vector<Row> rows;
    while (query.next()) rows.push_back(read<Row>(query.statement()));
    return rows;
}

template <class... Values>
bool Database::has(Sql sql, const Values&... values) {
    return Query(*this, filled(sql, values...)).next();
}

template <class Row, class... Values>
std::optional<Row> Database::first(Sql sql, const Values&... values) {
    Query query(*this, filled(sql, values...));
    if (!query.next()) return std::nullopt;
    return read<Row>(query.statement());
}

}  // namespace server
