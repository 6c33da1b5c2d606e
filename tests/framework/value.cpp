/*
 * Checks how a Value converts between types without ever failing, and in which order a table keeps
 * its entries.
 */
#include "framework/value.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

TEST(Value, ReadsWhatIsThereAndNothingElse) {
    const Value room = {
        {"hl", "12"}, {"rate", 0.5}, {"open", true}, {"tags", Value::list({"a", 7})}, {"none", {}}};
    EXPECT_EQ(room["hl"].integer(), 12);
    EXPECT_EQ(room["rate"].text(), "0.5");
    EXPECT_TRUE(room["open"].boolean());
    EXPECT_FALSE(room["hl"].boolean());
    EXPECT_EQ(room["tags"][2].integer(), 7);
    EXPECT_EQ(room["tags"][3].text(), "");
    EXPECT_EQ(room["missing"]["deeper"][1].optionalInteger(), std::nullopt);
    // Five entries were given, but one without a value is not stored.
    EXPECT_EQ(room.size(), 4u);
    const Value two_texts = {{"name", "Ward"}};
    EXPECT_EQ(two_texts["name"].text(), "Ward");

    EXPECT_EQ(Value(" -1e2 ").integer(), -100);
    EXPECT_EQ(Value("12a").optionalNumber(), std::nullopt);
    EXPECT_EQ(Value(1e300).integer(), 0);
    // This is 2^32 + 1. Cut to 32 bits it would be 1, but a number out of range has to give 0.
    EXPECT_EQ(Value(4294967297.).whole(), 0);
    EXPECT_EQ(Value("-7").whole(), -7);
    EXPECT_EQ(Value(std::nan("")).integer(), 0);
}

TEST(Value, KeepsNumberAndTextKeysApartAndInOrder) {
    Value table;
    table.set("b", 1);
    table.set("1", "text");
    table.set(3, "three");
    table.set(1, "one");
    // Goes to the first free number, which is 2; the next one finds 3 taken and becomes 4.
    table.add("two");
    table.add("four");
    table.set("b", {});
    // An entry without a key is dropped, just as setting an empty value has removed "b" above.
    table.set({}, "no key");

    std::string order;
    for (const auto& [key, value] : table) order += key.text() + "=" + value.text() + " ";
    EXPECT_EQ(order, "1=one 2=two 3=three 4=four 1=text ");
    EXPECT_EQ(table[1].text(), "one");
    EXPECT_EQ(table["1"].text(), "text");
}

}  // namespace
