#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

// Tables in memory, for as long as the program runs: what they hold outlives a visit to somebody else and a
// reload, and nothing comes to the disk.
//
//     auto& database = application().database;
//     database.run("CREATE TABLE IF NOT EXISTS patient (id TEXT, player TEXT, floor INTEGER)");
//     database.run("INSERT INTO patient VALUES (?, ?, ?)", {id, app().player_id, 1});
//     database.each("SELECT id, floor FROM patient WHERE player = ?", {app().player_id},
//                   [&](const LocalDatabase::Row& row) { add(row.text(0), row.integer(1)); });
class LocalDatabase {
 public:
    // The words of a statement. Only a literal will do: values are bound, and never become SQL.
    class Sql {
     public:
        consteval Sql(const char* words) : words(words) {}
        const char* const words;
    };

    class Value {
     public:
        Value(std::integral auto number) : value_(static_cast<std::int64_t>(number)) {}
        Value(std::floating_point auto number) : value_(static_cast<double>(number)) {}
        Value(std::string_view text) : value_(text) {}
        Value(const std::string& text) : value_(std::string_view(text)) {}
        Value(const char* text) : value_(std::string_view(text)) {}

     private:
        friend class LocalDatabase;
        std::variant<std::int64_t, double, std::string_view> value_;
    };
    using Values = std::initializer_list<Value>;

    // One that was found; its columns count from 0. An empty cell is 0 or "".
    class Row {
     public:
        std::int64_t integer(int column) const;
        double number(int column) const;
        std::string text(int column) const;

     private:
        friend class LocalDatabase;
        explicit Row(sqlite3_stmt* statement) : statement_(statement) {}
        sqlite3_stmt* statement_;
    };

    LocalDatabase();

    // A statement that fails throws a std::runtime_error, and has changed nothing.
    void run(Sql sql, Values values = {}) { each(sql, values, nullptr); }
    void each(Sql sql, Values values, const std::function<void(const Row&)>& found);

 private:
    struct Close {
        void operator()(sqlite3* database) const;
    };
    std::unique_ptr<sqlite3, Close> database_;
};
