/*
 * Works out where a room's door can be: which tiles lie before it on each side, and whether the
 * ground there is free. doorwayOf turns a side into tiles, on the basis of openingOf and at, and
 * the functions after it test those tiles on the map. Receptions follow rules of their own, with a
 * fixed opening and one side chosen by preference.
 */
#include "data/map/doorways.h"

#include <algorithm>

#include "data/map/placement.h"
#include "data/map/tiles.h"
#include "data/rooms.h"

namespace {

// Each letter is also the value of its Side, so the conversions are mere casts.
constexpr std::string_view letters = "frlb";

// Which tiles of a side are the way in: where people enter, and the stretch that stays free before it. They
// count along the side from the room's first tile.
struct Opening {
    int enter, from, width;
};

Opening openingOf(int room_type, Side side) {
    // A desk's stretch is tiles 1 and 2 of the side; people enter at 1 in front and at 2
    // elsewhere.
    if (isReception(room_type)) return {side == Side::front ? 1 : 2, 1, 2};
    const RoomTypeRow* room = RoomTypeRow::get(room_type);
    if (!room) return {};
    const int middle = side == Side::front  ? room->f
                       : side == Side::left ? room->l
                       : side == Side::back ? room->b
                                            : room->r;
    return {middle, middle - 1, 3};
}

// A tile of a side, counted from the room's own (0, 0): so many along it, and so many out from the wall.
Tile at(Side side, Tile size, int along, int out) {
    // Front and right lie at x = 0 and y = 0, so outwards is negative there. For a room of 4 by 3,
    // one step out at the back is x = 4, and on the left y = 3; `out` 0 is the room's own edge.
    switch (side) {
        case Side::front:
            return {-out, along};
        case Side::right:
            return {along, -out};
        case Side::left:
            return {along, size.y - 1 + out};
        case Side::back:
            return {size.x - 1 + out, along};
        case Side::none:
            break;
    }
    return {};
}

// Litter can be swept, and neighbours share what lies before their doors.
bool isOpen(const Tiles& ground, TileRect front) {
    for (const Tile tile : front) {
        if (!isOpenFloor(ground.getTileType(tile))) return false;
    }
    return true;
}

}  // namespace

Side sideOf(std::string_view letter) {
    return letter.size() == 1 && letters.find(letter[0]) != letters.npos ? static_cast<Side>(letter[0])
                                                                         : Side::none;
}

std::string letterOf(Side side) {
    return side == Side::none ? "" : std::string(1, static_cast<char>(side));
}

Doorway doorwayOf(int room_type, TileRect footprint, Side side) {
    const Opening opening = openingOf(room_type, side);
    const Tile outside = at(side, footprint.size, opening.enter, 1);
    const Tile one = at(side, footprint.size, opening.from, 1);
    const Tile other = at(side, footprint.size, opening.from + opening.width - 1, 2);
    // The stretch is two tiles deep. Outwards may run backwards, so the corners are sorted: in
    // front, {-1, 0} and {-2, 2} become a start of {-2, 0} and a size of 2 by 3.
    const Tile first{std::min(one.x, other.x), std::min(one.y, other.y)};
    const Tile last{std::max(one.x, other.x), std::max(one.y, other.y)};
    // `enter` and `front` are places on the map, `inside` and `outside` count from the room's
    // first tile.
    return {.enter = footprint.start + outside,
            .inside = at(side, footprint.size, opening.enter, 0),
            .outside = outside,
            .front = {footprint.start + first, last - first + Tile{1, 1}}};
}

std::vector<Side> availableSides(const Tiles& ground, int room_type, TileRect footprint) {
    std::vector<Side> sides;
    for (const Side side : {Side::left, Side::back, Side::right, Side::front}) {
        if (isOpen(ground, doorwayOf(room_type, footprint, side).front)) sides.push_back(side);
    }
    return sides;
}

Side receptionSide(const Tiles& ground, TileRect footprint) {
    // In order of preference. Any side with two free rows goes before every side with just one.
    constexpr Side sides[] = {Side::front, Side::right, Side::left, Side::back};
    for (const Side side : sides) {
        if (isFloor(ground, doorwayOf(desk_room, footprint, side).front)) return side;
    }
    // In a narrow place the people before it have one row.
    for (const Side side : sides) {
        const Tile one = at(side, footprint.size, 1, 1), other = at(side, footprint.size, 2, 1);
        if (isFloor(ground, {footprint.start + one, other - one + Tile{1, 1}})) return side;
    }
    return Side::none;
}

std::vector<Side> doorSides(const Tiles& ground, int room_type, TileRect footprint) {
    // One entry without a side means that it needs no door; an empty list means that no side will
    // do.
    if (room_type == rescuer_room) return {Side::none};
    if (!isReception(room_type)) return availableSides(ground, room_type, footprint);
    const Side side = receptionSide(ground, footprint);
    return side == Side::none ? std::vector<Side>() : std::vector{side};
}

Side visitedReceptionSide(const Tiles& ground, TileRect footprint) {
    for (const Side side : {Side::front, Side::right, Side::left, Side::back}) {
        // Only the tile where people enter is tested, so a side still counts when the rest of its
        // stretch is taken.
        const TileType type = ground.getTileType(doorwayOf(desk_room, footprint, side).enter);
        if (type == TileType::floor || type == TileType::door_front) return side;
    }
    return Side::none;
}
