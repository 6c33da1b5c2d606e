/*
 * Checks how standing rooms and furniture are shifted to make a place for a new room, and how a
 * dropped room is drawn up against its surroundings. Newcomer plays a builder on the game's own
 * map: build() asks whoMakesWay() for moves when nothing is free, carries them out, then puts the
 * new room down. Its ground and its list of rooms describe the same state and have to change
 * together. The other tests call furnitureOn(), whoMakesWay() and clingingPlace() directly, the
 * last on small drawn grounds. Tests on the game's map load the tables first, since room sizes and
 * the ground come from there.
 */
#include "data/map/making_way.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "data/map/clinging.h"
#include "data/map/doorways.h"
#include "data/map/drawn_ground.h"
#include "data/map/ground.h"
#include "data/map/placement.h"
#include "data/map/plots.h"
#include "data/rooms.h"
#include "engine/random.h"

namespace {

// Drops every room wherever it fits, and every door where it likes.
class Newcomer {
 public:
    // The ground is held as a copy, so what one player builds does not reach the next seed.
    Newcomer(const Tiles& ground, std::uint64_t seed) : ground_(ground), chance_(seed) {}

    // Returns false when no place is offered even after the others have moved. A failed
    // expectation on a move does not stop the build.
    bool build(int type) {
        const RoomTypeRow& row = *RoomTypeRow::get(type);
        const Tile size{row.building_x, row.building_y};
        if (!isOffered(type, size)) {
            // Moves are carried out in the order given, and each is checked on the ground as the
            // earlier ones left it. move.room is an index into rooms_, so the list must not change
            // during this loop.
            for (const MakesWay& move : whoMakesWay(ground_, rooms_, type, size)) {
                StandingRoom& room = rooms_[move.room];
                // The old footprint is cleared before the new one is tested. Otherwise a room that
                // shifts by one tile would be blocked by itself.
                leave(ground_, room);
                room.footprint.start = move.start;
                EXPECT_TRUE(fits(room.type, room.footprint));
                EXPECT_TRUE(room.isFurniture() ||
                            std::ranges::count(doorSides(ground_, room.type, room.footprint), move.door));
                room.door = move.door;
                stand(ground_, room);
            }
        }
        if (!isOffered(type, size)) return false;
        // The random place may lie in the lobby, since anyPlace() does not keep it free. The door
        // is chosen after clinging, because the sides that can hold one depend on the final
        // footprint.
        const Tile start = clingingPlace(ground_, {anyPlace(type, size), size},
                                         [&](TileRect there) { return fits(type, there); });
        const StandingRoom room{type, {start, size}, chance_.oneOf(doorSides(ground_, type, {start, size}))};
        stand(ground_, room);
        // Those who are served there stand on the map.
        if (!isReception(type)) rooms_.push_back(room);
        return true;
    }

    void furnish(Tile size) {
        rooms_.push_back({.footprint = {anyPlace(0, size), size}});
        stand(ground_, rooms_.back());
    }

 private:
    // Type 0 stands for furniture here, which needs free ground but no side for a door.
    bool fits(int type, TileRect there) const {
        return !isBlocked(ground_, there) && (!type || !doorSides(ground_, type, there).empty());
    }
    Tile anyPlace(int type, Tile size) {
        std::vector<Tile> places;
        for (const Tile start : ground_.area()) {
            if (fits(type, {start, size})) places.push_back(start);
        }
        // build() gets here only after isOffered() has found a place, so its list is not empty.
        return chance_.oneOf(places);
    }
    // The gate stays free, unless the player wants it otherwise.
    bool isOffered(int type, Tile size) const {
        for (const Tile start : ground_.area()) {
            if (!overlap({start, size}, lobby) && fits(type, {start, size})) return true;
        }
        return false;
    }

    Tiles ground_;
    engine::Random chance_;
    std::vector<StandingRoom> rooms_;
};

// Until the next land opens, the quests ask for these, and who is busy builds a second practice and a second
// desk. Without anybody's help, most of them had no place for the X-ray.
TEST(MakingWay, EveryRoomOfTheFirstLandFindsItsPlace) {
    loadTables(GAME_RESOURCES "/data");
    Tiles ground = readGround(GAME_RESOURCES);
    ground.unlockLand(Land::home);
    for (std::uint64_t seed = 1; seed <= 12; ++seed) {
        Newcomer player(ground, seed);
        for (const int type : {99, 100, 200, 300, 100, 99, 302, 101, 201, 102}) {
            EXPECT_TRUE(player.build(type)) << type << " of player " << seed;
            // Furniture follows each room, so later rooms find the ground ever fuller and have
            // something to push aside.
            player.furnish(type == 200 ? Tile{2, 2} : Tile{1, 1});
        }
    }
}

TEST(MakingWay, OnlyFurnitureLeavesThePlaceThatIsWanted) {
    loadTables(GAME_RESOURCES "/data");
    // The pot lies at offset 8, 6 of a 10 by 10 place, so it is inside the wanted tiles.
    const TileRect wanted{yard.start, {10, 10}}, pot{yard.start + Tile{8, 6}, {1, 1}};
    for (const StandingRoom& thing : {StandingRoom{0, pot}, StandingRoom{100, wanted, Side::front}}) {
        Tiles ground = readGround(GAME_RESOURCES);
        ground.unlockLand(Land::home);
        stand(ground, thing);
        const auto moves = furnitureOn(ground, std::vector{thing}, 100, std::vector{wanted});
        ASSERT_EQ(moves.size(), thing.isFurniture() ? 1u : 0u);
        // The start is the pot's only tile, so testing it covers the whole footprint.
        for (const MakesWay& move : moves) EXPECT_FALSE(wanted.contains(move.start));
    }
}

TEST(MakingWay, FurnitureGoesIntoTheWarehouseWhereNoOtherPlaceIsLeft) {
    loadTables(GAME_RESOURCES "/data");
    Tiles ground = readGround(GAME_RESOURCES);
    ground.unlockLand(Land::home);
    std::vector<StandingRoom> pots;
    // One pot for each free tile of the open land, which leaves nowhere to push them. They are
    // listed first and stood afterwards, so the walk reads the ground without them.
    for (const Tile tile : ground.area()) {
        if (ground.getTileType(tile) == TileType::floor && !ground.isLandLocked(tile))
            pots.push_back({.footprint = {tile, {1, 1}}, .can_be_stored = true});
    }
    for (const StandingRoom& pot : pots) stand(ground, pot);
    const auto moves = whoMakesWay(ground, pots, 100, {10, 10});
    // A 10 by 10 room covers 100 tiles, each with a pot of its own.
    EXPECT_GE(moves.size(), 100u);
    EXPECT_TRUE(std::ranges::all_of(moves, &MakesWay::is_stored));
    for (StandingRoom& pot : pots) pot.can_be_stored = false;
    // Without storage the answer is no moves at all, not a part of them.
    EXPECT_TRUE(whoMakesWay(ground, pots, 100, {10, 10}).empty());
}

TEST(Clinging, LeavesNoStripOfWhichNobodyHasAnyUse) {
    // Nine rows of nine tiles. A 3 by 3 room dropped at x 2 covers 2 to 4 and would leave column 5
    // as a strip before the taken columns 6 to 8, so it ends at x 3. Dropped at x 3 on open ground
    // it leaves three columns on either side and stays.
    const std::vector<std::string_view> open(9, "........."), beside_room(9, "......###");
    const struct {
        const char* what;
        std::vector<std::string_view> ground;
        Tile dropped, stands;
    } cases[] = {
        {"far from everything", open, {3, 3}, {3, 3}},
        {"a step from the border", open, {1, 3}, {0, 3}},
        {"two steps from a corner", open, {2, 4}, {0, 6}},
        {"a step from a room", beside_room, {2, 3}, {3, 3}},
        {"over its edge", beside_room, {4, 3}, {3, 3}},
    };
    for (const auto& [what, drawn, dropped, stands] : cases) {
        const DrawnGround here(drawn);
        EXPECT_EQ(clingingPlace(here.ground, {dropped, {3, 3}},
                                [&](TileRect there) { return !isBlocked(here.ground, there); }),
                  stands)
            << what;
    }
}

}  // namespace
