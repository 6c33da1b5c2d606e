#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/value.h"

// A record on the wire: how many words follow (16 bits), a word for each field, then the data of those fields
// that don't fit into their word. An even word holds a small number, an odd one leaves out fields, 0 points
// to the data: a length (32 bits) and that many bytes. Everything is little-endian.
enum class FieldType { integer, boolean, string };

struct RecordField {
    std::string name;
    int number;
    FieldType type;
};
using RecordFields = std::vector<RecordField>;  // by number

// Puts a record behind what `out` holds. Fields that are not given are left out. Answers what is wrong, if
// anything: a value that the type of its field doesn't take, or one that no field is there for.
std::optional<std::string> encodeRecord(const RecordFields& fields, const Value& record, std::string& out);

// Takes a record from the front of the bytes and gives its fields; fields that it doesn't know are passed
// over. Nothing when the bytes are no such record.
std::optional<Value> decodeRecord(const RecordFields& fields, std::string_view& bytes);
