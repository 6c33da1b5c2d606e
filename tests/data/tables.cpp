/*
 * Loads the shipped tables, turns each finding into a failure and then compares names in both
 * directions. A .tsv file in the folder needs a table that reads it, and a table that a column
 * points to has to exist.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "data/table.h"

// The rows that ship with the game: every number, every column, and every id that points into another table.
TEST(Tables, ShippedRowsHaveNoFault) {
    const std::filesystem::path folder = std::filesystem::path(GAME_RESOURCES) / "data";
    for (const std::string& finding : loadTables(folder)) ADD_FAILURE() << finding;
    // Only the folder itself is listed, so the texts in its lang folder are not asked for a table.
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".tsv") continue;
        const bool is_read = std::ranges::any_of(
            allTables(), [&](const TableBase* table) { return table->name == entry.path().stem().string(); });
        EXPECT_TRUE(is_read) << entry.path() << ": no table of this name";
    }
    // Columns may point to the texts, which are not one of the tables and so are added by hand.
    // The set has to be complete before the check, because a column may point to a table that
    // comes later in the list.
    std::set<std::string_view> names = {"lang"};
    for (const TableBase* table : allTables()) names.insert(table->name);
    for (const TableBase* table : allTables()) {
        for (const TableColumn& column : table->columns) {
            for (const char* name : column.points_to.tables) {
                // A null is an unused place in the list of targets and has to be let through
                // before the lookup, which can't take it.
                EXPECT_TRUE(!name || names.contains(name))
                    << table->name << ", " << column.name << ": no table " << name;
            }
        }
    }
}
