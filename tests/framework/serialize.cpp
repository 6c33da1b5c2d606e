#include "framework/serialize.h"

#include <gtest/gtest.h>

#include <limits>

#include "fuzz.h"

namespace {

const auto infinity = std::numeric_limits<double>::infinity();

TEST(Serialize, WritesTheFormThatPeersRead) {
    const std::pair<Value, std::string> cases[] = {
        {{{"id", 7}, {"name", "abc"}, {"tags", Value::list({1, 2})}},
         R"({["id"]=7,["name"]="abc",["tags"]={[1]=1,[2]=2,},})"},
        {Value::table(), "{}"},
        {Value(), ""},
        {true, "true"},
        {-2, "-2"},
        {0.1, "0.1"},
        {100000, "100000"},
        {1e15, "1e+15"},
        {123456789012345678, "1.2345678901235e+17"},
        {Value(std::string_view("a\"b\\c\nd\re\0f\t\xe5\x8c\xbb", 15)),
         "\"a\\\"b\\\\c\\\nd\\re\\000f\t\xe5\x8c\xbb\""},
        {{{"lost", infinity}, {"kept", 1}}, R"({["kept"]=1,["lost"]=nil,})"},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(serialize(value), text);
}

TEST(Serialize, ReadsTheWholeGrammar) {
    const std::pair<std::string, Value> cases[] = {
        {"", {}},
        {" nil ", {}},
        {"\t0\n", 0},
        {"-.5e+1", -5},
        {"0x1F", 31},
        {"false", false},
        {R"('it\'s \65\066\n\
')",
         "it's AB\n\n"},
        {"{}", Value::table()},
        {R"({id=3,"x","y"})", {{"id", 3}, {1, "x"}, {2, "y"}}},
        {R"({ [ "1" ] = 'text' ; [1] = "number", [true] = nil, })", {{"1", "text"}, {1, "number"}}},
        {R"({["1"]="a",["1"]="b"})", {{"1", "b"}}},
        {"{nil,2,[false]=true}", {{2, 2}, {false, true}}},
        {"{{1},{a={}}}", Value::list({Value::list({1}), {{"a", Value::table()}}})},
    };
    for (const auto& [text, value] : cases) {
        EXPECT_EQ(unserialize(text), value) << text;
        EXPECT_EQ(unserialize(serialize(value)), value) << text;
    }
    EXPECT_EQ(unserialize(5), Value(5));
    EXPECT_EQ(unserialize(Value::table()), Value());
}

TEST(Serialize, TakesNothingButOneWholeValue) {
    for (const std::string text :
         {"x",       "print(1)",  "1+1",    "1 2",   "{} {}",       "{1} -- done", "+5",
          "--5",     "1e",        "0x",     "inf",   "1e999",       "\"open",      "\"line\nbreak\"",
          "\"\\q\"", "\"\\256\"", "{1,,2}", "{,}",   "{1",          "{[nil]=1}",   "{[{}]=1}",
          "{[1]}",   "{a=}",      "{a=b}",  "{1 2}", "\"a\"..\"b\""}) {
        EXPECT_EQ(unserialize(text), Value()) << text;
    }
    const std::string open(1000, '{'), close(1000, '}');
    EXPECT_EQ(unserialize(open + close), Value());
    EXPECT_EQ(unserialize(open.substr(0, 50) + close.substr(0, 50)).size(), 1u);
}

TEST(Serialize, SurvivesAnyText) {
    fuzz({R"({["id"]=7,["name"]="a\"\\\065b",["tags"]={[1]=1.5e3,[2]=-0x1F,},[true]=false,})",
          "{id=3;'x',{{{nil}}},\"\\\n\"}", std::string(300, '{')},
         20000, [](const std::string& text) {
             // Once written, it stays as it is: a number has 14 digits then.
             const std::string written = serialize(unserialize(text));
             ASSERT_EQ(serialize(unserialize(written)), written) << text;
         });
}

}  // namespace
