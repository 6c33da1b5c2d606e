#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

// What travels between game and server, before a module turns it into its own struct: nothing, a boolean, a
// number, a text or a table of further values.
//
//     Value room = {{"id", 7}, {"name", "Ward"}, {"tags", Value::list({1, 2})}};
//     room["id"].integer()            7
//     room["tags"][2].text()          "2"
//     room["missing"]["x"].integer()  0: reading what is not there gives nothing, at any depth
//     for (const auto& [key, value] : room) ...
//
// A table's keys are numbers, texts or booleans; the number 1 and the text "1" are two keys. Its entries come
// in a fixed order: numbers upwards, then texts by their bytes. A table whose keys are 1 to n is a list.
class Value {
 public:
    enum class Kind { nothing, boolean, number, text, table };
    struct Entry;

    Value() = default;
    template <class Number>
    requires std::is_arithmetic_v<Number> Value(Number number) {
        if constexpr (std::is_same_v<Number, bool>) {
            data_ = number;
        } else {
            data_ = static_cast<double>(number);
        }
    }
    Value(const char* text) : data_(std::string(text)) {}
    Value(std::string_view text) : data_(std::string(text)) {}
    Value(std::string text) : data_(std::move(text)) {}
    Value(std::initializer_list<Entry> entries);

    // A table of these entries, in any order: the later of two equal keys wins, an entry that holds nothing
    // is left out.
    static Value table(std::vector<Entry> entries = {});
    static Value list(std::vector<Value> values);

    Kind kind() const { return static_cast<Kind>(data_.index()); }
    // False for nothing: tells "not given" from 0, false and the empty text.
    bool exists() const { return kind() != Kind::nothing; }
    bool isTable() const { return kind() == Kind::table; }

    // Numbers as numbers, and texts that read as a number; everything else is 0.
    double number() const { return optionalNumber().value_or(0); }
    // The same without its fraction.
    std::int64_t integer() const { return optionalInteger().value_or(0); }
    // And for what an int holds: ids, levels, seconds. What doesn't fit into one is 0.
    int whole() const;
    // For fields where the game tells "not given" from 0.
    std::optional<double> optionalNumber() const;
    std::optional<std::int64_t> optionalInteger() const;
    // True only for the boolean true.
    bool boolean() const;
    // Texts as they are, numbers and booleans as written; nothing and tables are empty.
    std::string text() const;
    // The bytes of a text without a copy; empty for everything else.
    std::string_view bytes() const;

    // The entry under a key, or nothing.
    const Value& operator[](std::string_view key) const;
    const Value& operator[](double key) const;
    std::size_t size() const { return entries().size(); }
    const Entry* begin() const { return entries().data(); }
    const Entry* end() const;

    // Changes a table; nothing becomes a table first. Setting an entry to nothing removes it.
    void set(Value key, Value value);
    // Puts a value behind the last one of a list.
    void add(Value value);

    friend bool operator==(const Value& one, const Value& other);

 private:
    const std::vector<Entry>& entries() const;
    std::vector<Entry>& makeTable();

    // In the order of Kind. A table's entries are sorted by key.
    std::variant<std::monostate, bool, double, std::string, std::vector<Entry>> data_;
};

struct Value::Entry {
    Value key;
    Value value;

    friend bool operator==(const Entry& one, const Entry& other) = default;
};
