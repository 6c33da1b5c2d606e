#include "app/people/elbow_room.h"

#include <algorithm>
#include <cmath>

#include "app/map/map_view.h"
#include "app/people/poses.h"
#include "data/map/tiles.h"

using engine::Point;
using hospital::Hospital;
using hospital::Person;

namespace {

// Those who stand next to each other in a line are this far apart, and one sees all of their faces.
constexpr float wide = 40, high = 44;
float squaredDistance(Point one, Point other) {
    const float x = (one.x - other.x) / wide, y = (one.y - other.y) / high;
    return x * x + y * y;
}

// The nearest first.
const std::vector<Point>& steps() {
    static const std::vector<Point> all = [] {
        constexpr int step = 8, far = 96;
        std::vector<Point> found;
        for (int x = -far; x <= far; x += step) {
            for (int y = -far; y <= far; y += step) {
                const Point aside{static_cast<float>(x), static_cast<float>(y)};
                if (std::hypot(aside.x, aside.y) <= far) found.push_back(aside);
            }
        }
        std::ranges::stable_sort(found, {}, [](Point aside) { return std::hypot(aside.x, aside.y); });
        return found;
    }();
    return all;
}

Tile tileBeside(Tile tile, Point aside) {
    const float x = aside.x / 32, y = aside.y / 16;
    return tile +
           Tile{static_cast<int>(std::floor(y + x + 0.5f)), static_cast<int>(std::floor(y - x + 0.5f))};
}

// Behind a room one sees nobody well.
bool isOpen(const Tiles& ground, Tile tile) {
    return isWalkable(ground.getTileType(tile)) && ground.getTileType(tile - Tile{1, 1}) != TileType::room &&
           ground.getTileType(tile - Tile{2, 2}) != TileType::room;
}

}  // namespace

bool ElbowRoom::stands(const Hospital& hospital, const Person& person) {
    return !person.walker.moving && !person.walker.floor && person.doing != hospital::Doing::flying &&
           !seatOf(hospital, person);
}

void ElbowRoom::follow(const Hospital& hospital, float width) {
    std::erase_if(spots_, [&](const Spot& spot) {
        const Person* const person = hospital.people.find(spot.who);
        return !person || person->walker.tile != spot.tile || !stands(hospital, *person);
    });
    kept_free_.clear();
    const auto keepFree = [&](Point place) {
        kept_free_.push_back(place);
        kept_free_.push_back(place + Point{0, high});
    };
    for (const hospital::Room& room : hospital.rooms) {
        if (room.type != desk_room) continue;
        keepFree(middleOf(room.enter, width));
        for (const hospital::Id id : room.memberIds) {
            const Person* const member = hospital.people.find(id);
            if (member && member->walker.floor == room.id)
                keepFree(middleOf(room.footprint.start + member->walker.tile, width));
        }
    }
}

Point ElbowRoom::find(const Hospital& hospital, const Person& person, Point wanted) {
    // At a desk, or in the player's hand.
    if (person.doing == hospital::Doing::in_care || person.doing == hospital::Doing::in_hand) return {};
    const auto known = std::ranges::find(spots_, person.id, &Spot::who);
    if (known != spots_.end()) return known->aside;

    const Tile tile = person.walker.tile;
    const bool is_open = isOpen(hospital.ground, tile);
    Point best;
    float most = -1;
    for (const Point aside : steps()) {
        const Tile there = tileBeside(tile, aside);
        if (there != tile && is_open && !isOpen(hospital.ground, there)) continue;
        const Point place = wanted + aside;
        float room = 1;
        for (const Spot& spot : spots_) room = std::min(room, squaredDistance(place, spot.place));
        for (const Point other : kept_free_) room = std::min(room, squaredDistance(place, other));
        if (room <= most) continue;
        best = aside;
        most = room;
        if (room >= 1) break;
    }
    spots_.push_back({person.id, tile, best, wanted + best});
    return best;
}
