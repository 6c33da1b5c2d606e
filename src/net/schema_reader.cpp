// Reads schema files. A message is `name tag { request { field number : type ... } }`, the record in front of
// every message `.package { ... }`, and `#` starts a comment.
#include <charconv>
#include <stdexcept>

#include "framework/log.h"
#include "net/schema.h"

// Reads with one word of foresight: token_ is the first word not yet taken. Each read function
// starts with token_ on its first word and leaves it on the one after its last. The first fault
// throws, and Schema::parse turns it into a log line. One reader reads one text, since read()
// moves the schema out.
class SchemaReader {
 public:
    explicit SchemaReader(std::string_view text) : rest_(text) { advance(); }

    Schema read() {
        while (!token_.empty()) {
            if (token_ == ".") {
                readPackage();
            } else {
                readMessage();
            }
        }
        // Catches a package that is missing as well as one without fields. It may stand anywhere
        // in the text, so this waits for the end.
        if (schema_.package_.fields().empty()) fail("a .package record");
        return std::move(schema_);
    }
    // The line of token_, which is the word that fail() quotes.
    int line() const { return line_; }

 private:
    [[noreturn]] void fail(const std::string& expected) const {
        throw std::runtime_error("expected " + expected + ", found \"" + std::string(token_) + "\"");
    }

    static bool isWordPart(char character) {
        return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
               (character >= '0' && character <= '9') || character == '_';
    }

    // Moves on to the next word or sign; at the end it is empty.
    void advance() {
        while (!rest_.empty()) {
            const char first = rest_.front();
            if (first == '#') {
                // The line break stays for the next round, which counts it. A comment on the last
                // line may have none, and min keeps the cut within the text.
                rest_.remove_prefix(std::min(rest_.find('\n'), rest_.size()));
            } else if (first == ' ' || first == '\t' || first == '\r' || first == '\n') {
                line_ += first == '\n';
                rest_.remove_prefix(1);
            } else {
                break;
            }
        }
        std::size_t length = 0;
        while (length < rest_.size() && isWordPart(rest_[length])) ++length;
        // A sign is one character long, so ".package" comes as "." and then "package".
        if (length == 0 && !rest_.empty()) length = 1;
        token_ = rest_.substr(0, length);
        rest_.remove_prefix(length);
    }

    void expect(std::string_view sign) {
        if (token_ != sign) fail('"' + std::string(sign) + '"');
        advance();
    }

    std::string readName() {
        if (token_.empty() || !isWordPart(token_[0]) || (token_[0] >= '0' && token_[0] <= '9'))
            fail("a name");
        std::string name(token_);
        advance();
        return name;
    }

    int readNumber(int least) {
        int number = 0;
        // The whole word has to be the number: "12ab" is one token, and reading stops at the a.
        // What overflows an int is an error here too.
        const auto [end, error] = std::from_chars(token_.data(), token_.data() + token_.size(), number);
        if (token_.empty() || error != std::errc() || end != token_.data() + token_.size() ||
            number < least || number > largest_number) {
            fail("a number from " + std::to_string(least) + " to " + std::to_string(largest_number));
        }
        advance();
        return number;
    }

    FieldType readType() {
        for (const auto& [name, type] :
             {std::pair("integer", FieldType::integer), std::pair("boolean", FieldType::boolean),
              std::pair("string", FieldType::string)}) {
            if (token_ != name) continue;
            advance();
            return type;
        }
        fail("integer, boolean or string");
    }

    RecordType readFields() {
        std::vector<RecordField> fields;
        expect("{");
        // At the end of the text token_ is empty, so readName fails and the loop can't run for
        // ever.
        while (token_ != "}") {
            auto name = readName();
            for (const auto& field : fields) {
                if (field.name == name) throw std::runtime_error("the field " + name + " is there twice");
            }
            // Numbers must rise: after field 3 the next is at least 4. Gaps are allowed, and the
            // first may be 0.
            const int number = readNumber(fields.empty() ? 0 : fields.back().number + 1);
            expect(":");
            fields.push_back({std::move(name), number, readType()});
        }
        advance();
        return RecordType(std::move(fields));
    }

    void readPackage() {
        advance();
        expect("package");
        schema_.package_ = readFields();
    }

    void readMessage() {
        Schema::Message message;
        message.name = readName();
        message.tag = readNumber(0);
        expect("{");
        // Without a request, as in "ping 7 { }", the message keeps an empty list of fields.
        if (token_ == "request") {
            advance();
            message.fields = readFields();
        }
        expect("}");
        // The place that push_back below will give the message: 2 for the third.
        const auto place = schema_.messages_.size();
        if (!schema_.by_tag_.emplace(message.tag, place).second ||
            !schema_.by_name_.emplace(message.name, place).second) {
            throw std::runtime_error("the name or number of " + message.name + " is there twice");
        }
        schema_.messages_.push_back(std::move(message));
    }

    // The largest gap that one word on the wire can leave between two fields.
    static constexpr int largest_number = 0x7ffe;

    // This and token_ are views into the text given to the reader, which has to live as long.
    std::string_view rest_;
    std::string_view token_;
    int line_ = 1;
    Schema schema_;
};

std::optional<Schema> Schema::parse(std::string_view text, std::string_view file_name) {
    // Outside the try, so that the handler can still ask for the line.
    SchemaReader reader(text);
    try {
        return reader.read();
    } catch (const std::runtime_error& error) {
        logError(std::string(file_name) + ":" + std::to_string(reader.line()) + ": " + error.what());
        return std::nullopt;
    }
}
