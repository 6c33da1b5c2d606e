#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/rooms/view/room_layer.h"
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
        // The level that brings a better one, with "noble_" before its frames' names, or 0.
        int noble_from = 0;
    };

    int tiles = 0;
    // Of the walls that every new room has.
    std::string colour;
    std::string sheet;
    std::vector<Piece> pieces;

    bool hasWalls() const { return tiles > 4; }
};

// What a room gains with its levels, and where that is: on the far walls, over their doors, over the windows
// and the floor, on the near walls, on their corners, or on a desk. The last two mark what is new with a
// level.
struct RoomFinery {
    enum Place { far, over_doors, inside, near, corners, on_desk, news, desk_news };

    std::string frame;
    int place = far;
    // Drawn in white, for the room's own colour.
    bool dyed = false;
    // The levels that show it.
    int first = 0, last = 0;
    // 0 for all rooms; else each type of room has one of three kinds.
    int kind = 0;
};

class RoomPlans : public SessionModule<RoomPlans> {
 public:
    RoomPlans();
    // Null for a type that nobody has furnished.
    const RoomPlan* find(int room_type) const;
    // What a room of this level, colour and type shows there, in the order of drawing.
    std::vector<RoomLayer::Frame> finery(RoomFinery::Place place, int level, const std::string& colour = {},
                                         int room_type = 0) const;
    // Marks all that is new since an earlier level, in a room or on a desk.
    std::vector<RoomLayer::Frame> news(bool on_desk, int before, int level) const;
    // White for one that nobody knows.
    engine::Color colour(const std::string& name) const;

 private:
    std::map<int, RoomPlan> plans_;
    std::map<std::string, engine::Color> colours_;
    std::vector<RoomFinery> finery_;
};
