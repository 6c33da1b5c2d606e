#include "server/database.h"

#include <gtest/gtest.h>

#include <fstream>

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

TEST(Database, OfTheGameGivesWayToANewOneWhenItIsDamaged) {
    const Sql card = "CREATE TABLE card (colour TEXT)";
    for (const auto& [place, garbage] : {std::pair{0, 100}, {4096, 4096}, {5000, 0}}) {
        const TemporaryFolder folder;
        const auto file = folder / "cards.db";
        Database(file).prepare("cards", {card});
        if (garbage) {
            std::fstream(file, std::ios::in | std::ios::out).seekp(place) << std::string(garbage, 'x');
        } else {
            std::filesystem::resize_file(file, place);
        }
        EXPECT_THROW(Database(file).prepare("cards", {card}), DatabaseError) << place;
        for (int starts = 0; starts < 2; ++starts)
            Database(file, Database::Damaged::mended).prepare("cards", {card});
        EXPECT_TRUE(std::filesystem::exists(folder / "cards.db.damaged1"));
        EXPECT_FALSE(std::filesystem::exists(folder / "cards.db.damaged2"));
    }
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
