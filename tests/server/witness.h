/*
 * Keeps a log, in the server's own database, of which tables and players are written to. The
 * constructor adds a table and then triggers through a connection of its own; triggers belong to
 * the database, so writes through the server's connection set them off too. It has to run once,
 * after the tables exist and before the writes that a test asks about. Asking for the log also
 * empties it.
 */
#pragma once

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "server/database.h"
#include "server/world.h"

// Notices whose rows are written to, in every table of a server that has its data in this folder: those that
// belong to a player, and those that belong to somebody or something of a player's.
class Witness {
 public:
    explicit Witness(const std::filesystem::path& folder) {
        sqlite3_open((folder / "hospitals.db").c_str(), &database_);
        execute("CREATE TABLE witnessed (place TEXT, player INTEGER)");
        for (const std::string& trigger : column(triggers)) execute(trigger);
        sqlite3_close(database_);
    }

    struct Write {
        std::string table;
        server::PlayerId player;
        auto operator<=>(const Write&) const = default;
    };
    // Since it was asked last.
    static std::vector<Write> writes(server::Database& database) {
        // Leaves out rows for which no player was found, where the column is NULL.
        auto all = database.all<Write>("SELECT DISTINCT place, player FROM witnessed WHERE player");
        database.run("DELETE FROM witnessed");
        return all;
    }

 private:
    // Writes the triggers from the schema: a row's player is its own column, or is looked up
    // through its foreign key to member, room or gear. One of them may read CREATE TRIGGER
    // witness1 AFTER DELETE ON member BEGIN INSERT INTO witnessed VALUES ('member', OLD.player);
    // END. UPDATE stands there twice, so a row that changes hands is noted for both players.
    static constexpr const char* triggers =
        "WITH owner (place, found) AS ("
        "  SELECT part.name, 'ROW.player' FROM sqlite_schema part, pragma_table_info(part.name) field"
        "  WHERE part.type = 'table' AND field.name = 'player' AND part.name <> 'witnessed'"
        "  UNION ALL SELECT part.name, '(SELECT player FROM ' || key.\"table\" || ' WHERE id = ROW.' ||"
        "  key.\"from\" || ')' FROM sqlite_schema part, pragma_foreign_key_list(part.name) key"
        "  WHERE part.type = 'table' AND key.\"table\" IN ('member', 'room', 'gear')),"
        " event (name, row) AS (VALUES ('INSERT', 'NEW'), ('UPDATE', 'OLD'), ('UPDATE', 'NEW'),"
        " ('DELETE', 'OLD'))"
        " SELECT 'CREATE TRIGGER witness' || row_number() OVER () || ' AFTER ' || event.name || ' ON ' ||"
        " place || ' BEGIN INSERT INTO witnessed VALUES (''' || place || ''', ' ||"
        " replace(found, 'ROW', row) || '); END' FROM owner, event";

    void execute(const std::string& words) {
        char* error = nullptr;
        sqlite3_exec(database_, words.c_str(), nullptr, nullptr, &error);
        EXPECT_EQ(error, nullptr) << error << " in " << words;
        sqlite3_free(error);
    }
    std::vector<std::string> column(const char* words) {
        std::vector<std::string> rows;
        const auto add = [](void* all, int, char** cells, char**) {
            static_cast<std::vector<std::string>*>(all)->emplace_back(cells[0]);
            return 0;
        };
        EXPECT_EQ(sqlite3_exec(database_, words, add, &rows, nullptr), SQLITE_OK)
            << sqlite3_errmsg(database_);
        return rows;
    }

    sqlite3* database_ = nullptr;
};
