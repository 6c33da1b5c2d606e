/*
 * Draws one parking place from a car sprite, a cone and a time label, and turns a path of tiles
 * into one sequence of moves for the sprite. The node itself stays on its place while the sprite
 * drives, so tile positions are converted to offsets from the node. Driving changes the flip and
 * the depth; showCar stops the drive and puts both back for a parked car.
 */
#include "app/vehicles/car_item.h"

#include <utility>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/map/daylight.h"
#include "app/map/tile_mgr.h"
#include "app/things/money_pop.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/widgets/tap.h"

using namespace engine;

namespace {

constexpr double tile_seconds = 0.05;
constexpr int driving = 1;
constexpr int on_road_z = 0;
constexpr int busy_editing = 630507;
// Its wheels are so far below the middle of its picture.
constexpr float ground = 12;

}  // namespace

CarItem::CarItem(int z)
    : z_(z),
      car_(add<Sprite>()),
      cone_(add<Sprite>("vehicles/vehicles_cone.png")),
      time_(cone_.add<Label>()) {
    car_.setVisible(false);
    car_.setSwallowsTouches(false);
    onTap(car_, [] {
        if (!app().isMyCity) return;
        app().isModify ? toast(busy_editing) : openWindow(DialogId::car_park);
    });
    setZ(z);
    Daylight::getInstance().fallsOn(car_);
    cone_.setVisible(false);
    time_.setStyle({.size = 18, .color = {255, 255, 255, 255}, .outline = 2.5f});
    time_.setPosition({cone_.size().width / 2, cone_.size().height + 12});
}

void CarItem::showCar(int car) {
    // A drive still under way would go on moving the sprite after it is put on its place.
    car_.stop(driving);
    car_.setVisible(car != 0);
    if (!car) return;
    car_.setImage("vehicles/vehicle_" + std::to_string(car) + ".png");
    car_.setFlipped(false);
    setZ(z_);
    car_.setPosition({0, ground});
}

Point CarItem::placeOf(Tile tile) const {
    // The sprite is a child of this node, so the node's own position is taken off. Adding `ground`
    // lifts the picture until its wheels touch the tile, just as when it is parked.
    return TileMgr::getInstance().tileToPixel(tile) - position() + Point{0, ground};
}

void CarItem::drive(const TilePath& path, std::function<void()> arrived) {
    std::vector<Action> legs;
    car_.setPosition(placeOf(path.front()));
    // Joins tiles in a straight line into one leg. For (5,3), (5,4), (5,5), (6,5) the first leg
    // goes from index 0 to 2 in 0.1 seconds, the second from 2 to 3 in 0.05. The path needs at
    // least one tile, and each step may change only one coordinate, as `to` advances only while
    // the other one stays the same.
    for (std::size_t from = 0, to = 0; to + 1 < path.size(); from = to) {
        const bool along_x = path[from + 1].x != path[from].x;
        const auto across = along_x ? &Tile::y : &Tile::x;
        while (to + 1 < path.size() && path[to + 1].*across == path[from].*across) ++to;
        // The picture looks down its lane, the other way round along the road, which is behind all lanes.
        legs.push_back(call([this, along_x] {
            car_.setFlipped(along_x);
            setZ(along_x ? on_road_z : z_);
        }));
        legs.push_back(moveTo(tile_seconds * static_cast<double>(to - from), placeOf(path[to])));
    }
    legs.push_back(call(std::move(arrived)));
    car_.run(inSequence(std::move(legs)), driving);
}

void CarItem::showCone(const std::string& time) {
    cone_.setVisible(!time.empty());
    time_.setText(time);
}

void CarItem::showTip(int coins) {
    popMoney(*this, {0, 50}, coins);
}
