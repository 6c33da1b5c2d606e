/*
 * Checks that modules live as long as the GameSession they were made in. The destructors write
 * into the shared text "ended", which shows their order.
 */
#include "framework/session.h"

#include <gtest/gtest.h>

#include <string>

#include "framework/log.h"

namespace {

std::string ended;

struct Map : SessionModule<Map> {
    ~Map() { ended += "map "; }
    int tiles = 0;
};
struct Rooms : SessionModule<Rooms> {
    // Map is complete before Rooms is, so it is destroyed after it, and ~Rooms can still read the
    // 5.
    Rooms() { Map::getInstance().tiles = 5; }
    ~Rooms() { ended += "rooms" + std::to_string(Map::getInstance().tiles) + " "; }
};
struct Late : SessionModule<Late> {
    // No Map exists by then, so this asks for a new one in a session that is ending.
    ~Late() { Map::getInstance(); }
};

TEST(GameSession, OwnsItsModulesAndStartsAfresh) {
    ended.clear();
    {
        GameSession session;
        Rooms::getInstance();
        EXPECT_EQ(Map::getInstance().tiles, 5);
        EXPECT_THROW(GameSession(), std::logic_error);
    }
    EXPECT_EQ(ended, "rooms5 map ");
    GameSession next;
    EXPECT_EQ(Map::getInstance().tiles, 0);
}

TEST(GameSession, SaysWhenAModuleIsMadeWhileItEnds) {
    int errors = 0;
    const auto listening =
        logLines().listen([&](LogLevel level, std::string_view) { errors += level == LogLevel::error; });
    {
        GameSession session;
        Late::getInstance();
    }
    EXPECT_EQ(errors, 1);
}

}  // namespace
