/*
 * Converts between JSON text and Value with the help of nlohmann::json. Reading builds no json
 * tree: the parser's events go straight to a Reader, which keeps a stack of the arrays and objects
 * still open and hands each finished one to the one around it. Writing does build a tree,
 * recursively, and then dumps it.
 */
#include "framework/json.h"

#include <cmath>
#include <cstdint>
#include <nlohmann/json.hpp>
#include <utility>
#include <vector>

namespace {

using nlohmann::json;

// What our own documents never reach, and what a hostile one would use to exhaust the stack.
constexpr std::size_t deepest = 100;

// Builds the value while the text is read.
class Reader : public json::json_sax_t {
 public:
    Value result;

    // Counts as an entry like the others, so in [1,null,3] the 3 still gets key 3.
    bool null() override { return add({}); }
    bool boolean(bool value) override { return add(value); }
    bool number_integer(number_integer_t value) override { return add(value); }
    bool number_unsigned(number_unsigned_t value) override { return add(value); }
    bool number_float(number_float_t value, const string_t&) override { return add(value); }
    bool string(string_t& value) override { return add(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool key(string_t& value) override {
        open_.back().key = std::move(value);
        return true;
    }
    bool start_object(std::size_t) override { return start(false); }
    bool start_array(std::size_t) override { return start(true); }
    bool end_object() override { return end(); }
    bool end_array() override { return end(); }
    bool parse_error(std::size_t, const std::string&, const json::exception&) override { return false; }

 private:
    struct Table {
        bool isList;
        std::string key;
        std::vector<Value::Entry> entries;
        std::size_t count = 0;
    };

    // The hundred and first table open at once is refused, and a false from an event makes
    // sax_parse stop and fail.
    bool start(bool isList) {
        if (open_.size() == deepest) return false;
        open_.push_back({isList, {}, {}});
        return true;
    }

    // The table leaves the stack before it is added, since add() puts a value into whatever is on
    // top.
    bool end() {
        auto table = Value::table(std::move(open_.back().entries));
        open_.pop_back();
        return add(std::move(table));
    }

    bool add(Value value) {
        if (open_.empty()) {
            result = std::move(value);
            return true;
        }
        auto& table = open_.back();
        ++table.count;
        // The key may be moved from, because key() sets a new one before the object's next value.
        table.entries.push_back(
            {table.isList ? Value(table.count) : Value(std::move(table.key)), std::move(value)});
        return true;
    }

    std::vector<Table> open_;
};

// The keys must come as 1, 2, 3 and so on in the table's own order. Keys 1 and 3 alone make an
// object, and so does an empty table.
bool isList(const Value& table) {
    double next = 1;
    for (const auto& [key, value] : table) {
        if (key.kind() != Value::Kind::number || key.number() != next++) return false;
    }
    return table.size() > 0;
}

// Turns 3.0 into the integer 3 and leaves 2.5 a double. NaN and the infinities stay doubles too,
// and dump() writes those as null.
json numberToJson(double number) {
    // Beyond this, a double no longer tells one whole number from the next.
    const bool whole = std::trunc(number) == number && std::abs(number) < 9007199254740992.0;
    return whole ? json(static_cast<std::int64_t>(number)) : json(number);
}

json toJson(const Value& value) {
    switch (value.kind()) {
        case Value::Kind::nothing:
            return nullptr;
        case Value::Kind::boolean:
            return value.boolean();
        case Value::Kind::number:
            return numberToJson(value.number());
        case Value::Kind::text:
            return value.text();
        case Value::Kind::table:
            break;
    }
    if (isList(value)) {
        auto list = json::array();
        for (const auto& [key, entry] : value) list.push_back(toJson(entry));
        return list;
    }
    auto object = json::object();
    // Two keys with the same text() share one member, and the later one stays.
    for (const auto& [key, entry] : value) object[key.text()] = toJson(entry);
    return object;
}

}  // namespace

Value parseJson(std::string_view text) {
    Reader reader;
    return json::sax_parse(text, &reader) ? std::move(reader.result) : Value();
}

std::string writeJson(const Value& value) {
    // A text with broken characters is still worth sending: each of them becomes a question mark in a box.
    return toJson(value).dump(-1, ' ', false, json::error_handler_t::replace);
}
