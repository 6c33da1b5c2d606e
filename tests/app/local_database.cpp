/*
 * Writes rows to a database and reads them back, to show that values are bound to their places and
 * never become part of the statement.
 */
#include "app/local_database.h"

#include <gtest/gtest.h>

namespace {

TEST(LocalDatabase, FindsWhatWasPutInWhateverItSays) {
    LocalDatabase database;
    database.run("CREATE TABLE patient (id TEXT, mood REAL, player INTEGER)");
    // A quote, an empty text and a zero byte must all come back unchanged. The length 3 is needed,
    // or the text would end at that byte.
    const std::string names[] = {"Ann", "'); DROP TABLE patient; --", "", std::string("a\0b", 3), "张三"};
    for (const std::string& name : names) {
        database.run("INSERT INTO patient VALUES (?, ?, ?)", {name, 0.5, 1LL << 40});
        int found = 0;
        database.each("SELECT id, mood, player FROM patient WHERE id = ?", {name},
                      [&](const LocalDatabase::Row& row) {
                          ++found;
                          EXPECT_EQ(row.text(0), name);
                          EXPECT_EQ(row.number(1), 0.5);
                          EXPECT_EQ(row.integer(2), 1LL << 40);
                      });
        EXPECT_EQ(found, 1) << name;
    }
    EXPECT_THROW(database.run("CREATE TABLE patient (id TEXT)"), std::runtime_error);
    // A place without a value is an error, not a NULL.
    EXPECT_THROW(database.run("DELETE FROM patient WHERE id = ?"), std::runtime_error);
}

}  // namespace
