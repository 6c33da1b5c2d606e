/*
 * Turns a table into the binary form of a record and back, led by a list of fields in ascending
 * number. encode matches the given keys to fields, counts the words so that their space stands
 * before data is appended behind it, then fills in both. decode walks the words with a running
 * field number and takes data from the front of the rest whenever a word is 0. The data carries no
 * offsets, so both directions must go through the fields in the same order.
 */
#include "net/record.h"

#include <algorithm>
#include <cstdint>
#include <numeric>
#include <utility>

#include "framework/serialize.h"

namespace {

constexpr std::size_t word_size = 2;
constexpr std::size_t length_size = 4;
// The word is (number + 1) * 2, so 0x7ffe becomes 0xfffe, the largest even word, and 0 becomes 2,
// which leaves the word 0 free to point to the data.
constexpr std::int64_t largest_inline = 0x7ffe;

void writeNumber(std::uint64_t number, std::size_t size, char* place) {
    for (std::size_t byte = 0; byte < size; ++byte) place[byte] = static_cast<char>(number >> (8 * byte));
}

void appendData(std::string_view bytes, std::string& out) {
    char length[length_size];
    writeNumber(bytes.size(), length_size, length);
    out.append(length, length_size);
    out += bytes;
}

std::uint64_t readNumber(std::string_view bytes) {
    std::uint64_t number = 0;
    for (std::size_t byte = 0; byte < bytes.size(); ++byte) {
        // Without the unsigned cast, a byte from 80 up could spread its sign over the higher bits.
        number |= static_cast<std::uint64_t>(static_cast<unsigned char>(bytes[byte])) << (8 * byte);
    }
    return number;
}

// The word that holds a number, or 0 with the number in the data.
std::uint16_t encodeInteger(std::int64_t number, std::string& out) {
    if (number >= 0 && number <= largest_inline) return static_cast<std::uint16_t>((number + 1) * 2);
    // Negative numbers come here too: -1 becomes four bytes of FF, and 40000 becomes 40 9C 00 00.
    const std::size_t size = std::in_range<std::int32_t>(number) ? 4 : 8;
    char data[8];
    writeNumber(static_cast<std::uint64_t>(number), size, data);
    appendData({data, size}, out);
    return 0;
}

// The word of a field; nothing when its type doesn't take the value.
std::optional<std::uint16_t> encodeField(FieldType type, const Value& value, std::string& out) {
    if (type == FieldType::integer) {
        const auto number = value.optionalInteger();
        return number ? std::optional(encodeInteger(*number, out)) : std::nullopt;
    }
    if (type == FieldType::boolean) {
        if (value.kind() != Value::Kind::boolean) return std::nullopt;
        return encodeInteger(value.boolean() ? 1 : 0, out);
    }
    if (value.kind() == Value::Kind::text) {
        appendData(value.bytes(), out);
    } else {
        // A nested table travels as its serialized text, and readData gives it back as text, not
        // as a table.
        appendData(value.isTable() ? serialize(value) : value.text(), out);
    }
    return std::uint16_t{0};
}

// What the data of a field says; nothing when its type doesn't allow it.
Value readData(FieldType type, std::string_view data) {
    if (type == FieldType::string) return data;
    if (type == FieldType::boolean) return {};
    // The cast to 32 bits brings the sign back: FF FF FF FF is -1, not 4294967295.
    if (data.size() == 4) return static_cast<std::int32_t>(readNumber(data));
    if (data.size() != 8) return {};
    // A Value would round what is larger, and could then not send it back.
    constexpr std::int64_t largest = std::int64_t{1} << 53;
    const auto number = static_cast<std::int64_t>(readNumber(data));
    return number >= -largest && number <= largest ? Value(number) : Value();
}

Value readInline(FieldType type, std::uint64_t word) {
    // The word is even and not 0 here, so this can't fall below 0: 2 gives 0, 12 gives 5.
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

RecordType::RecordType(std::vector<RecordField> fields_by_number) : fields_(std::move(fields_by_number)) {
    by_name_.resize(fields_.size());
    std::iota(by_name_.begin(), by_name_.end(), std::size_t{0});
    // Only the places are sorted; fields_ itself must stay in order of number for encode and
    // decode.
    std::sort(by_name_.begin(), by_name_.end(),
              [this](std::size_t one, std::size_t other) { return fields_[one].name < fields_[other].name; });
}

std::optional<std::string> RecordType::encode(const Value& record, std::string& out) const {
    // The record's keys and the fields' names are both in order: one walk brings them together.
    std::vector<const Value*> given(fields_.size());
    auto candidate = by_name_.begin();
    for (const auto& [key, value] : record) {
        // Stays negative when the fields run out, so a key behind the last name is refused as
        // well.
        int order = -1;
        while (candidate != by_name_.end()) {
            order = fields_[*candidate].name.compare(key.bytes());
            if (order >= 0) break;
            ++candidate;
        }
        if (order != 0) return "there is no field " + key.text();
        given[*candidate++] = &value;
    }

    std::size_t words = 0;
    int next = 0;
    for (std::size_t field = 0; field < fields_.size(); ++field) {
        if (!given[field]) continue;
        // One word for the field and one before it where numbers are passed over; this must agree
        // with the loop that writes them.
        words += fields_[field].number > next ? 2 : 1;
        next = fields_[field].number + 1;
    }
    auto place = out.size();
    out.resize(place + word_size + words * word_size);
    // Goes by index and not by pointer, since encodeField appends to out and may move its memory.
    const auto write = [&](std::uint64_t word) {
        writeNumber(word, word_size, &out[place]);
        place += word_size;
    };
    write(words);
    next = 0;
    for (std::size_t field = 0; field < fields_.size(); ++field) {
        if (!given[field]) continue;
        const auto& [name, number, type] = fields_[field];
        // With fields 0 and 4 given, next is 1 and the word is (4 - 1) * 2 - 1 = 5; decode adds 5
        // / 2 + 1 = 3 and arrives at 4.
        if (number > next) write(static_cast<std::uint64_t>(number - next) * 2 - 1);
        const auto word = encodeField(type, *given[field], out);
        // By now out has grown, so after this answer it holds an unfinished record; an unknown
        // name is answered before out changes.
        if (!word) return "field " + name + " doesn't take " + serialize(*given[field]);
        write(*word);
        next = number + 1;
    }
    return std::nullopt;
}

std::optional<Value> RecordType::decode(std::string_view& bytes) const {
    if (bytes.size() < word_size) return std::nullopt;
    const auto words_size = readNumber(bytes.substr(0, word_size)) * word_size;
    if (bytes.size() - word_size < words_size) return std::nullopt;
    const auto words = bytes.substr(word_size, words_size);
    auto data = bytes.substr(word_size + words_size);

    std::vector<Value::Entry> entries;
    auto field = fields_.begin();
    std::uint64_t number = 0;
    for (std::size_t place = 0; place < words.size(); place += word_size) {
        const auto word = readNumber(words.substr(place, word_size));
        if (word % 2 == 1) {
            number += word / 2 + 1;
            continue;
        }
        // Data is taken even for a number without a field, or the next field would read the wrong
        // bytes.
        const auto field_data = word == 0 ? takeData(data) : std::string_view();
        if (!field_data) return std::nullopt;
        while (field != fields_.end() && static_cast<std::uint64_t>(field->number) < number) ++field;
        if (field != fields_.end() && static_cast<std::uint64_t>(field->number) == number) {
            auto value = word == 0 ? readData(field->type, *field_data) : readInline(field->type, word);
            // A single value that doesn't suit the type of its field fails the whole record.
            if (!value.exists()) return std::nullopt;
            entries.push_back({field->name, std::move(value)});
        }
        ++number;
    }
    // Moved only on success: a failed decode leaves the caller's view as it was, a good one leaves
    // it at what follows the record.
    bytes = data;
    return Value::table(std::move(entries));
}
