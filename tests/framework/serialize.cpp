#include "framework/serialize.h"

#include <gtest/gtest.h>

namespace {

TEST(Serialize, WritesOneLineThatReadsBack) {
    const Value record = {{"id", 7}, {"name", "abc"}, {"tags", Value::list({1, 2})}};
    EXPECT_EQ(serialize(record), R"({["id"]=7,["name"]="abc",["tags"]={[1]=1,[2]=2,},})");
    EXPECT_EQ(unserialize(serialize(record)), record);
}

}  // namespace
