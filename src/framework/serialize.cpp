/*
 * Writes a Value as table-literal text and reads such text back. When writing, write() picks the
 * form by kind, and writeTable() calls it again for each key and value, all appending to one
 * string. Reading is a single pass without backtracking: the first character of a value picks the
 * function for it, and nested tables share one stack of entries. The reader takes more than the
 * writer produces, such as bare names as keys, entries without keys, semicolons and single quotes.
 */
#include "framework/serialize.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <iterator>
#include <utility>
#include <vector>

#include "framework/log.h"
#include "framework/text.h"

namespace {

void write(const Value& value, std::string& out);

void writeText(std::string_view text, std::string& out) {
    out += '"';
    for (const char character : text) {
        switch (character) {
            case '"':
                out += "\\\"";
                break;
            case '\\':
                out += "\\\\";
                break;
            case '\n':
                // A backslash before a real line break, which readEscape() turns back into the
                // line break alone.
                out += "\\\n";
                break;
            case '\r':
                out += "\\r";
                break;
            case '\0':
                // All three digits are needed: readByte() takes up to three, so a zero byte
                // followed by the character 7 is written \0007 and not mistaken for byte 7.
                out += "\\000";
                break;
            default:
                out += character;
        }
    }
    out += '"';
}

void writeTable(const Value& table, std::string& out) {
    out += '{';
    for (const auto& [key, value] : table) {
        out += '[';
        write(key, out);
        out += "]=";
        write(value, out);
        out += ',';
    }
    out += '}';
}

void write(const Value& value, std::string& out) {
    switch (value.kind()) {
        case Value::Kind::text:
            return writeText(value.bytes(), out);
        case Value::Kind::table:
            return writeTable(value, out);
        // A number without a written form would make the whole text unreadable: only its own entry is lost.
        case Value::Kind::number:
            if (!std::isfinite(value.number())) {
                out += "nil";
                return;
            }
            [[fallthrough]];
        default:
            out += value.text();
    }
}

bool isSpace(char character) {
    return character == ' ' || (character >= '\t' && character <= '\r');
}
bool isDigit(char character) {
    return character >= '0' && character <= '9';
}
bool isNameStart(char character) {
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
           character == '_';
}
bool isNamePart(char character) {
    return isNameStart(character) || isDigit(character);
}

// Walks the text once, from its first byte to its last. Every reading function answers false where the text
// departs from the grammar, and then nothing of it is kept.
class Reader {
 public:
    explicit Reader(std::string_view text) : place_(text.data()), end_(text.data() + text.size()) {}

    Value readAll() {
        Value value;
        skipSpace();
        if (!readValue(value)) return {};
        skipSpace();
        return place_ == end_ ? value : Value();
    }

 private:
    // Records nest a few levels deep; a text that goes further is not one of ours.
    static constexpr int deepest = 100;
    // Up to here a whole number can be read digit by digit without losing any.
    static constexpr int exact_digits = 15;

    // The zero given at the end looks the same as a zero byte in the text, so where that matters
    // place_ is compared with end_.
    char next() const { return place_ == end_ ? '\0' : *place_; }
    void skipSpace() {
        while (place_ != end_ && isSpace(*place_)) ++place_;
    }
    bool take(char character) {
        if (place_ == end_ || *place_ != character) return false;
        ++place_;
        return true;
    }

    bool readValue(Value& value) {
        const char first = next();
        if (first == '{') return readTable(value);
        if (first == '"' || first == '\'') return readText(value);
        if (isNameStart(first)) return nameIsLiteral(readName(), value);
        return readNumber(value);
    }

    std::string_view readName() {
        const char* const start = place_;
        while (place_ != end_ && isNamePart(*place_)) ++place_;
        return {start, static_cast<std::size_t>(place_ - start)};
    }

    // For nil the value is left as it came, which is nothing because the callers pass a fresh one.
    // Other names are refused.
    static bool nameIsLiteral(std::string_view name, Value& value) {
        if (name == "true" || name == "false") {
            value = name == "true";
            return true;
        }
        return name == "nil";
    }

    // Up to 15 digits are summed as an integer, which a double holds exactly. When more follows,
    // as in 2.5, 1e+5 or a sixteenth digit, the token is run to its end and toNumber() gets all of
    // it from start, without the minus sign.
    bool readNumber(Value& value) {
        const bool negative = take('-');
        skipSpace();
        if (!isDigit(next()) && next() != '.') return false;
        const char* const start = place_;
        std::int64_t whole = 0;
        while (place_ != end_ && isDigit(*place_) && place_ - start < exact_digits) {
            whole = whole * 10 + (*place_++ - '0');
        }
        if (!continuesNumber()) {
            value = static_cast<double>(negative ? -whole : whole);
            return true;
        }
        while (continuesNumber()) ++place_;
        const auto number = toNumber({start, static_cast<std::size_t>(place_ - start)});
        if (!number) return false;
        value = negative ? -*number : *number;
        return true;
    }
    bool continuesNumber() const {
        return place_ != end_ && (isNamePart(*place_) || *place_ == '.' || endsExponent());
    }
    // Whether the next character is the sign in 1e+5.
    bool endsExponent() const {
        // place_[-1] lies within the number: a leading point is caught before this is asked, and
        // otherwise a digit has been passed.
        return (*place_ == '-' || *place_ == '+') && (place_[-1] == 'e' || place_[-1] == 'E');
    }

    // Plain runs and escapes take turns until the same quote that opened the text. A bare line
    // break or the end of the input stops a run but is neither quote nor backslash, so the reading
    // fails there.
    bool readText(Value& value) {
        const char quote = *place_++;
        std::string text(readPlain(quote));
        while (!take(quote)) {
            if (!take('\\') || !readEscape(text)) return false;
            text += readPlain(quote);
        }
        value = std::move(text);
        return true;
    }

    // The bytes up to the next one that means something within quotes.
    std::string_view readPlain(char quote) {
        const char* const start = place_;
        while (place_ != end_ && *place_ != quote && *place_ != '\\' && *place_ != '\n' && *place_ != '\r')
            ++place_;
        return {start, static_cast<std::size_t>(place_ - start)};
    }

    bool readEscape(std::string& text) {
        if (isDigit(next())) return readByte(text);
        // The two strings run in parallel: n stands at index 3 of the first, and index 3 of the
        // second is the line break.
        constexpr std::string_view written = "abfnrtv\\\"'\n", meant = "\a\b\f\n\r\t\v\\\"'\n";
        const auto which = written.find(next());
        if (place_ == end_ || which == std::string_view::npos) return false;
        text += meant[which];
        ++place_;
        return true;
    }

    // Takes up to three decimal digits: \0651 is byte 65 and then a plain 1, while \256 is
    // refused.
    bool readByte(std::string& text) {
        int byte = 0;
        for (int digits = 0; digits < 3 && isDigit(next()); ++digits) byte = byte * 10 + (*place_++ - '0');
        text += static_cast<char>(byte);
        return byte <= 255;
    }

    // This table's entries are those of open_ from index before onwards. In {1,{2,3}} the inner
    // table starts at index 1, takes 2 and 3 off the end, and is then pushed itself behind the
    // outer 1. An iterator would not do here, because nested tables can make open_ reallocate.
    bool readTable(Value& value) {
        if (++depth_ > deepest) return false;
        const auto before = static_cast<std::ptrdiff_t>(open_.size());
        std::size_t positions = 0;
        ++place_;
        skipSpace();
        while (!take('}')) {
            Value::Entry entry;
            if (!readField(entry, positions)) return false;
            open_.push_back(std::move(entry));
            skipSpace();
            // A separator may be missing only before the closing brace, and one may also stand
            // there.
            if (!take(',') && !take(';') && next() != '}') return false;
            skipSpace();
        }
        const auto first = open_.begin() + before;
        value = Value::table(std::vector(std::move_iterator(first), std::move_iterator(open_.end())));
        open_.erase(first, open_.end());
        --depth_;
        return true;
    }

    // Only fields without a key use up positions, a nil among them: in {5,["x"]=1,nil,6} the 6
    // gets key 3.
    bool readField(Value::Entry& entry, std::size_t& positions) {
        if (take('[')) {
            skipSpace();
            if (!readValue(entry.key) || !entry.key.exists() || entry.key.isTable()) return false;
            skipSpace();
            return take(']') && readAssigned(entry.value);
        }
        if (isNameStart(next())) {
            // A name can be a key or a literal, and only what follows tells: true= makes a key,
            // true alone a value.
            const auto name = readName();
            skipSpace();
            if (next() != '=') {
                entry.key = ++positions;
                return nameIsLiteral(name, entry.value);
            }
            entry.key = name;
            return readAssigned(entry.value);
        }
        entry.key = ++positions;
        return readValue(entry.value);
    }

    bool readAssigned(Value& value) {
        skipSpace();
        if (!take('=')) return false;
        skipSpace();
        return readValue(value);
    }

    const char* place_;
    const char* const end_;
    int depth_ = 0;
    // Of the tables that haven't ended yet, one behind the other: each takes as much room as it needs.
    std::vector<Value::Entry> open_;
};

}  // namespace

std::string serialize(const Value& value) {
    std::string text;
    if (value.exists()) write(value, text);
    return text;
}

Value unserialize(const Value& text) {
    if (text.isTable()) {
        logError("can not unserialize a table type.");
        return {};
    }
    return text.kind() == Value::Kind::text ? Reader(text.bytes()).readAll() : text;
}
