/*
 * Shows on the map how many patients wait in line for a room. Each call of follow() builds the
 * list of plates anew, by room slot: it takes over the sprite a room had before, makes one where
 * there was none, and at the end removes those that no room has claimed. A plate keeps its number
 * and its place between calls, so its text is written only when the number changes.
 */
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

constexpr int several = 3, many = 6;
constexpr const char* number = "number";
// On the screen, with its tip.
constexpr float height = 28;
constexpr Color calm_rim{67, 64, 94, 255}, warm_rim{185, 44, 52, 255};

// What its tip points at: the door, or the desk. Where faces are in the way, it moves along the wall.
std::array<Point, 8> placesFor(const hospital::Room& room, float width) {
    constexpr float door = 24, over_heads = 62;
    const bool is_desk = room.type == desk_room;
    const TileRect& ground = room.footprint;
    // For a room the middle lies between the two tiles at its door, for a desk between its first
    // and last tile: with 3 by 2 tiles these are at 0,0 and 2,1.
    const Tile one = is_desk ? Tile{} : room.inside,
               other = is_desk ? ground.size - Tile{1, 1} : room.outside;
    const Point middle = (middleOf(ground.start + one, width) + middleOf(ground.start + other, width)) * 0.5f;
    // Two tiles of the wall, away from whoever stands in line first.
    const bool runs_up = room.door == Side::left || room.door == Side::right;
    const Point along = runs_up ? Point{32, 16} : Point{-32, 16};
    const Point over = middle + Point{0, door};
    // A plate keeps an index into this list from one frame to the next, so the order must not
    // depend on anything that changes. The first place also decides whether the room is in view.
    return {{over, over + along, over - along, over + along * 1.5f, over - along * 1.5f,
             middle + Point{0, over_heads}, middle + along + Point{0, over_heads},
             middle - along + Point{0, over_heads}}};
}

}  // namespace

LinePlates::~LinePlates() {
    for (const Plate& plate : plates_) {
        if (plate.node) plate.node->remove();
    }
}

void LinePlates::follow(const hospital::Hospital& hospital, const MapView& view) {
    std::vector<Plate> before = std::exchange(plates_, {});
    // Divided by the map's scale, the height stays the same on the screen: at a scale of 0.5 it is
    // 56 on the map, drawn as 28.
    const float high = height / map_->scaleX();
    const std::size_t fewest = view.isFar() ? many : several;
    for (const hospital::Room& room : hospital.rooms) {
        const std::size_t waiting = room.patients_in_line.size();
        if (waiting < fewest || !room.isAvailable()) continue;
        const auto places = placesFor(room, map_->size().width);
        if (!view.shows(places.front())) continue;
        if (plates_.size() <= room.id.slot) plates_.resize(room.id.slot + 1);
        Plate& plate = plates_[room.id.slot];
        // This leaves an empty plate behind, or the loop at the end would remove a sprite still in
        // use.
        if (room.id.slot < before.size()) plate = std::exchange(before[room.id.slot], {});
        if (!plate.node) {
            auto& made = map_->add<Sprite>("img/line_" + std::to_string(room.type) + ".png");
            made.setName("line_plate");
            made.setAnchor({0.5f, 0});
            made.setZ(over_map::sign);
            auto& words = made.add<Label>("", TextStyle{.size = 18, .outline = 2});
            words.setName(number);
            words.setPosition({made.size().width * 0.66f, made.size().height * 0.62f});
            plate.node = made;
        }
        plate.node->setScale(high / plate.node->size().height);
        const float wide = plate.node->size().width * plate.node->scaleX();
        // A new number is read anyway: it may stand at a better place.
        if (plate.shows != waiting) plate.stands = -1;
        plate.stands = InSight::getInstance().stand(plate.stands, {-wide / 2, 0, wide, high}, places);
        plate.node->setVisible(plate.stands >= 0);
        if (plate.stands >= 0) plate.node->setPosition(places[static_cast<std::size_t>(plate.stands)]);
        // A new plate shows 0 while at least three wait, so it gets its text on the first pass.
        if (std::exchange(plate.shows, waiting) == waiting) continue;
        auto& words = static_cast<Label&>(*plate.node->find(number));
        TextStyle style = words.style();
        style.outlineColor = waiting >= many ? warm_rim : calm_rim;
        words.setStyle(style);
        words.setText(std::to_string(waiting));
    }
    for (const Plate& gone : before) {
        if (gone.node) gone.node->remove();
    }
}
