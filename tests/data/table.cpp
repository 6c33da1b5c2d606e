/*
 * Tests how the .tsv tables are read, checked and looked up. Each test gets its own copy of the
 * shipped folder, in which it overwrites land.tsv or puts newer files ahead of it, and the copy is
 * removed afterwards. findingsIn writes the land table, loads the folder and returns the
 * complaints about that one file, so an empty list means that its lines were accepted. Loading
 * fills tables that are shared by the whole program, so a test has to load its own lines before it
 * looks at LandRow.
 */
#include "data/table.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "data/lang.h"
#include "data/rooms.h"

namespace {

// A folder with the shipped tables in which a test may spoil one.
class TableFiles : public testing::Test {
 protected:
    TableFiles() {
        // The copy throws if a file is already there. The tests of one process share the folder's
        // name, so the destructor has to clear it before the next one starts.
        std::filesystem::copy(std::filesystem::path(GAME_RESOURCES) / "data", folder,
                              std::filesystem::copy_options::recursive);
    }
    ~TableFiles() override { std::filesystem::remove_all(folder); }

    // The findings in a land table of these lines, without the folder.
    std::vector<std::string> findingsIn(const std::string& lines) {
        // The unnamed stream is closed at the end of this statement, so the lines are on disk
        // before loadTables reads them. Binary mode keeps the line ends as they are written.
        std::ofstream(folder / "land.tsv", std::ios::binary) << lines;
        std::vector<std::string> findings;
        for (const std::string& finding : loadTables(folder)) {
            // Other tables may complain as well once their ids no longer lead to a land row; those
            // findings are left out here.
            if (finding.starts_with((folder / "land.tsv").string())) {
                // One more than the folder's length also takes off the slash, which leaves
                // "land.tsv:2: ...".
                findings.push_back(finding.substr(folder.string().size() + 1));
            }
        }
        return findings;
    }

    // The process id keeps test programs that run at the same time out of each other's folder.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("tables_test_" + std::to_string(getpid()));
};

// Ten headings, so a full row needs ten cells. The numbered ones are read into one array: num1 to
// num3 become num.
const std::string header = "id\tland\tunlock_level\titem1\titem2\titem3\tnum1\tnum2\tnum3\tunlock_desc\n";

TEST_F(TableFiles, RowsAreFoundByTheirId) {
    EXPECT_TRUE(findingsIn(header + "-3\ta,b2\t1\t0\t0\t0\t7\t8\t9\t-1\n"
                                    "-2\tc\t1\t0\t0\t0\t0\t0\t0\t0\n"
                                    "90\td\t5\t0\t0\t0\t0\t0\t0\t0\n")
                    .empty());
    const LandRow* first = LandRow::get(-3);
    ASSERT_NE(first, nullptr);
    EXPECT_EQ(first->land, (std::vector<std::string_view>{"a", "b2"}));
    EXPECT_EQ(first->num, (std::array{7, 8, 9}));
    ASSERT_NE(LandRow::get(90), nullptr);
    EXPECT_EQ(LandRow::get(90)->unlock_level, 5);
    // These lie below the first id, in the gap between -2 and 90, directly beside 90 and at both
    // ends of the int range. There a plain subtraction of two ids would overflow: INT32_MAX minus
    // -3 doesn't fit.
    for (const int missing : {-4, -1, 0, 89, 91, INT32_MAX, INT32_MIN}) {
        EXPECT_EQ(LandRow::get(missing), nullptr) << missing;
    }
    EXPECT_EQ(LandRow::all().size(), 3u);
}

TEST_F(TableFiles, NewerFilesGoAheadOfThePackagedOnes) {
    // It lies inside the copy, so the destructor removes it too.
    const std::filesystem::path newer = folder / "newer";
    std::filesystem::create_directories(newer / "lang");
    std::ofstream(newer / "land.tsv") << header << "90\td\t55\t0\t0\t0\t0\t0\t0\t0\n";
    std::ofstream(newer / "lang/cn.tsv") << "id\ttext\n500004\t新的\n";
    // The second folder doesn't exist and must not disturb the load.
    loadTables(folder, {newer, folder / "missing"});
    EXPECT_EQ(LandRow::get(90)->unlock_level, 55);
    EXPECT_EQ(getlang(500004, "cn"), "新的");
    // Without the list the packaged row has to be back, so nothing of the newer file may stay from
    // the load before.
    loadTables(folder);
    EXPECT_NE(LandRow::get(90)->unlock_level, 55);
}

TEST_F(TableFiles, EveryFaultIsListedWithItsPlace) {
    EXPECT_EQ(findingsIn(header + "1\ta\tten\t0\t0\t0\t0\t\t0\t0\n"
                                  "1\ta\t1\t0\t0\t0\t0\t0\t0\t0\n"
                                  "2\ta\t1\n"
                                  "x\ta\t1\t0\t0\t0\t0\t0\t0\t0\n"
                                  "5\t\t1\t0\t0\t0\t0\t99999999999\t0\t0\n"),
              (std::vector<std::string>{
                  "land.tsv:2: unlock_level: expected a number, found \"ten\"",
                  "land.tsv:2: num2: expected a number, found \"\"",
                  "land.tsv:3: id: expected a number above 1, found 1",
                  "land.tsv:4: id: expected 10 cells, found 3",
                  "land.tsv:5: id: expected a number, found \"x\"",
                  "land.tsv:6: land: expected texts joined by \",\", found \"\"",
                  "land.tsv:6: num2: expected a number, found \"99999999999\"",
              }));
    EXPECT_EQ(findingsIn("id\tland\tunlock_level\titem1\titem2\titem3\tnum1\tnum2\tnum4\tunlock_desc\n"),
              (std::vector<std::string>{
                  "land.tsv:1: num4: expected a column of this table, once",
                  "land.tsv:1: num3: expected this column, found none",
              }));
    // An empty file has no headings at all, yet it gives a single finding and not one for each
    // column.
    EXPECT_EQ(findingsIn("").size(), 1u);
    // The 7 is no known item and is reported, while 60001 is found and a 0 passes as no item.
    EXPECT_EQ(findingsIn(header + "1\ta\t1\t60001\t7\t0\t0\t0\t0\t999999\n"),
              (std::vector<std::string>{
                  "land.tsv:2: item2: expected an id of item or equip or rune or employee, found 7",
                  "land.tsv:2: unlock_desc: expected an id of lang, found 999999",
              }));
}

}  // namespace
