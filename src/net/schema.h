#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "framework/log.h"
#include "framework/value.h"
#include "net/record.h"

// What stands in front of a request: its number, the most that it may cost, and when the player asked, in
// seconds since 1970. Of a message of the server, only what must be heard has a number.
struct Heading {
    std::int64_t session = 0;
    std::int64_t money = 0, gems = 0;
    std::int64_t time = 0;  // 0 where the game doesn't know or doesn't say it
    bool operator==(const Heading&) const = default;
};

// The messages that one side may send, each with its number and its fields, as a schema file lists them. It
// turns a message into the bytes that travel and back.
//
// Integer fields take numbers, boolean fields booleans, string fields texts. A string field takes a table
// too: it travels as table-literal text, and whoever receives it calls unserialize().
class Schema {
 public:
    struct Message {
        std::string name;
        int tag;
        RecordType fields;
    };
    struct Received {
        const Message* message;
        Heading heading;
        Value fields;
    };

    // Reads a schema. What is wrong with it is logged with its line, and then there is none.
    static std::optional<Schema> parse(std::string_view text, std::string_view file_name);
    static std::optional<Schema> load(const std::filesystem::path& file);

    const std::vector<Message>& messages() const { return messages_; }
    const Message* find(int tag) const;
    const Message* find(std::string_view name) const;

    // The packed bytes of a message, without a frame's length. A message that the schema lacks, a field that
    // it lacks or a value that its field doesn't take is logged, and then there are no bytes. Fields not
    // given are left out.
    std::optional<std::string> encode(int tag, const Value& fields, const Heading& heading = {}) const;
    std::optional<std::string> encode(std::string_view name, const Value& fields,
                                      const Heading& heading = {}) const;

    // Nothing when the bytes are no message of this schema: then `complain` hears why.
    std::optional<Received> decode(std::string_view packed,
                                   const std::function<void(std::string_view)>& complain = logError) const;
    // Whether they are a message that the schema lacks, as an older or a newer game sends it.
    bool isForeign(std::string_view packed) const;

 private:
    friend class SchemaReader;
    std::optional<std::string> encode(const Message& message, const Value& fields,
                                      const Heading& heading) const;

    RecordType package_;  // the record in front of every message
    std::vector<Message> messages_;
    std::unordered_map<int, std::size_t> by_tag_;
    std::map<std::string, std::size_t, std::less<>> by_name_;
};

// Both directions, read once for the whole program from its resources: the game sends c2s, the server s2c.
struct Protocol {
    Schema c2s;
    Schema s2c;

    static std::optional<Protocol> load(const std::filesystem::path& resources);
};
