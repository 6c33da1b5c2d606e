#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/value.h"

enum class FieldType { integer, boolean, string };

struct RecordField {
    std::string name;
    int number;
    FieldType type;
};

// A kind of record on the wire: how many words follow (16 bits), the words of its fields, then the data of
// those that don't fit into a word. An even word holds a small number, an odd one passes over fields that are
// not given, 0 points to the data: a length (32 bits) and that many bytes. Everything is little-endian.
class RecordType {
 public:
    RecordType() = default;
    explicit RecordType(std::vector<RecordField> fields_by_number);

    const std::vector<RecordField>& fields() const { return fields_; }

    // Puts a record behind what `out` holds. Answers what is wrong, if anything: a name that no field has, or
    // a value that the type of its field doesn't take.
    std::optional<std::string> encode(const Value& record, std::string& out) const;

    // Takes a record from the front of the bytes; fields that this side doesn't know are passed over. Nothing
    // when the bytes are no such record.
    std::optional<Value> decode(std::string_view& bytes) const;

 private:
    std::vector<RecordField> fields_;
    std::vector<std::size_t> by_name_;  // places in fields_, in the order of a table's keys
};
