#include "app/people/line_plates.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "app/map/heights.h"
#include "data/rooms.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr int several = 3;
constexpr const char* number = "number";
// On the screen.
constexpr float height = 19;
// On the glass of a far door, below the faces behind it; over a near one, above the heads before it and
// beside those in the room.
constexpr float on_far_door = 30, over_near_door = 76, aside = 14;
// Over the far end of a desk, where no head is.
constexpr Point over_desk{42, 42};

struct Paper {
    int from;
    const char* picture;
    Color words;
};
constexpr std::array<Paper, 3> papers = {{{6, "img/line_longest.png", {255, 255, 255, 255}},
                                          {4, "img/line_long.png", {67, 64, 94, 255}},
                                          {0, "img/line_short.png", {67, 64, 94, 255}}}};

Point placeOf(const hospital::Room& room, float width) {
    const TileRect& ground = room.footprint;
    if (room.type == desk_room) {
        const Point near = middleOf(ground.start, width),
                    far = middleOf(ground.start + ground.size - Tile{1, 1}, width);
        const float side = room.door == Side::right ? -1 : 1;
        return (near + far) * 0.5f + Point{side * over_desk.x, over_desk.y};
    }
    const Point inside = middleOf(ground.start + room.inside, width),
                outside = middleOf(ground.start + room.outside, width);
    const Point door = (inside + outside) * 0.5f;
    if (room.door == Side::back || room.door == Side::left) return door + Point{0, on_far_door};
    return door + Point{outside.x < inside.x ? -aside : aside, over_near_door};
}

}  // namespace

LinePlates::~LinePlates() {
    for (const Plate& plate : plates_) {
        if (plate.node) plate.node->remove();
    }
}

void LinePlates::follow(const hospital::Hospital& hospital, const MapView& view) {
    std::vector<Plate> before = std::exchange(plates_, {});
    std::vector<Point> taken;
    const float high = height / map_->scaleX();
    for (const hospital::Room& room : hospital.rooms) {
        const int waiting = static_cast<int>(room.patients_in_line.size());
        Point place = placeOf(room, map_->size().width);
        if (waiting < several || !room.isAvailable() || !view.shows(place)) continue;
        if (plates_.size() <= room.id.slot) plates_.resize(room.id.slot + 1);
        Plate& plate = plates_[room.id.slot];
        if (room.id.slot < before.size()) plate = std::exchange(before[room.id.slot], {});
        if (!plate.node) {
            auto& made = map_->add<Sprite>(papers.back().picture);
            made.setName("line_plate");
            made.setZ(over_map::sign);
            auto& words = made.add<Label>("", TextStyle{.size = 16});
            words.setName(number);
            words.setPosition({made.size().width * 0.66f, made.size().height / 2});
            plate.node = made;
        }
        plate.node->setScale(high / plate.node->size().height);
        const float wide = plate.node->size().width * plate.node->scaleX();
        // Doors may be close together: each number is read.
        while (std::ranges::any_of(taken, [&](Point other) {
            return std::abs(place.x - other.x) < wide && std::abs(place.y - other.y) < high;
        }))
            place.y += high / 2;
        taken.push_back(place);
        plate.node->setPosition(place);
        if (std::exchange(plate.shows, waiting) == waiting) continue;
        const Paper& paper =
            *std::ranges::find_if(papers, [&](const Paper& one) { return waiting >= one.from; });
        plate.node->setImage(paper.picture);
        auto& words = static_cast<Label&>(*plate.node->find(number));
        words.setText(std::to_string(waiting));
        words.setColor(paper.words);
    }
    for (const Plate& gone : before) {
        if (gone.node) gone.node->remove();
    }
}
