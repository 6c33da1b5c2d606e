/*
 * Checks how messages become bytes and come back: records are encoded by their field numbers,
 * packed to save zero bytes, and put under a heading by a Schema. Exact bytes are compared where a
 * peer has to agree on them, and round trips cover the rest. The protocol tests use the game's
 * real schema files, compare their names with the words in the source, and finally feed damaged
 * data to the decoders.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <string>

#include "framework/serialize.h"
#include "fuzz.h"
#include "net/packing.h"
#include "net/schema.h"

namespace {

std::string bytes(std::string_view hex) {
    std::string result;
    // Two digits and a space make one step of three.
    for (std::size_t place = 0; place + 1 < hex.size(); place += 3) {
        result += static_cast<char>(std::stoi(std::string(hex.substr(place, 2)), nullptr, 16));
    }
    return result;
}

const RecordType person({{"name", 0, FieldType::string},
                         {"age", 1, FieldType::integer},
                         {"marital", 2, FieldType::boolean}});

TEST(Wire, RecordsAreWrittenToTheByte) {
    std::string written;
    EXPECT_EQ(person.encode({{"name", "Alice"}, {"age", 13}, {"marital", false}}, written), std::nullopt);
    // Little-endian: three fields, then a word for each. 0 says that the value follows in the
    // data, 1c is (13 + 1) * 2, and 2 is (0 + 1) * 2 for false. The data holds the length 5 and
    // the name.
    EXPECT_EQ(written, bytes("03 00 00 00 1c 00 02 00 05 00 00 00 41 6c 69 63 65"));
}

TEST(Wire, PackingIsExactToTheByte) {
    const std::string full(30, '\x8a');
    // Each group of eight bytes becomes a byte of flags and its non-zero bytes. 51 has the bits 0,
    // 4 and 6, the places of 08, 03 and 02.
    EXPECT_EQ(pack(bytes("08 00 00 00 03 00 02 00 19 00 00 00 aa 01 00 00")),
              bytes("51 08 03 02 31 19 aa 01"));
    // Groups without zeros share one head: ff, then the number of further groups. 30 bytes are
    // filled up to 32, which is four groups, hence the 03.
    EXPECT_EQ(pack(full), bytes("ff 03") + full + bytes("00 00"));
    // The lengths lie around the edges of one group and of 2048 bytes, the 256 groups that one ff
    // head can count.
    for (const std::size_t length : {0, 1, 7, 8, 9, 2047, 2048, 2049, 5000}) {
        const std::string input(length, 'x');
        const auto output = unpack(pack(input));
        ASSERT_TRUE(output);
        EXPECT_EQ(output->substr(0, length), input);
        // The original length isn't kept, so up to seven zeros may follow the input.
        EXPECT_EQ(output->find_first_not_of('\0', length), std::string::npos);
        EXPECT_LT(output->size(), length + 8);
    }
}

TEST(Wire, NumbersOfEverySizeAndMissingFieldsComeBack) {
    // The numbers leave gaps, and the record below never sets a, so it has to come back as missing
    // and not as zero.
    const RecordType fields(
        {{"a", 0, FieldType::integer}, {"b", 3, FieldType::integer}, {"c", 900, FieldType::string}});
    const RecordType older({{"a", 0, FieldType::integer}});
    // 32766 is the last number that fits into a field's own word, as (32766 + 1) * 2 = 65534. The
    // others lie around the edges of 32 bits, and 9e15 is near the largest integer that a double
    // holds exactly.
    for (const double number :
         {0., 1., 32766., 32767., 32768., 2147483647., 2147483648., -1., -2147483649., 9e15}) {
        const Value record = {{"b", number}, {"c", ""}};
        std::string written;
        ASSERT_EQ(fields.encode(record, written), std::nullopt);
        // decode moves this view past what it has read, so an empty rest means that the whole
        // record was used.
        std::string_view rest = written;
        EXPECT_EQ(fields.decode(rest), record);
        EXPECT_TRUE(rest.empty());
        // A peer with an older schema passes over what it doesn't know.
        rest = written;
        EXPECT_EQ(older.decode(rest), Value::table());
    }
}

class ProtoTest : public testing::Test {
 protected:
    static const Protocol& both() {
        static const auto loaded = Protocol::load(GAME_RESOURCES);
        return loaded.value();
    }
    // A message with something in every field.
    static Value filled(const Schema::Message& message) {
        Value fields = Value::table();
        for (const auto& field : message.fields.fields()) {
            // Above 32766, so that integers travel in the data part, and different for each field,
            // so that a mix-up shows.
            if (field.type == FieldType::integer) fields.set(field.name, 70000 + field.number);
            if (field.type == FieldType::boolean) fields.set(field.name, field.number % 2 == 0);
            if (field.type == FieldType::string) fields.set(field.name, field.name);
        }
        return fields;
    }
};

TEST_F(ProtoTest, EveryMessageOfBothSidesComesBack) {
    for (const auto* schema : {&both().c2s, &both().s2c}) {
        for (const auto& message : schema->messages()) {
            const auto sent = schema->encode(message.tag, filled(message), {.session = 9});
            ASSERT_TRUE(sent) << message.name;
            const auto received = schema->decode(*sent);
            ASSERT_TRUE(received) << message.name;
            // The same object and not just an equal one: decode points into the schema, which has
            // to outlive what it returns.
            EXPECT_EQ(received->message, &message);
            EXPECT_EQ(received->heading.session, 9);
            EXPECT_EQ(received->fields, filled(message)) << message.name;
        }
    }
}

// What stands between quotation marks in the source files: the game's, or the server's.
std::set<std::string> wordsOf(bool server) {
    std::set<std::string> words;
    const auto folder = std::filesystem::path(GAME_RESOURCES).parent_path() / "src";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string name = entry.path().lexically_relative(folder);
        // Takes the files under server/ or all the others, depending on which side is asked for.
        if (!entry.is_regular_file() || name.starts_with("server/") != server) continue;
        std::ifstream file(entry.path());
        // Splits at each quotation mark, so the code between two strings lands in the set as well.
        // That does no harm, as a name is looked up only as a whole.
        for (std::string word; std::getline(file, word, '"');) words.insert(word);
    }
    return words;
}

// What only servers say that ask for a player's age.
const std::set<std::string_view> of_other_servers = {"notice_nonage_timeout", "reject_nonage"};
// By now the last member of a union quits it, and the server alone counts a day's patients and reckons a
// night away.
const std::set<std::string_view> of_older_games = {"dismiss_union", "dismiss_union_resp", "set_limit_data",
                                                   "offline_settle"};

TEST_F(ProtoTest, EveryMessageIsSentAndHeard) {
    const auto game = wordsOf(false), server = wordsOf(true);
    for (const auto* schema : {&both().c2s, &both().s2c}) {
        for (const auto& message : schema->messages()) {
            EXPECT_TRUE(server.contains(message.name) || of_other_servers.contains(message.name) ||
                        of_older_games.contains(message.name))
                << "the server doesn't know " << message.name;
            // Who asks may hear the answer by the name of the question.
            const std::string question = message.name.substr(0, message.name.rfind("_resp"));
            EXPECT_TRUE(game.contains(message.name) || game.contains(question) ||
                        of_older_games.contains(message.name))
                << "the game doesn't know " << message.name;
        }
    }
}

TEST_F(ProtoTest, TablesTravelAsTextAndNumbersAsTheFieldWantsThem) {
    const Value record = {{"tp", 3}, {"msg", "hi"}};
    const auto sent = both().c2s.encode("chat_send_union", {{"pid", 5}, {"msg", record}});
    const auto received = both().c2s.decode(sent.value());
    // The field is a string, so the number 5 arrives as text.
    EXPECT_EQ(received->fields["pid"], Value("5"));
    EXPECT_EQ(unserialize(received->fields["msg"]), record);
}

TEST_F(ProtoTest, RefusesWhatTheSchemaLacks) {
    EXPECT_FALSE(both().c2s.encode(4, {}));
    EXPECT_FALSE(both().s2c.encode("no_such_resp", {}));
    EXPECT_FALSE(both().c2s.encode(11, {{"hr", "one"}}));
    EXPECT_FALSE(both().c2s.encode(62, {{"t", 1}}));
    // A field that the message doesn't have is refused and not left out in silence.
    EXPECT_FALSE(both().c2s.encode(11, {{"hr", 1}, {"pidd", "5"}}));
    // A number that would come back as another one.
    EXPECT_FALSE(both().c2s.decode(both().c2s.encode(888, {}, {.session = std::int64_t{1} << 62}).value()));
    EXPECT_FALSE(both().c2s.decode(""));
    // The server's side has a message 4 and the game's side has none, so the same bytes mean
    // nothing there.
    EXPECT_FALSE(both().c2s.decode(both().s2c.encode(4, {}).value()));
}

TEST_F(ProtoTest, SurvivesAnyFrame) {
    std::vector<std::string> frames;
    for (const int tag : {3, 8, 30, 62, 63, 888}) {
        frames.push_back(both().c2s.encode(tag, filled(*both().c2s.find(tag)), {.session = 70000}).value());
    }
    // Packed correctly, but what is inside is no record, so the damage lies behind the unpacking.
    frames.push_back(pack(std::string(3000, 'x')));
    std::vector<std::string> records;
    // The unpacked records are damaged on their own as well, because a damaged frame may fail
    // before its fields are read.
    for (const auto& frame : frames) records.push_back(*unpack(frame));
    const auto& fields = both().c2s.find(30)->fields;

    fuzz(frames, 5000, [&](const std::string& frame) {
        if (const auto received = both().c2s.decode(frame)) {
            // A damaged frame may still be readable. What decode accepts, encode has to accept
            // too.
            ASSERT_TRUE(both().c2s.encode(received->message->tag, received->fields, received->heading));
        }
    });
    fuzz(records, 20000, [&](const std::string& record) {
        std::string_view rest = record;
        fields.decode(rest);
        // Any bytes can be packed, whether they form a record or not; only the start is compared
        // because of the zeros at the end.
        ASSERT_EQ(unpack(pack(record))->substr(0, record.size()), record);
    });
}

TEST(Schema, NamesTheFaultyLine) {
    const std::string package = ".package { type 0 : integer session 1 : integer }\n";
    EXPECT_TRUE(Schema::parse(package + "a 1 {} # nothing\nb 2 { request { x 0 : string } }", "test"));
    // In turn: a name twice, a number twice, no number, no closing brace, a field without a
    // number, an unknown type, a field number twice, the number 99999, and no declaration at all.
    for (const std::string faulty : {"a 1 {} a 2 {}", "a 1 {} b 1 {}", "a {}", "a 1 {",
                                     "a 1 { request { x : string } }", "a 1 { request { x 0 : table } }",
                                     "a 1 { request { x 1 : string y 1 : string } }", "a 99999 {}", "?"}) {
        EXPECT_FALSE(Schema::parse(package + faulty, "test")) << faulty;
    }
    // The same message is fine above; here the package, which describes the heading, is absent.
    EXPECT_FALSE(Schema::parse("a 1 {}", "test"));
}

}  // namespace
