/*
 * Points std::cerr at a string, marks it failed and expects logInfo to write its line; rdbuf
 * clears the state, so badbit follows it.
 */
#include "engine/log.h"

#include <gtest/gtest.h>

#include <iostream>
#include <sstream>

namespace engine {
namespace {

TEST(Log, GoesOnWhenTheDiskHasRoomAgain) {
    std::ostringstream lines;
    std::streambuf* const before = std::cerr.rdbuf(lines.rdbuf());
    std::cerr.setstate(std::ios::badbit);
    logInfo("there is room again");
    std::cerr.rdbuf(before);
    EXPECT_EQ(lines.str(), "there is room again\n");
}

}  // namespace
}  // namespace engine
