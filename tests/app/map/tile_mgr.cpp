/*
 * Checks how the ground turns tiles into points and back, which lands it holds open and what a tap
 * on a lock answers. The fixture begins the ground on the hospital's map, and the tests feed in
 * server replies through the message dispatcher, then read the outcome from the locks, the free
 * tiles and the landUnlocked signal. A reply about all zones replaces what was known, while a
 * single unlock adds to it.
 */
#include "app/map/tile_mgr.h"

#include "app/game.h"
#include "app/map/place_check.h"
#include "data/rooms.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/tilemap.h"
#include "log_lines.h"
#include "net/server_messages.h"

namespace {

using PlotTap = TileMgr::PlotTap;

class TileMgrTest : public GameTest {
 protected:
    TileMgrTest() {
        loadTables(GAME_RESOURCES "/data");
        ground.begin(map, "7", engine::random());
    }

    void answer(const Value& zones) { ServerMessages::getInstance().dispatch("zone_all_unlock_resp", zones); }
    void unlock(const Value& land) {
        ServerMessages::getInstance().dispatch("zone_unlock_resp", {{"z_id", land}});
    }
    // The lands that carry a lock; a star behind those that could be unlocked.
    std::string locks() const {
        std::string text;
        for (const auto& lock : ground.plotLocks())
            text += std::to_string(static_cast<int>(lock.land)) + (lock.ready ? "* " : " ");
        return text;
    }

    const engine::TileMap map =
        engine::readTileMap(*engine::readFile(GAME_RESOURCES "/map/main.tmx"), "main.tmx").value();
    TileMgr& ground = TileMgr::getInstance();
};

TEST_F(TileMgrTest, EveryTileIsFoundAgainAtItsPlace) {
    EXPECT_EQ(ground.tileToPixel({0, 0}), (engine::Point{1536, 8}));
    // A step in x adds 16 to the one coordinate and 8 to the other: 95 steps give 1536 + 1520 =
    // 3056 and 8 + 760 = 768.
    EXPECT_EQ(ground.tileToPixel({95, 0}), (engine::Point{3056, 768}));
    const engine::Point map_position = {480, 320};
    app().MapScale = 2;
    // Runs from -30 to 119 both ways. Negative tiles matter, since rounding towards zero instead
    // of downwards would find the neighbour.
    for (const Tile tile : TileRect{{-30, -30}, {150, 150}}) {
        const engine::Point middle = ground.tileToPixel(tile);
        ASSERT_EQ(ground.positionToTile(middle), tile);
        ASSERT_EQ(ground.positionToTile(middle + engine::Point{0, -7}), tile);
        // The map hangs by its middle, {1536, 768}, and is drawn at twice its size. Tile {0, 0}
        // has its middle at {1536, 8}, which is 760 below that of the map, so it appears at {480,
        // 320 - 1520}.
        const engine::Point screen = map_position + (middle - engine::Point{1536, 768}) * 2;
        ASSERT_EQ(ground.pixelToTile(screen, map_position), tile);
    }
}

TEST_F(TileMgrTest, TheServerSaysWhichLandsAreOpen) {
    EXPECT_EQ(locks(), "91 92 93 94 95 ");
    EXPECT_FALSE(ground.isTileAvailable({20, 30})) << "nothing is open before the answer";
    EXPECT_EQ(ground.getAvailablePosRandom(), std::nullopt);

    answer({{"z1", 1}, {"z2", 0}, {"z4", 1}});
    // The key z4 opens land 93. A zone with 0 stays locked, and so does one that the answer leaves
    // out.
    EXPECT_EQ(locks(), "91 92 94 95 ");
    EXPECT_EQ(ground.getUnlockedLands(), (std::vector{Land::home, Land{93}}));
    EXPECT_TRUE(ground.isTileAvailable({20, 30}));
    EXPECT_FALSE(ground.isTileAvailable({20, 8}));
    for (int i = 0; i < 50; ++i) EXPECT_TRUE(ground.isTileAvailable(ground.getAvailablePosRandom().value()));

    answer({{"z1", 1}});
    EXPECT_EQ(locks(), "91 92 93 94 95 ") << "a later answer replaces the earlier one";
    EXPECT_FALSE(ground.isTileAvailable({20, 90}));
}

TEST_F(TileMgrTest, AnUnlockedLandOpensAtOnce) {
    answer({{"z1", 1}});
    std::vector<Land> told;
    const auto listening = ground.landUnlocked.listen([&](Land land) { told.push_back(land); });
    unlock("94");
    // The second reply for the same land must not tell the listeners again.
    unlock("94");
    EXPECT_EQ(told, std::vector{Land{94}});
    EXPECT_EQ(locks(), "91 92 93 95 ");
    EXPECT_TRUE(ground.isTileAvailable({90, 90}));

    const ErrorLines errors;
    // A reply without a land is passed over silently, whereas the unknown land 97 is logged.
    // Neither reaches the listener.
    unlock(Value());
    EXPECT_EQ(errors.size(), 0);
    unlock("97");
    EXPECT_EQ(errors.size(), 1);
    EXPECT_EQ(told.size(), 1);
}

TEST_F(TileMgrTest, ALockSaysWhatItTakes) {
    ground.receivedLevelUpFromHospital(20);
    // Level 20 is enough for 91 and 93 but not for 92, which the taps below tell apart.
    EXPECT_EQ(locks(), "91* 92 93* 94 95 ");
    EXPECT_EQ(ground.tapPlotLock(Land{93}), PlotTap::unlock);
    EXPECT_EQ(ground.tapPlotLock(Land{92}), PlotTap::level_too_low);
    // Editing is looked at before the lock itself: 93 could be unlocked, yet the tap answers that
    // the player is editing.
    app().isModify = true;
    EXPECT_EQ(ground.tapPlotLock(Land{93}), PlotTap::editing);
    app().isModify = false;
    app().isMyCity = false;
    EXPECT_EQ(ground.tapPlotLock(Land{93}), PlotTap::nothing);
    EXPECT_EQ(locks(), "91 92 93 94 95 ") << "another player's lands are not ours to unlock";
}

TEST_F(TileMgrTest, ARoomFitsWhereItIsDragged) {
    answer({{"z1", 1}});
    // A room hangs on the lowest corner of its first tile.
    const auto at = [&](Tile tile) { return ground.tileToPixel(tile) - engine::Point{0, 8}; };
    // Ten by ten tiles from {17, 21} reach to {26, 30} and fit. Two columns less already stick
    // out.
    EXPECT_FALSE(PlaceCheck::isBlocked(at({17, 21}), {10, 10}));
    EXPECT_TRUE(PlaceCheck::isBlocked(at({15, 21}), {10, 10})) << "outside the land";
    EXPECT_TRUE(PlaceCheck::isBlocked(at({17, 6}), {10, 10})) << "on a locked land";
}

}  // namespace
