/*
 * Reads the tab-separated file of each registered table into rows, and collects findings instead
 * of stopping at the first. A table registers itself when constructed; loadTables hands the
 * registry to a Loader, which loads the texts, then the tables, and checks ids that point
 * elsewhere last. Each column carries a reader chosen by the type of its member, so the loader
 * needs only offsets to fill a row. Text cells are views into the table's text, which must stay
 * untouched as long as its rows are in use.
 */
#include "data/table.h"

#include <algorithm>
#include <charconv>
#include <concepts>
#include <cstdint>

#include "data/lang.h"
#include "engine/files.h"

namespace {

template <std::integral Number>
bool readCell(std::string_view cell, Number& number) {
    const char* end = cell.data() + cell.size();
    const auto [stop, error] = std::from_chars(cell.data(), end, number);
    // The whole cell has to be the number: "12a" stops early and fails, as do an empty cell and a
    // number too large for the type.
    return error == std::errc() && stop == end;
}

// Nothing is copied: the view points into the table's text. Empty is refused, so a text that may
// be missing needs a std::optional.
bool readCell(std::string_view cell, std::string_view& text) {
    text = cell;
    return !cell.empty();
}

template <class Entry>
bool readCell(std::string_view cell, std::optional<Entry>& entry) {
    // When the inner read fails, the entry is left set, but the reader made by describe then drops
    // the whole value.
    return cell.empty() || readCell(cell, entry.emplace());
}

template <class Entry>
bool readCell(std::string_view cell, std::vector<Entry>& list) {
    // Running up to and including the size keeps a last empty piece: "1," gives "1" and "", and
    // the second is refused. So is an empty cell, which counts as one empty entry.
    for (std::size_t start = 0; start <= cell.size();) {
        const std::size_t end = std::min(cell.find(',', start), cell.size());
        if (!readCell(cell.substr(start, end - start), list.emplace_back())) return false;
        start = end + 1;
    }
    return true;
}

// These overloads are chosen by type alone and ignore the value. An int converts and lands here
// too.
const char* expectation(std::int64_t) {
    return "a number";
}
const char* expectation(std::string_view) {
    return "a text";
}
const char* expectation(const std::optional<int>&) {
    return "a number or nothing";
}
const char* expectation(const std::optional<std::string_view>&) {
    return "a text or nothing";
}
const char* expectation(const std::vector<int>&) {
    return "numbers joined by \",\"";
}
const char* expectation(const std::vector<std::string_view>&) {
    return "texts joined by \",\"";
}

}  // namespace

// The last place that knows the member's type: size, wording and reader are fixed here, and the
// loader works with those alone.
template <class Cell>
void TableColumn::describe(Cell*) {
    size = sizeof(Cell);
    expected = expectation(Cell());
    read = [](std::string_view cell, void* member) {
        // Reads into a value of its own first, so a cell that doesn't fit leaves the member as it
        // was.
        Cell value{};
        const bool fits = readCell(cell, value);
        if (fits) *static_cast<Cell*>(member) = std::move(value);
        return fits;
    };
}

// The header calls describe, but its body stands only here, so each cell type in use needs its
// line or the program won't link. A new type also needs its readCell and expectation above.
template void TableColumn::describe(int*);
template void TableColumn::describe(std::int64_t*);
template void TableColumn::describe(std::string_view*);
template void TableColumn::describe(std::optional<int>*);
template void TableColumn::describe(std::optional<std::string_view>*);
template void TableColumn::describe(std::vector<int>*);
template void TableColumn::describe(std::vector<std::string_view>*);

namespace {

// Made on first use, so that static tables in other source files can register before main, in
// whatever order they are constructed.
std::vector<TableBase*>& registry() {
    static std::vector<TableBase*> tables;
    return tables;
}

// The name of a family's column: "num1" and 2 give "num3".
std::string columnName(std::string_view first, std::size_t index) {
    const std::size_t digit = first.find_first_of("0123456789");
    // Without a digit, the columns of a family all share one name, and findPlaces gives them out
    // in the order of the header.
    if (index == 0 || digit == std::string_view::npos) return std::string(first);
    // What follows the number is kept: "num1_a" and 1 give "num2_a".
    const std::size_t after = std::min(first.find_first_not_of("0123456789", digit), first.size());
    int number = 0;
    readCell(first.substr(digit, after - digit), number);
    return std::string(first.substr(0, digit)) + std::to_string(number + index) +
           std::string(first.substr(after));
}

// Gives one piece more than there are separators, so even an empty line has a first cell, and
// front() on the result is valid.
std::vector<std::string_view> split(std::string_view line, char separator) {
    std::vector<std::string_view> cells;
    for (std::size_t start = 0; start <= line.size();) {
        const std::size_t end = std::min(line.find(separator, start), line.size());
        cells.push_back(line.substr(start, end - start));
        start = end + 1;
    }
    return cells;
}

std::vector<std::string_view> linesOf(std::string_view text) {
    // The final line break ends the last row. Left in, it would add an empty line that gets
    // reported as a faulty row.
    if (text.ends_with('\n')) text.remove_suffix(1);
    return split(text, '\n');
}

std::string quoted(std::string_view text) {
    return '"' + std::string(text) + '"';
}

// Serves a single load: findings and pointers pile up over all tables, and load moves the findings
// out at the end.
class Loader {
 public:
    Loader(const std::filesystem::path& folder, const std::vector<std::filesystem::path>& in_front)
        : folder_(folder), in_front_(in_front) {}

    std::vector<std::string> load(const std::vector<TableBase*>& tables) {
        std::vector<std::filesystem::path> texts_in_front;
        for (const auto& folder : in_front_) texts_in_front.push_back(folder / "lang");
        findings_ = loadTexts(folder_ / "lang", texts_in_front);
        for (TableBase* table : tables) readTable(*table);
        // Only now are all rows there. A row may point into a table that is read after its own.
        for (const Pointer& pointer : pointers_) checkPointer(pointer, tables);
        return std::move(findings_);
    }

 private:
    // Where a cell of the file goes: one column of a family has its own place.
    struct Place {
        const TableColumn* column;
        std::string name;
        std::size_t offset;
        // Set once the header names the column. findPlaces drops places that never get one, so
        // readRow can index with it unchecked.
        std::size_t cell = std::string::npos;
    };
    // An id to look up later, with what a finding about it needs. The column's name is a copy,
    // since the places are gone once readTable returns.
    struct Pointer {
        const TableBase* table;
        std::size_t line;
        std::string column;
        IdOf points_to;
        int id;
    };

    void report(const TableBase& table, std::size_t line, std::string_view column,
                const std::string& expected) {
        findings_.push_back(fileOf(table.name).string() + ':' + std::to_string(line) + ": " +
                            std::string(column) + ": expected " + expected);
    }

    std::filesystem::path fileOf(std::string_view name) const {
        return dataFile(std::string(name) + ".tsv", folder_, in_front_);
    }

    void readTable(TableBase& table) {
        // The old rows hold views into the old text, so they go before it is replaced.
        table.clear();
        table.text = engine::readFile(fileOf(table.name)).value_or("");
        if (table.text.empty()) {
            report(table, 1, "id", "a table, found no such file or an empty one");
            return;
        }
        const std::vector<std::string_view> lines = linesOf(table.text);
        const std::vector<std::string_view> header = split(lines.front(), '\t');
        const std::vector<Place> places = findPlaces(table, header);
        // Ids must rise strictly, because Table::find searches by halving. The first row isn't
        // compared and may start at zero or below. A row with a wrong number of cells, an
        // unreadable id or one out of order is left out whole.
        int last_id = 0;
        for (std::size_t line = 1; line < lines.size(); ++line) {
            const std::vector<std::string_view> cells = split(lines[line], '\t');
            int id = 0;
            if (cells.size() != header.size()) {
                report(table, line + 1, "id",
                       std::to_string(header.size()) + " cells, found " + std::to_string(cells.size()));
            } else if (!readCell(cells.front(), id)) {
                report(table, line + 1, "id", "a number, found " + quoted(cells.front()));
            } else if (line > 1 && id <= last_id) {
                report(table, line + 1, "id",
                       "a number above " + std::to_string(last_id) + ", found " + std::to_string(id));
            } else {
                // The pointer from addRow holds only until the next row is added, as the vector
                // may move its rows. The id is already set there, which is why no place covers the
                // first cell.
                readRow(table, line + 1, places, cells, table.addRow(id));
                last_id = id;
            }
        }
    }

    // Matches header and columns both ways. After the id, columns may stand in any order; unknown
    // or repeated names are reported, and so are columns that the header lacks, whose members then
    // keep their defaults.
    std::vector<Place> findPlaces(const TableBase& table, const std::vector<std::string_view>& header) {
        if (header.front() != "id")
            report(table, 1, "id", "the first column, found " + quoted(header.front()));
        std::vector<Place> places;
        for (const TableColumn& column : table.columns) {
            // A family of three ints at offset 8 becomes three places, at 8, 12 and 16 with ints
            // of four bytes.
            for (std::size_t index = 0; index < column.count; ++index) {
                places.push_back(
                    {&column, columnName(column.name, index), column.offset + index * column.size});
            }
        }
        for (std::size_t cell = 1; cell < header.size(); ++cell) {
            const auto place = std::find_if(places.begin(), places.end(), [&](const Place& place) {
                return place.name == header[cell] && place.cell == std::string::npos;
            });
            if (place == places.end()) {
                report(table, 1, header[cell], "a column of this table, once");
            } else {
                place->cell = cell;
            }
        }
        std::erase_if(places, [&](const Place& place) {
            if (place.cell != std::string::npos) return false;
            report(table, 1, place.name, "this column, found none");
            return true;
        });
        return places;
    }

    void readRow(const TableBase& table, std::size_t line, const std::vector<Place>& places,
                 const std::vector<std::string_view>& cells, void* row) {
        for (const Place& place : places) {
            void* member = static_cast<char*>(row) + place.offset;
            const std::string_view cell = cells[place.cell];
            if (!place.column->read(cell, member)) {
                report(table, line, place.name, place.column->expected + (", found " + quoted(cell)));
            } else if (place.column->points_to.tables[0]) {
                rememberPointers(table, line, place, cell);
            }
        }
    }

    // A single number passes as a list of one. Entries that aren't numbers, such as an optional
    // cell left empty, are skipped.
    void rememberPointers(const TableBase& table, std::size_t line, const Place& place,
                          std::string_view cell) {
        for (const std::string_view entry : split(cell, ',')) {
            int id = 0;
            if (readCell(entry, id) && id != 0 && id != -1)
                pointers_.push_back({&table, line, place.name, place.column->points_to, id});
        }
    }

    // A table that the program doesn't have can't be asked: then the number passes.
    void checkPointer(const Pointer& pointer, const std::vector<TableBase*>& tables) {
        // One table that has the id is enough. The names gather for the finding, as in "item or
        // equip".
        std::string names;
        for (const char* name : pointer.points_to.tables) {
            if (!name) continue;
            if (name == std::string_view("lang")) {
                if (hasText(pointer.id)) return;
            } else {
                const auto table = std::ranges::find(tables, std::string_view(name), &TableBase::name);
                if (table == tables.end() || (*table)->has(pointer.id)) return;
            }
            names += (names.empty() ? "" : " or ") + std::string(name);
        }
        report(*pointer.table, pointer.line, pointer.column,
               "an id of " + names + ", found " + std::to_string(pointer.id));
    }

    std::filesystem::path folder_;
    std::vector<std::filesystem::path> in_front_;
    std::vector<std::string> findings_;
    std::vector<Pointer> pointers_;
};

}  // namespace

TableBase::TableBase(std::string_view name, std::initializer_list<TableColumn> columns)
    : name(name), columns(columns) {
    // The registry keeps the address and never lets go of it, so a table must last as long as
    // tables are loaded.
    registry().push_back(this);
}

const std::vector<TableBase*>& allTables() {
    return registry();
}

// A further call clears all rows, so pointers, spans and texts taken from them before must not be
// used after it.
std::vector<std::string> loadTables(const std::filesystem::path& folder,
                                    const std::vector<std::filesystem::path>& in_front) {
    return Loader(folder, in_front).load(allTables());
}
