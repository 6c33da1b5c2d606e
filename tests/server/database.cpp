#include "server/database.h"

#include <gtest/gtest.h>

#include "temporary_folder.h"

namespace {

using namespace server;

TEST(Database, UndoesWhatIsNotCommitted) {
    Database database;
    database.prepare("cards", {"CREATE TABLE card (colour TEXT PRIMARY KEY, count INTEGER)"});
    const auto add = [&](const char* colour, int count) {
        database.run("INSERT INTO card VALUES (?, ?)", colour, count);
    };
    {
        Transaction request(database);
        add("blue", 1);
        {
            Transaction part(database);
            add("yellow", 2);
        }
        EXPECT_THROW(add("blue", 3), DatabaseError);
        request.commit();
    }
    {
        Transaction request(database);
        add("purple", 4);
    }
    struct Card {
        std::string colour;
        int count;
    };
    const auto cards = database.all<Card>("SELECT colour, count FROM card");
    ASSERT_EQ(cards.size(), 1u);
    EXPECT_EQ(cards[0].colour, "blue");
    EXPECT_EQ(cards[0].count, 1);
    EXPECT_THROW(database.all<Card>("SELECT colour FROM card"), DatabaseError);
}

TEST(Database, TablesGrowWithTheGameAndNeverBack) {
    TemporaryFolder folder;
    const Sql first = "CREATE TABLE card (colour TEXT)",
              second = "ALTER TABLE card ADD count INTEGER DEFAULT 7";
    {
        Database old(folder / "cards.db");
        old.prepare("cards", {first});
        old.run("INSERT INTO card VALUES ('blue')");
    }
    {
        Database newer(folder / "cards.db");
        newer.prepare("cards", {first, second});
        newer.prepare("cards", {first, second});
        EXPECT_EQ(newer.first<int>("SELECT count FROM card"), 7);
    }
    Database old(folder / "cards.db");
    EXPECT_THROW(old.prepare("cards", {first}), DatabaseError);
}

}  // namespace
