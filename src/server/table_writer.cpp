/*
 * Builds one INSERT from the wanted columns that the table really has, and runs it again for each
 * row. The constructor settles which cells count; add() and clear() go by what it found.
 */
#include "server/table_writer.h"

#include <sqlite3.h>

#include <algorithm>

namespace server {

TableWriter::TableWriter(Database& database, std::string_view table,
                         const std::vector<std::string_view>& columns)
    : database_(database), table_(table) {
    for (std::string& column : database.all<std::string>("SELECT name FROM pragma_table_info(?)", table_))
        known_.insert(std::move(column));
    // Only names that the database itself has given become part of the statement.
    std::string names, marks;
    for (std::size_t place = 0; place < columns.size(); ++place) {
        const auto known = known_.find(columns[place]);
        if (known == known_.end()) continue;
        names += (names.empty() ? "\"" : ", \"") + *known + '"';
        marks += marks.empty() ? "?" : ", ?";
        // Asked for a, b and c where b is unknown, this holds 0 and 2: the second parameter takes
        // the third cell.
        places_.push_back(place);
    }
    // An unknown table ends here too, as it lists no columns; add() then does nothing.
    if (places_.empty()) return;
    const std::string words =
        "INSERT OR REPLACE INTO \"" + table_ + "\" (" + names + ") VALUES (" + marks + ")";
    if (sqlite3_prepare_v2(database.database_, words.c_str(), -1, &statement_, nullptr) != SQLITE_OK)
        database.fail(words);
}

TableWriter::~TableWriter() {
    // SQLite ignores a null pointer, so this also holds where nothing was prepared.
    sqlite3_finalize(statement_);
}

void TableWriter::clear(std::int64_t player) {
    if (!knows("player")) return;
    const std::string words = "DELETE FROM \"" + table_ + "\" WHERE player = " + std::to_string(player);
    database_.execute(words.c_str());
}

void TableWriter::add(const std::vector<Cell>& cells) {
    if (!statement_) return;
    Database::Query query(database_, statement_);
    int parameter = 0;
    for (const std::size_t place : places_) {
        // Counts from 1, as SQLite does, and moves on even for an empty cell, so that later ones
        // keep their column.
        ++parameter;
        if (const auto* const number = std::get_if<std::int64_t>(&cells[place])) {
            Database::bind(statement_, parameter, *number);
        } else if (const auto* const text = std::get_if<std::string_view>(&cells[place])) {
            Database::bind(statement_, parameter, *text);
        }
    }
    while (query.next()) {
    }
}

}  // namespace server
