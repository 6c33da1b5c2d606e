#pragma once

#include <map>
#include <string>
#include <vector>

#include "framework/session.h"

// How a room type is furnished: what the recipe of its art tells the game (docs/art.md).
struct RoomPlan {
    struct Piece {
        // Of the room's sheet. One that moves has more of them, numbered behind this name.
        std::string frame;
        // Among the people in the room, who take the number of their tile.
        int order = 0;
        int frames = 0;
        int tag = 0;
        // Its number among what takes part in a treatment, or 0.
        int cure = 0;
        // Whether it is seen while nothing happens.
        bool rest = true;
    };

    int tiles = 0;
    // Of the walls that every new room has.
    std::string colour;
    std::string sheet;
    std::vector<Piece> pieces;

    bool hasWalls() const { return tiles > 4; }
};

class RoomPlans : public SessionModule<RoomPlans> {
 public:
    RoomPlans();
    // Null for a type that nobody has furnished.
    const RoomPlan* find(int room_type) const;

 private:
    std::map<int, RoomPlan> plans_;
};
