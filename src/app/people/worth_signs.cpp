#include "app/people/worth_signs.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "app/life/on_show.h"
#include "app/map/heights.h"
#include "app/map/map_view.h"
#include "app/progress/better_rooms.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr float icon_size = 20;

Node& write(Node& signs, Point place, const LearnedMore& more) {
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
    return sign;
}

Point middleOf(const hospital::Room& room, float map_width) {
    const TileRect& ground = room.footprint;
    const Point near = middleOf(ground.start, map_width),
                far = middleOf(ground.start + ground.size - Tile{1, 1}, map_width);
    return (near + far) * 0.5f;
}

}  // namespace

WorthSigns::~WorthSigns() {
    if (signs_) signs_->remove();
}

void WorthSigns::follow(const hospital::Hospital& hospital, hospital::Id carried) {
    // What is told when somebody is picked up stays until it is put down.
    if (carried == carried_ || !map_) return;
    carried_ = carried;
    if (signs_) signs_->remove();
    if (!carried) return;
    auto& signs = map_->add<Node>();
    signs.setName("worth_signs");
    signs.setZ(over_map::sign);
    signs_ = signs;
    for (const auto& [room_id, more] : moreElsewhere(carried)) {
        const hospital::Room* const room = hospital.rooms.find(room_id);
        if (room && room->isAvailable()) write(signs, middleOf(*room, map_->size().width), more);
    }
}

void WorthSigns::tell(hospital::Id improved) {
    constexpr double stays = 15;
    const auto* const hospital = OnShow::getInstance().own();
    const hospital::Room* const room = hospital ? hospital->rooms.find(improved) : nullptr;
    const LearnedMore more = broughtByLevel(improved);
    if (!room || !map_ || !more) return;
    Node& sign = write(*map_, middleOf(*room, map_->size().width), more);
    sign.setZ(over_map::sign);
    sign.setOpacityPassedOn(true);
    sign.setScale(0.5f);
    sign.run(sequence(scaleTo(0.4, 1.2f).eased(Ease::backOut), wait(stays), fadeOut(0.5), removeNode()));
}
