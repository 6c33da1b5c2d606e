/*
 * Checks how readTileMap turns the XML of a tile map into groups and objects, first with a small
 * text, then with the map that the game ships. Broken texts must give no value and one log line
 * that names the file.
 */
#include "engine/tilemap.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "fuzz.h"
#include "log_lines.h"

namespace {

// The declaration has to be the very first thing in an XML text, so nothing may come before it in
// the raw string. The line break inside the note is part of the value that is tested.
const std::string small = R"(<?xml version="1.0"?>
<map width="10" height="8" tilewidth="32" tileheight="16"><tileset/><objectgroup name="object">
<object name="chair" type="2" x="16" y="32" width="48" height="64"><properties>
<property name="flipx" type="bool" value="true"/><property name="note">two
lines</property></properties></object><object name="table" class="1"/></objectgroup><objectgroup/></map>)";

TEST(TileMap, CountsUpwardsFromTheLowestRow) {
    const auto map = engine::readTileMap(small, "small.tmx").value();
    EXPECT_EQ(map.width, 10);
    EXPECT_EQ(map.tileWidth, 32);
    EXPECT_EQ(map.group("missing"), nullptr);
    const auto group = map.group("object");
    ASSERT_TRUE(group);
    const auto chair = group->find("chair");
    ASSERT_TRUE(chair);
    EXPECT_EQ(chair->x, 16);
    // The file measures y from the top down to the object's upper edge, the result from the bottom
    // up to its lower edge: 128 - 32 - 64 = 32.
    EXPECT_EQ(chair->y, 8 * 16 - 32 - 64);
    EXPECT_EQ(chair->width, 48);
    EXPECT_EQ(chair->height, 64);
    EXPECT_EQ(chair->type, "2");
    EXPECT_EQ(chair->properties.at("flipx"), "true");
    // A property may have its value between its tags instead of in an attribute.
    EXPECT_EQ(chair->properties.at("note"), "two\nlines");
    EXPECT_EQ(group->find("table")->type, "1");
}

// What the game makes of a rectangle, for a land of the map that it ships.
TEST(TileMap, GivesTheHospitalsTiles) {
    const auto file = engine::readFile(GAME_RESOURCES "/map/main.tmx");
    ASSERT_TRUE(file);
    const auto map = engine::readTileMap(*file, "main.tmx").value();
    const auto land = map.group("land")->find("a");
    ASSERT_TRUE(land);
    // The tile height is the unit along both axes here, so x and width are divided by it too.
    const double tile = map.tileHeight;
    EXPECT_EQ(land->y / tile, 16);
    EXPECT_EQ(map.width - land->x / tile - land->width / tile, 20);
    EXPECT_EQ(land->height / tile, 34);
    EXPECT_EQ(land->width / tile, 45);
}

TEST(TileMap, SaysWhatIsWrong) {
    for (const auto text :
         {"", "<map", "<tiles/>", "<map width='0' height='1' tilewidth='1' tileheight='1'/>",
          "<map width='1' height='99999999999' tilewidth='1' tileheight='1'/>",
          "<map width='1' height='1' tilewidth='1' tileheight='1'><objectgroup>"
          "<object width='-3'/></objectgroup></map>"}) {
        ErrorLines errors;
        EXPECT_FALSE(engine::readTileMap(text, "broken.tmx")) << text;
        // Stops here if nothing was logged, since front() needs a line.
        ASSERT_EQ(errors.size(), 1u);
        EXPECT_TRUE(errors.front().starts_with("broken.tmx")) << errors.front();
    }
    fuzz({small}, 5000, [](const std::string& text) { engine::readTileMap(text, "fuzz"); });
}

}  // namespace
