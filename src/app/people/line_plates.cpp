#include "app/people/line_plates.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "app/map/heights.h"
#include "app/views/in_sight.h"
#include "data/rooms.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr int several = 3;
constexpr const char* number = "number";
// On the screen.
constexpr float height = 19;
// From the ground in a door, or from the middle of a desk, towards its free end: on the glass, beside the
// heads there, or over them.
constexpr std::array<Point, 9> around = {
    {{0, 30}, {44, 42}, {0, 76}, {-44, 42}, {44, 66}, {0, 98}, {-44, 66}, {44, 90}, {-44, 90}}};

struct Paper {
    int from;
    const char* picture;
    Color words;
};
constexpr std::array<Paper, 3> papers = {{{6, "img/line_longest.png", {255, 255, 255, 255}},
                                          {4, "img/line_long.png", {67, 64, 94, 255}},
                                          {0, "img/line_short.png", {67, 64, 94, 255}}}};

Point doorOf(const hospital::Room& room, float width) {
    const TileRect& ground = room.footprint;
    const bool is_desk = room.type == desk_room;
    const Tile one = is_desk ? Tile{} : room.inside,
               other = is_desk ? ground.size - Tile{1, 1} : room.outside;
    return (middleOf(ground.start + one, width) + middleOf(ground.start + other, width)) * 0.5f;
}

}  // namespace

LinePlates::~LinePlates() {
    for (const Plate& plate : plates_) {
        if (plate.node) plate.node->remove();
    }
}

void LinePlates::follow(const hospital::Hospital& hospital, const MapView& view) {
    std::vector<Plate> before = std::exchange(plates_, {});
    const float high = height / map_->scaleX();
    for (const hospital::Room& room : hospital.rooms) {
        const int waiting = static_cast<int>(room.patients_in_line.size());
        const Point door = doorOf(room, map_->size().width);
        if (waiting < several || !room.isAvailable() || !view.shows(door)) continue;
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
        std::array<Point, around.size()> places = around;
        const float side = room.door == Side::right ? -1 : 1;
        for (Point& place : places) place = door + Point{side * place.x, place.y};
        // A new number is read anyway: it may stand at a better place.
        if (plate.shows != waiting) plate.stands = -1;
        plate.stands = InSight::getInstance().stand(plate.stands, {-wide / 2, -high / 2, wide, high}, places);
        plate.node->setVisible(plate.stands >= 0);
        if (plate.stands >= 0) plate.node->setPosition(places[static_cast<std::size_t>(plate.stands)]);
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
