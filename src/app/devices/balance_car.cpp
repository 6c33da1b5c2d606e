/*
 * Draws balance cars: RiddenCar is one that drives, BalanceCar the base with its charge and the
 * car parked on it. follow copies the simulation's state into the picture each frame. A car that
 * returns without a rider is a separate RiddenCar hung into the map, which follow creates when
 * needed and BalanceCar removes again.
 */
#include "app/devices/balance_car.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "app/map/map_view.h"
#include "data/map/tiles.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite_frames.h"
#include "hospital/rides.h"

using namespace engine;

namespace {

constexpr int full = 10;
constexpr double frame_seconds = 1.0 / 12;
// As with people, a frame reaches so far below the ground.
constexpr float ground = 10;

// The same car in four looks, by what its sheets have at the end of their names.
struct Look {
    int type;
    const char* ending;
};
constexpr Look looks[] = {{435, ""}, {454, "_2021"}, {462, "_2022"}, {477, "_2023"}};

std::string lookOf(int type) {
    const auto* const look = std::ranges::find(looks, type, &Look::type);
    // 462 gives "_2022"; an unknown type looks like 435.
    return look == std::end(looks) ? "" : look->ending;
}

void load(const std::string& look, const char* sheet) {
    // Look "_2021" and sheet "base" make "balance_car_2021/base_2021".
    spriteFrames().load("balance_car" + look + "/" + sheet + look);
}

}  // namespace

// --- On the way

RiddenCar::RiddenCar(int type) : look_(lookOf(type)), car_(add<Sprite>()) {
    load(look_, "balance_car");
    car_.setAnchor({0.5f, 0});
    car_.setPosition({0, -ground});
}

void RiddenCar::turn(hospital::Facing facing) {
    car_.setFlipped(isMirrored(facing));
    const char side = looksAway(facing) ? 'b' : 'a';
    // follow calls this each frame, so the animation is started only when the side changes; side_
    // begins as 0, which makes the first call start it.
    if (std::exchange(side_, side) == side) return;
    car_.run(repeatForever(animate(framesOf("balance_car" + look_ + "_" + side + "_%04d", frame_seconds))),
             1);
}

// --- At home

BalanceCar::BalanceCar(int type)
    : type_(type), look_(lookOf(type)), base_(add<Sprite>()), car_(add<Sprite>()) {
    for (const char* sheet : {"base", "charging"}) load(look_, sheet);
    for (Sprite* sprite : {&base_, &car_}) sprite->setAnchor({0.5f, 0});
    car_.run(repeatForever(animate(framesOf("charging" + look_ + "_%04d", frame_seconds))));
    showEnergy(full);
}

BalanceCar::~BalanceCar() {
    // This node hangs in the map and not under the base, so it has to be removed separately.
    if (empty_) empty_->remove();
}

void BalanceCar::showEnergy(int energy) {
    energy_ = energy;
    const std::string number = std::to_string(energy);
    // Padded to four digits: 7 becomes "0007". The number may have no more than four characters,
    // or the count of zeros would wrap around.
    base_.setImage("#base" + look_ + "_" + std::string(4 - number.size(), '0') + number);
}

void BalanceCar::comeHome() {
    out_ = false;
    car_.setVisible(true);
    if (empty_) empty_->remove();
}

void BalanceCar::follow(const hospital::Hospital& hospital, const hospital::Device& device) {
    using Trip = hospital::Device::Trip;
    if (device.energy != energy_) showEnergy(device.energy);
    out_ = device.trip != Trip::none;
    // While it awaits, it counts as out but still stands on its base.
    car_.setVisible(device.trip == Trip::none || device.trip == Trip::awaits);
    const auto on_road = emptyCar(hospital, device);
    // The map is three parents up; as long as the base doesn't hang there, no returning car is
    // drawn.
    Node* const map = parent() && parent()->parent() ? parent()->parent()->parent() : nullptr;
    if (!on_road || !map) {
        if (empty_) empty_->remove();
        return;
    }
    if (!empty_) empty_ = map->add<RiddenCar>(type_);
    const float width = map->size().width;
    const Point from = middleOf(on_road->from, width), to = middleOf(on_road->to, width);
    empty_->setPosition(from + (to - from) * static_cast<float>(on_road->progress));
    empty_->setZ(Tiles::getZorder(on_road->to));
    empty_->turn(on_road->facing);
}
