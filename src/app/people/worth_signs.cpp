#include "app/people/worth_signs.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>

#include "app/map/heights.h"
#include "app/map/map_view.h"
#include "app/progress/better_rooms.h"
#include "data/utils.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr float icon_size = 20;

void write(Node& signs, Point place, const LearnedMore& more) {
    constexpr Color better{150, 240, 140, 255}, worse{255, 150, 140, 255}, same{225, 225, 235, 255};
    const std::string number = formatNumber(std::llround(more.experience));
    const Color color = !more ? same : more.experience > 0 ? better : worse;
    auto& sign = signs.add<Node>();
    sign.setPosition(place);
    auto& label = sign.add<Label>(more && more.experience > 0 ? "+" + number : number,
                                  TextStyle{.size = more ? 22.f : 17.f, .color = color, .outline = 3});
    label.setPosition({icon_size / 2, 0});
    auto& icon = sign.add<Sprite>("img/exp_3832.png");
    icon.setScale(icon_size / std::max(icon.size().height, 1.f));
    icon.setPosition({-label.size().width / 2 - 4, 0});
}

}  // namespace

WorthSigns::~WorthSigns() {
    if (signs_) signs_->remove();
}

void WorthSigns::follow(const hospital::Hospital& hospital) {
    hospital::Id id;
    for (const hospital::Person& person : hospital.people) {
        if (person.doing == hospital::Doing::in_hand) id = person.id;
    }
    // What is told when somebody is picked up stays until it is put down.
    if (id == carried_ || !map_) return;
    carried_ = id;
    if (signs_) signs_->remove();
    const auto elsewhere = id ? moreElsewhere(id) : std::map<hospital::Id, LearnedMore>();
    // Where it makes no difference, there is nothing to tell.
    if (std::ranges::none_of(elsewhere, [](const auto& one) { return bool(one.second); })) return;
    auto& signs = map_->add<Node>();
    signs.setName("worth_signs");
    signs.setZ(over_map::sign);
    signs_ = signs;
    const float width = map_->size().width;
    for (const auto& [room_id, more] : elsewhere) {
        const hospital::Room* const room = hospital.rooms.find(room_id);
        if (!room || !room->isAvailable()) continue;
        const TileRect& ground = room->footprint;
        const Point near = middleOf(ground.start, width),
                    far = middleOf(ground.start + ground.size - Tile{1, 1}, width);
        write(signs, (near + far) * 0.5f, more);
    }
}
