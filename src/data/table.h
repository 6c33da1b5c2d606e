// The static tables: every tuned number of the game, as rows that never change while it runs.
//
// How to add a table, here "land":
//
// 1. Its row, in the header of its feature. A numbered family of columns (num1, num2, num3) is an array, a
//    cell that may be empty a std::optional, a cell with a list joined by "," a std::vector.
//
//        struct LandRow : TableRow<LandRow> {
//            int id;
//            std::vector<std::string_view> land;
//            int unlock_level;
//            std::array<int, 3> num;
//            int unlock_desc;
//            static Table<LandRow> table;
//        };
//
// 2. Its columns, in the .cpp beside that header: all but "id", a family by its first. A third entry says
//    where a number points: text_id, item_id, or the name of another table, as in "build".
//
//        Table<LandRow> LandRow::table = {
//            "land",
//            {
//                {"land", &Row::land},
//                {"unlock_level", &Row::unlock_level},
//                {"num1", &Row::num},
//                {"unlock_desc", &Row::unlock_desc, text_id},
//            },
//        };
//
// 3. Its file, res/data/land.tsv: a header line with the columns' names, then one row a line, sorted by id,
//    the cells separated by tabs.
#pragma once

#include <array>
#include <cstddef>
#include <filesystem>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Loads every table of the program from a folder, and the texts from the folder "lang" in it, in place of
// what was loaded before. Returns what is wrong with the files: a line for each finding, with file, line,
// column and what was expected. A faulty cell stays empty. A file in one of the folders `in_front` goes ahead
// of that with the same name, the first of them ahead of all.
std::vector<std::string> loadTables(const std::filesystem::path& folder,
                                    const std::vector<std::filesystem::path>& in_front = {});

// The tables in which a number must have its row. 0 and -1 stand for "none" everywhere.
struct IdOf {
    constexpr IdOf() = default;
    constexpr IdOf(const char* one, const char* two = nullptr, const char* three = nullptr,
                   const char* four = nullptr)
        : tables{one, two, three, four} {}

    std::array<const char*, 4> tables{};
};

// One column, or a numbered family of columns, and the member of the row that takes its cells.
class TableColumn {
 public:
    template <class Row, class Member>
    TableColumn(std::string_view first_name, Member Row::*member, IdOf points_to = {})
        : name(first_name), points_to(points_to) {
        const Row row{};
        offset = reinterpret_cast<const char*>(&(row.*member)) - reinterpret_cast<const char*>(&row);
        describe(static_cast<Member*>(nullptr));
    }

    std::string_view name;
    IdOf points_to;
    std::size_t offset = 0;  // of the member in its row
    std::size_t count = 1;   // the columns of the family
    std::size_t size = 0;    // of what one of them fills
    const char* expected = "";
    // Reads a cell into its member; false when the cell is not what the member holds.
    bool (*read)(std::string_view cell, void* member) = nullptr;

 private:
    template <class Cell>
    void describe(Cell*);
    template <class Cell, std::size_t Count>
    void describe(std::array<Cell, Count>*) {
        describe(static_cast<Cell*>(nullptr));
        count = Count;
    }
};

// What a table is to the loader, whatever its row.
class TableBase {
 public:
    TableBase(std::string_view name, std::initializer_list<TableColumn> columns);
    TableBase(const TableBase&) = delete;
    TableBase& operator=(const TableBase&) = delete;

    virtual void clear() = 0;
    virtual void* addRow(int id) = 0;
    virtual bool has(int id) const = 0;

    const std::string_view name;
    const std::vector<TableColumn> columns;
    std::string text;  // the file as read: the rows' texts point into it

 protected:
    ~TableBase() = default;
};

// Every table of the program, for the loader and for checks that walk them all.
const std::vector<TableBase*>& allTables();

template <class Row>
class Table final : public TableBase {
 public:
    using TableBase::TableBase;

    const Row* find(int id) const {
        if (rows.empty()) return nullptr;
        // Most tables count up without gaps: there the row stands where its number says.
        const auto place = static_cast<std::size_t>(static_cast<long long>(id) - rows.front().id);
        if (place < rows.size() && rows[place].id == id) return &rows[place];
        std::size_t first = 0;
        for (std::size_t end = rows.size(); first < end;) {
            const std::size_t middle = (first + end) / 2;
            if (rows[middle].id < id) {
                first = middle + 1;
            } else {
                end = middle;
            }
        }
        return first < rows.size() && rows[first].id == id ? &rows[first] : nullptr;
    }

    void clear() override { rows.clear(); }
    void* addRow(int id) override {
        rows.emplace_back().id = id;
        return &rows.back();
    }
    bool has(int id) const override { return find(id) != nullptr; }

    std::vector<Row> rows;
};

// What every row type offers to the game.
template <class Type>
struct TableRow {
    using Row = Type;
    static constexpr IdOf text_id{"lang"};
    static constexpr IdOf item_id{"item", "equip", "rune", "employee"};

    // The row with this id, or null.
    static const Type* get(int id) { return Type::table.find(id); }
    // All rows, sorted by id.
    static std::span<const Type> all() { return Type::table.rows; }
};
