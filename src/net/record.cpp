#include "net/record.h"

#include <cstdint>
#include <limits>

#include "framework/serialize.h"

namespace {

constexpr std::size_t word_size = 2;
constexpr std::size_t length_size = 4;
constexpr std::int64_t largest_inline = 0x7ffe;

void appendNumber(std::uint64_t number, std::size_t size, std::string& out) {
    for (std::size_t byte = 0; byte < size; ++byte) out += static_cast<char>(number >> (8 * byte));
}

std::uint64_t readNumber(std::string_view bytes) {
    std::uint64_t number = 0;
    for (std::size_t byte = 0; byte < bytes.size(); ++byte) {
        number |= static_cast<std::uint64_t>(static_cast<unsigned char>(bytes[byte])) << (8 * byte);
    }
    return number;
}

void appendData(std::string_view bytes, std::string& data) {
    appendNumber(bytes.size(), length_size, data);
    data += bytes;
}

// The word that holds a number, or 0 with the number in the data.
std::uint16_t writeInteger(std::int64_t number, std::string& data) {
    if (number >= 0 && number <= largest_inline) return static_cast<std::uint16_t>((number + 1) * 2);
    const bool is_short = number >= std::numeric_limits<std::int32_t>::min() &&
                          number <= std::numeric_limits<std::int32_t>::max();
    const std::size_t size = is_short ? 4 : 8;
    appendNumber(size, length_size, data);
    appendNumber(static_cast<std::uint64_t>(number), size, data);
    return 0;
}

// The word of a field; nothing when its type doesn't take the value.
std::optional<std::uint16_t> writeField(FieldType type, const Value& value, std::string& data) {
    if (type == FieldType::integer) {
        const auto number = value.optionalInteger();
        return number ? std::optional(writeInteger(*number, data)) : std::nullopt;
    }
    if (type == FieldType::boolean) {
        if (value.kind() != Value::Kind::boolean) return std::nullopt;
        return writeInteger(value.boolean() ? 1 : 0, data);
    }
    if (value.kind() == Value::Kind::text) {
        appendData(value.bytes(), data);
    } else {
        appendData(value.isTable() ? serialize(value) : value.text(), data);
    }
    return std::uint16_t{0};
}

std::string firstUnknown(const RecordFields& fields, const Value& record) {
    for (const auto& [key, value] : record) {
        bool known = false;
        for (const auto& field : fields) known = known || key == Value(field.name);
        if (!known) return key.text();
    }
    return {};
}

// What the data of a field says; nothing when its type doesn't allow it.
Value readData(FieldType type, std::string_view data) {
    if (type == FieldType::string) return data;
    if (type == FieldType::boolean) return {};
    if (data.size() == 4) return static_cast<std::int32_t>(readNumber(data));
    if (data.size() == 8) return static_cast<std::int64_t>(readNumber(data));
    return {};
}

Value readInline(FieldType type, std::uint64_t word) {
    const auto number = word / 2 - 1;
    if (type == FieldType::integer) return number;
    if (type == FieldType::boolean && number <= 1) return number == 1;
    return {};
}

// Takes the next field's data from the front of the data part.
std::optional<std::string_view> takeData(std::string_view& data) {
    if (data.size() < length_size) return std::nullopt;
    const auto length = readNumber(data.substr(0, length_size));
    data.remove_prefix(length_size);
    if (data.size() < length) return std::nullopt;
    const auto taken = data.substr(0, length);
    data.remove_prefix(length);
    return taken;
}

}  // namespace

std::optional<std::string> encodeRecord(const RecordFields& fields, const Value& record, std::string& out) {
    const auto start = out.size();
    std::string data;
    std::size_t given = 0;
    std::uint16_t words = 0;
    int next = 0;
    out.append(word_size, '\0');
    for (const auto& field : fields) {
        const auto& value = record[field.name];
        if (!value.exists()) continue;
        const auto word = writeField(field.type, value, data);
        if (!word) return "field " + field.name + " doesn't take " + serialize(value);
        if (field.number > next) {
            appendNumber(static_cast<std::uint64_t>(field.number - next) * 2 - 1, word_size, out);
            ++words;
        }
        appendNumber(*word, word_size, out);
        ++words;
        ++given;
        next = field.number + 1;
    }
    if (given < record.size()) return "there is no field " + firstUnknown(fields, record);
    out[start] = static_cast<char>(words);
    out[start + 1] = static_cast<char>(words >> 8);
    out += data;
    return std::nullopt;
}

std::optional<Value> decodeRecord(const RecordFields& fields, std::string_view& bytes) {
    if (bytes.size() < word_size) return std::nullopt;
    const auto words_size = readNumber(bytes.substr(0, word_size)) * word_size;
    if (bytes.size() - word_size < words_size) return std::nullopt;
    const auto words = bytes.substr(word_size, words_size);
    auto data = bytes.substr(word_size + words_size);

    std::vector<Value::Entry> entries;
    auto field = fields.begin();
    std::uint64_t number = 0;
    for (std::size_t place = 0; place < words.size(); place += word_size) {
        const auto word = readNumber(words.substr(place, word_size));
        if (word % 2 == 1) {
            number += word / 2 + 1;
            continue;
        }
        const auto field_data = word == 0 ? takeData(data) : std::string_view();
        if (!field_data) return std::nullopt;
        while (field != fields.end() && static_cast<std::uint64_t>(field->number) < number) ++field;
        if (field != fields.end() && static_cast<std::uint64_t>(field->number) == number) {
            auto value = word == 0 ? readData(field->type, *field_data) : readInline(field->type, word);
            if (!value.exists()) return std::nullopt;
            entries.push_back({field->name, std::move(value)});
        }
        ++number;
    }
    bytes = data;
    return Value::table(std::move(entries));
}
