#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "data/map/tiles.h"

// A small ground as drawn: the top row has the highest y. A point is free floor, a space no floor, and
// # a room, = a walkway, ~ litter; every other letter marks free floor for the test.
struct DrawnGround {
    explicit DrawnGround(const std::vector<std::string_view>& rows) {
        const int height = static_cast<int>(rows.size()), width = static_cast<int>(rows.front().size());
        ground.layTiles({width, height});
        ground.initLandInfo(Land::home, {{0, 0}, {width, height}});
        ground.unlockLand(Land::home);
        for (const Tile tile : ground.area()) put(tile, rows[height - 1 - tile.y][tile.x]);
    }

    Tiles ground;
    std::map<char, TilePath> marks;

 private:
    void put(Tile tile, char sign) {
        if (sign == ' ') {
            ground.initTrimLand({tile, {1, 1}});
        } else if (sign == '#') {
            ground.setObjectType(tile, TileType::room);
        } else if (sign == '=') {
            ground.setObjectType(tile, TileType::walkway);
        } else if (sign == '~') {
            ground.setObjectType(tile, TileType::litter);
        } else {
            marks[sign].push_back(tile);
        }
    }
};
