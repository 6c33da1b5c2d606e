/*
 * Checks that parseJson takes one whole, well-formed JSON value and gives an empty Value for
 * anything else, and that writeJson puts keys into a fixed order.
 */
#include "framework/json.h"

#include <gtest/gtest.h>

#include "fuzz.h"

namespace {

TEST(Json, ReadsWhatAServerSends) {
    const auto value = parseJson(R"( {"a":[1,null,"x\u4e2d",{"b":true}],"n":-1.5e3,"a2":{},"n":7} )");
    // The null keeps its place, so the text after it is number 3, counted from 1. Of the two
    // entries for "n" the later one wins.
    EXPECT_EQ(value,
              Value({{"a", Value::list({1, {}, "x中", {{"b", true}}})}, {"a2", Value::table()}, {"n", 7}}));
    EXPECT_EQ(value["a"][3].text(), "x中");
    EXPECT_EQ(value["a"][4]["b"].boolean(), true);
}

TEST(Json, GivesNothingForAnythingElse) {
    for (const auto text : {"", "{", "[1,2", "{\"a\":1}x", "{a:1}", "nul", "[1,]", "\"\xff\"", "1 2"}) {
        EXPECT_FALSE(parseJson(text).exists()) << text;
    }
    EXPECT_FALSE(parseJson(std::string(100'000, '[')).exists());
    fuzz({R"({"a":[1,null,"x\u4e2d",{"b":true}],"n":-1.5e3})"}, 5000,
         [](const std::string& text) { parseJson(text); });
    // Well-formed, but nested too deep: the depth has a limit, so that input cannot use up the
    // stack.
    EXPECT_FALSE(parseJson(std::string(200, '[') + std::string(200, ']')).exists());
}

TEST(Json, WritesListsAsArraysAndWholeNumbersWhole) {
    const Value value = {
        {"id", 1234567890123}, {"half", 0.5}, {"list", Value::list({1, "q\"", false})}, {7, "seven"}};
    EXPECT_EQ(writeJson(value), R"({"7":"seven","half":0.5,"id":1234567890123,"list":[1,"q\"",false]})");
    EXPECT_EQ(writeJson(Value::table()), "{}");
    // A byte that is no UTF-8 is written as the replacement character U+FFFD.
    EXPECT_EQ(writeJson("\xff"), "\"\xef\xbf\xbd\"");
}

}  // namespace
