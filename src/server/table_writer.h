#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "server/database.h"

namespace server {

// Fills tables whose names stand in a file that comes with the program, not in its source. What this database
// doesn't know is left out: the file may be older.
class TableWriter {
 public:
    // Nothing, a number, or a text, which becomes what the column holds.
    using Cell = std::variant<std::monostate, std::int64_t, std::string_view>;

    TableWriter(Database& database, std::string_view table, const std::vector<std::string_view>& columns);
    ~TableWriter();
    TableWriter(const TableWriter&) = delete;
    TableWriter& operator=(const TableWriter&) = delete;

    bool knows(std::string_view column) const { return known_.contains(column); }
    // Everything of a player's, and with it what refers to it.
    void clear(std::int64_t player);
    // In the order of the columns. One that is there already is replaced.
    void add(const std::vector<Cell>& cells);

 private:
    Database& database_;
    const std::string table_;
    std::set<std::string, std::less<>> known_;
    // Where each parameter comes from.
    std::vector<std::size_t> places_;
    sqlite3_stmt* statement_ = nullptr;
};

}  // namespace server
