/*
 * Tests the shipped map as a whole: lands and floor, the lanes for people and cars, and how paths
 * over the ground join them. Every test gets a new fixture, which reads the map, derives the
 * walkways from it and lays the ground, so a test may unlock, build on or damage its own. Lanes
 * are checked step by step and at both ends, since people change there between a fixed lane and a
 * searched path. The last tests take pieces out of a copy of the map and expect a logged line or a
 * recorded fault, with the rest still working.
 */
#include "data/map/ground.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "data/map/placement.h"
#include "data/map/tiles.h"
#include "data/map/walkways.h"
#include "data/map/ways.h"
#include "data/rooms.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/tilemap.h"
#include "log_lines.h"

namespace {

// The ground that the game ships.
class Ground : public testing::Test {
 protected:
    Ground() {
        loadTables(GAME_RESOURCES "/data");
        layGround(ground, map);
    }

    // A gate is a tile of walkway that belongs to the land, the place where lanes meet the land's
    // own floor.
    bool isGate(Tile tile, Land land) const {
        return ground.getLandID(tile) == land && ground.getTileType(tile) == TileType::walkway;
    }

    // Members are built in this order: walkways reads map, so map has to come first. The
    // constructor body then lays the ground from the same map.
    const engine::TileMap map =
        engine::readTileMap(*engine::readFile(GAME_RESOURCES "/map/main.tmx"), "main.tmx").value();
    const Walkways walkways{map};
    Tiles ground;
};

// A character steps from tile to tile: no jump, no step on the spot.
bool isWalk(const TilePath& path) {
    // The distance along x and y must add up to 1, which also rules out diagonal steps. A single
    // tile counts as a walk.
    for (std::size_t i = 1; i < path.size(); ++i) {
        const Tile step = path[i] - path[i - 1];
        if (std::abs(step.x) + std::abs(step.y) != 1) return false;
    }
    // An empty path is no walk. Callers rely on this: they test isWalk before && and only then
    // take front() or back().
    return !path.empty();
}

std::string between(Land from, Land to) {
    return std::to_string(static_cast<int>(from)) + " to " + std::to_string(static_cast<int>(to));
}

TEST_F(Ground, EveryLandHasItsFloorAndIsLocked) {
    // {16, 20} and {49, 63} are corner tiles of home, with {15, 20} and {50, 63} one step outside.
    // {75, 80} belongs to land 94 but has no floor. Tiles beyond the ground, such as {-1, 3}, give
    // the empty info instead of failing.
    const struct {
        Tile tile;
        TileInfo info;
    } cases[] = {
        {{16, 20}, {Land::home, true, TileType::floor}},
        {{49, 63}, {Land::home, true, TileType::floor}},
        {{15, 20}, {}},
        {{50, 63}, {}},
        {{20, 5}, {Land{91}, true, TileType::floor}},
        {{75, 80}, {Land{94}, true, TileType::none}},
        {{90, 95}, {Land{94}, true, TileType::floor}},
        {{95, 95}, {}},
        {{96, 0}, {}},
        {{-1, 3}, {}},
    };
    for (const auto& [tile, info] : cases) {
        const TileInfo found = ground.getTileInfo(tile);
        EXPECT_EQ(found.landBlock, info.landBlock) << tile.x << ", " << tile.y;
        EXPECT_EQ(found.isLocked, info.isLocked) << tile.x << ", " << tile.y;
        EXPECT_EQ(found.objectType, info.objectType) << tile.x << ", " << tile.y;
    }
}

TEST_F(Ground, LanesLeadIntoEveryLandAndFromEachToTheOthers) {
    EXPECT_EQ(walkways.faults(), std::vector<std::string>());
    for (const Land land : every_land) {
        for (const Spawn spawn : {Spawn::a, Spawn::b, Spawn::c, Spawn::d, Spawn::e, Spawn::f, Spawn::g}) {
            // Lanes from f and g end at home whichever land is asked for; the comparison depends
            // on the order of the enumerators.
            const Land target = spawn < Spawn::f ? land : Land::home;
            for (const TilePath& lane : walkways.fromSpawn(spawn, land)) {
                EXPECT_TRUE(isWalk(lane) && isGate(lane.back(), target))
                    << "spawn point " << static_cast<int>(spawn) << between(Land::none, land);
            }
        }
        // Both loops run over all lands, so each pair is checked in both directions.
        for (const Land other : every_land) {
            if (other == land) continue;
            for (const TilePath& lane : walkways.between(land, other)) {
                EXPECT_TRUE(isWalk(lane) && isGate(lane.front(), land) && isGate(lane.back(), other))
                    << between(land, other);
            }
        }
    }
}

TEST_F(Ground, EveryDormitoryHasItsDoor) {
    // Doors are listed by dormitory, which counts from 1, hence the index less one below.
    const Tile doors[] = {{104, 22}, {104, 38}, {104, 54}};
    for (const Land land : every_land) {
        for (int dormitory = 1; dormitory <= 3; ++dormitory) {
            for (const TilePath& lane : walkways.toDormitory(land, dormitory)) {
                EXPECT_TRUE(isWalk(lane) && isGate(lane.front(), land)) << between(land, Land::none);
                EXPECT_EQ(lane.back(), doors[dormitory - 1]);
            }
        }
    }
}

TEST_F(Ground, PeopleWalkFromEveryLandToEveryOtherStepByStep) {
    // A tile in each land, away from its gates.
    const TilePath somewhere = {{20, 25}, {18, 8}, {88, 52}, {18, 92}, {88, 92}, {88, 28}};
    // Start and target may be the same tile; the steps are then just that tile, which still counts
    // as a walk.
    for (const Tile from : somewhere) {
        for (const Tile to : somewhere) {
            for (int lane = 0; lane < 4; ++lane) {
                const auto way = findWay(ground, walkways, from, to, lane);
                ASSERT_TRUE(way) << between(ground.getLandID(from), ground.getLandID(to));
                // The way found leaves out the tile one stands on. Putting it in front makes the
                // first step part of the check.
                TilePath steps = {from};
                steps.insert(steps.end(), way->begin(), way->end());
                EXPECT_TRUE(isWalk(steps) && steps.back() == to)
                    << between(ground.getLandID(from), ground.getLandID(to));
            }
        }
        const Land land = ground.getLandID(from);
        // A lane from a spawn point leads in, so reversed it leads out, and its end must lie in no
        // land.
        const auto out = joinLane(ground, from, backwards(walkways.fromSpawn(Spawn::b, land)[2]));
        ASSERT_TRUE(out);
        EXPECT_EQ(ground.getLandID(out->back()), Land::none);
    }
    EXPECT_EQ(gateOf(walkways, Land::home).front(), (Tile{31, 64})) << "where those go who find no way out";
}

TEST_F(Ground, CarsDriveOffAndComeBackAndPatientsReachThem) {
    const CarWays& cars = walkways.cars();
    for (int place = 1; place <= CarWays::places; ++place) {
        const TilePath &out = cars.out(place), &back = cars.back(place);
        ASSERT_TRUE(isWalk(out) && isWalk(back)) << place;
        // The car returns to the very tile it left, so it does not jump when the next drive
        // begins.
        EXPECT_EQ(out.front(), back.back()) << place;
        // The far ends of both drives lie off the ground, where no tile could be occupied.
        EXPECT_FALSE(ground.contains(out.back()) || ground.contains(back.front())) << place;
        for (const Land land : every_land) {
            const TilePath& walk = cars.walk(land, place);
            ASSERT_TRUE(isWalk(walk) && isGate(walk.front(), land)) << place << between(land, Land::none);
            // Patients stop within three rows of the parked car.
            EXPECT_LE(std::abs(walk.back().y - out.front().y), 3) << place;
        }
    }
}

// Whatever the player builds, and wherever the rules allow it: nobody is walled in.
TEST_F(Ground, PeopleWhoComeInReachTheWholeLand) {
    // A fixed seed gives the same buildings in each run, so a failure can be repeated.
    engine::Random random(1);
    for (const Land land : every_land) ground.unlockLand(land);
    // The first round checks the empty ground, the second adds the buildings to it.
    for (const int attempts : {0, 3000}) {
        for (int i = 0; i < attempts; ++i) {
            const int side = std::array{1, 2, 4, 8, 10}[random.between(0, 4)];
            // A side of 10 starting at 95 would reach 104, so isBlocked also has to turn down
            // footprints that run over the edge.
            const TileRect footprint = {{random.between(0, 95), random.between(0, 95)}, {side, side}};
            // A blocked attempt is dropped and not repeated, so fewer buildings than attempts may
            // stand.
            if (isBlocked(ground, footprint)) continue;
            // Marking the tiles at once lets the next attempt see this building.
            for (const Tile tile : footprint) ground.setObjectType(tile, TileType::room);
        }
        for (const Tile tile : ground.area()) {
            const Land land = ground.getLandID(tile);
            if (land == Land::none || !isWalkable(ground.getTileType(tile))) continue;
            // One gate is enough as a start: if it reaches every walkable tile of the land, none
            // of them is cut off.
            const Tile gate = walkways.fromSpawn(Spawn::a, land).front().back();
            EXPECT_TRUE(ground.findPath(gate, tile)) << tile.x << ", " << tile.y;
        }
    }
}

// One line in the log for what is missing; the rest is there.
TEST_F(Ground, AMapWithAGapStillServes) {
    const struct {
        const char* group;
        const char* object;
        const char* line;
    } cases[] = {
        {"land", "b2", "land 91 has no area \"b2\" on the map"},
        {"land", nullptr, "the map has no group \"land\""},
        {"block", nullptr, "the map has no group \"block\""},
    };
    for (const auto& [group, object, line] : cases) {
        // A copy for each case, so that the damage does not add up.
        engine::TileMap damaged = map;
        const auto found = std::ranges::find(damaged.groups, group, &engine::MapGroup::name);
        // With an object named only that one is taken out, otherwise the whole group goes.
        if (object) {
            std::erase_if(found->objects, [&](const engine::MapObject& one) { return one.name == object; });
        } else {
            damaged.groups.erase(found);
        }
        // Has to exist before layGround runs, to catch the lines it logs.
        const ErrorLines errors;
        layGround(ground, damaged);
        EXPECT_EQ(errors, std::vector<std::string>{line});
    }
    // The last case took away the group "block", and home has its floor all the same.
    EXPECT_EQ(ground.getTileType({20, 30}), TileType::floor);
}

TEST_F(Ground, AMissingWalkwayClosesOnlyTheWaysOverIt) {
    engine::TileMap damaged = map;
    const auto paths = std::ranges::find(damaged.groups, "path", &engine::MapGroup::name);
    std::erase_if(paths->objects, [](const engine::MapObject& one) { return one.name == "path_8"; });
    const Walkways rest(damaged);
    // One fault for the missing piece, however many lanes ran over it.
    EXPECT_EQ(rest.faults().size(), 1);
    // The lane keeps its place in the list but is empty, so whoever takes one must be ready for an
    // empty path.
    EXPECT_TRUE(rest.fromSpawn(Spawn::a, Land{91}).front().empty());
    EXPECT_TRUE(rest.between(Land{93}, Land{94}).front().empty());
    EXPECT_EQ(rest.fromSpawn(Spawn::a, Land::home), walkways.fromSpawn(Spawn::a, Land::home));

    // The iterator is still good: objects were erased inside the group, but no group was. Losing
    // all paths is again one fault, not one for each path.
    damaged.groups.erase(paths);
    EXPECT_EQ(Walkways(damaged).faults().size(), 1);
}

}  // namespace
