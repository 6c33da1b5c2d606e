/*
 * Checks path finding on the real map. The fixture loads the data tables, lays the ground from the
 * map file and hands the same map, with a seeded random source, to the path finder. The tests then
 * ask for routes between lands, from a birth point, out of the hospital and to the dormitories,
 * and follow them tile by tile. Ground and path finder are shared instances, so the constructor
 * sets them up again for each test.
 */
#include "app/map/path_manager.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <set>

#include "data/map/ground.h"
#include "data/rooms.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/tilemap.h"
#include "log_lines.h"

namespace {

// On the hospital's own map.
class Paths : public testing::Test {
 protected:
    Paths() {
        loadTables(GAME_RESOURCES "/data");
        const auto map =
            engine::readTileMap(*engine::readFile(GAME_RESOURCES "/map/main.tmx"), "main.tmx").value();
        layGround(tiles::getInstance(), map);
        paths.Init(map, random);
    }

    engine::Random random{1};
    GameSession session;
    PathManager& paths = PathManager::getInstance();
};

// A tile in each land, away from its gates.
const std::map<Land, Tile> rooms = {{Land::home, {20, 25}}, {Land{91}, {18, 8}},  {Land{92}, {88, 52}},
                                    {Land{93}, {18, 92}},   {Land{94}, {88, 92}}, {Land{95}, {88, 28}}};

// A path passes only if each step moves one tile along one axis, which rules out diagonals and
// repeated tiles. It has to leave out its start: from {20, 25} the first tile may be {21, 25}, but
// not {20, 25}. An empty path passes only where both ends are the same tile.
bool leads(Tile from, const std::optional<TilePath>& path, Tile to) {
    if (!path) return false;
    for (const Tile next : *path) {
        if (std::abs(next.x - from.x) + std::abs(next.y - from.y) != 1) return false;
        from = next;
    }
    return from == to;
}

TEST_F(Paths, LeadFromEveryLandToEveryOtherStepByStep) {
    for (const auto& [land, from] : rooms) {
        for (const auto& [other, to] : rooms) {
            for (int draw = 0; draw < 8; ++draw)
                EXPECT_TRUE(leads(from, paths.FindPath(from, to), to))
                    << static_cast<int>(land) << " to " << static_cast<int>(other);
        }
    }
}

TEST_F(Paths, SpreadOverTheFourLanes) {
    std::set<int> columns;
    for (int draw = 0; draw < 64; ++draw) {
        const TilePath lane = paths.GetPathBornToLand(Spawn::a, Land::home);
        columns.insert(lane.front().x);
        EXPECT_EQ(paths.GetPathBornToLand(Spawn::g, Land{91}).front(), (Tile{12, 45}));
    }
    // The seed is fixed, so the outcome repeats. If the four lanes are equally likely, 64 draws
    // miss one of them with a chance of about 4 in 100 million.
    EXPECT_EQ(columns, (std::set{2, 3, 4, 5}));
}

TEST_F(Paths, LeadOutOfTheHospitalAndToTheDormitories) {
    const Tile doors[] = {{104, 22}, {104, 38}, {104, 54}};
    for (const auto& [land, from] : rooms) {
        for (int draw = 0; draw < 16; ++draw) {
            const auto out = paths.PatientLeave(from);
            ASSERT_TRUE(out);
            // The way out is not known beforehand, so the path's own last tile is the goal: this
            // line checks only that the steps join up, the next one where they end.
            EXPECT_TRUE(leads(from, out, out->back()));
            EXPECT_EQ(tiles::getInstance().getLandID(out->back()), Land::none);
        }
        for (int dormitory = 1; dormitory <= 3; ++dormitory) {
            const Tile door = doors[dormitory - 1];
            EXPECT_TRUE(leads(from, paths.staffRelax(from, dormitory), door));
            const TilePath back = paths.getPathDormToLand(land, dormitory);
            // The first tile is skipped because leads() wants the first step to be one tile away
            // from the door.
            EXPECT_TRUE(leads(door, TilePath(back.begin() + 1, back.end()), back.back()));
            EXPECT_EQ(tiles::getInstance().getLandID(back.back()), land);
        }
    }
    EXPECT_EQ(paths.GetLandGate(Land::home).front(), (Tile{31, 64})) << "where those go who find no way out";
}

TEST_F(Paths, SayWhichEndLiesInNoLand) {
    const Tile room = rooms.at(Land::home), street = {10, 10};
    const struct {
        Tile from, to;
        const char* line;
    } cases[] = {
        {street, room,
         "ERROR: FromID   PathManager:FindPath() wrong parameters start x: 10 y: 10  end x: 20 y: 25"},
        {room, street,
         "ERROR: ToID   PathManager:FindPath() wrong parameters start x: 20 y: 25  end x: 10 y: 10"},
        {street,
         {-1, 0},
         "ERROR:   PathManager:FindPath() wrong parameters start x: 10 y: 10  end x: -1 y: 0"},
    };
    for (const auto& [from, to, line] : cases) {
        // Made anew in each round, so that a case is compared with its own line alone.
        const ErrorLines errors;
        EXPECT_FALSE(paths.FindPath(from, to));
        EXPECT_EQ(errors, std::vector<std::string>{line});
    }
    // Starting on the street fails silently in both calls; only the dormitory number 4, beyond the
    // three that exist here, leaves a line.
    const ErrorLines errors;
    EXPECT_FALSE(paths.PatientLeave(street));
    EXPECT_FALSE(paths.staffRelax(street, 1));
    EXPECT_TRUE(errors.empty());
    EXPECT_FALSE(paths.staffRelax(room, 4));
    EXPECT_EQ(errors.size(), 1);
}

}  // namespace
