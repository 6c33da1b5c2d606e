/*
 * Draws what is left of somebody's way as a rimmed line on the map, with a moving mark at each
 * end. show() first decides whether there is a way worth showing, then cornersOf() turns its tiles
 * into as few points as possible, and lines and marks all hang under one node. So a single
 * remove() takes everything away, whether it comes from the next show(), the destructor or the
 * timer.
 */
#include "app/people/way_line.h"

#include <optional>
#include <utility>
#include <vector>

#include "app/map/map_view.h"
#include "app/people/role.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/sprite.h"

using namespace engine;
using hospital::Doing;

namespace {

// On the ground, under everything that stands on it.
constexpr int line_z = 1, marks_z = 2;
constexpr Color yellow{255, 214, 64, 255}, rim{201, 134, 46, 255};
constexpr float width = 3, rim_width = 6;
constexpr double frame_seconds = 1.0 / 24;

bool hasAnAim(const hospital::Person& person) {
    return person.doing == Doing::to_room || (person.isPatient() && person.doing == Doing::arriving);
}

// The corners alone: a straight piece is one line.
std::vector<Point> cornersOf(const hospital::Walker& walker, float map_width, std::optional<Point> feet) {
    // Begins with the tile underfoot and goes on from walker.next, so what has already been walked
    // isn't drawn.
    std::vector<Tile> tiles{walker.tile};
    for (std::size_t next = walker.next; next < walker.way.size(); ++next) {
        const Tile tile = walker.way[next];
        const std::size_t count = tiles.size();
        if (tile == tiles.back()) continue;
        // Two equal steps in a row need no corner: after (1,1) and (2,1) comes (3,1), both steps
        // are (1,0), so (2,1) is dropped.
        if (count > 1 && tile - tiles[count - 1] == tiles[count - 1] - tiles[count - 2]) tiles.pop_back();
        tiles.push_back(tile);
    }
    std::vector<Point> corners;
    if (feet) corners.push_back(*feet);
    for (const Tile tile : tiles) corners.push_back(middleOf(tile, map_width));
    return corners;
}

void mark(Node& line, Point place, const char* sheet, const char* frames) {
    auto& sprite = line.add<Sprite>();
    sprite.setPosition(place);
    sprite.setZ(marks_z);
    sprite.run(repeatForever(animate(Frames(sheet, frames), frame_seconds)));
}

}  // namespace

WayLine::~WayLine() {
    if (line_) line_->remove();
}

void WayLine::show(const hospital::Person& person) {
    if (line_) line_->remove();
    // The old line is gone by now, so asking about somebody without a way still clears the map.
    if (!map_ || person.walker.floor || !person.walker.hasWay() || !hasAnAim(person)) return;
    const std::vector<Point> corners = cornersOf(person.walker, map_->size().width, seenAt(*map_, person.id));
    auto& line = map_->add<Node>();
    line_ = line;
    line.setZ(line_z);
    // The whole rim is laid before any yellow, so no piece's rim cuts across its neighbour at a
    // corner. Of the rim (6 - 3) / 2 = 1.5 shows on each side.
    for (const auto& [thickness, color] : {std::pair{rim_width, rim}, {width, yellow}}) {
        for (std::size_t i = 1; i < corners.size(); ++i)
            line.add<Line>(corners[i - 1], corners[i], thickness, color);
    }
    mark(line, corners.front(), "effect/pathing_start", "pathing_start");
    mark(line, corners.back(), "effect/pathing_over", "pathing_over");
    line.run(sequence(wait(2), removeNode()));
}
