#pragma once

#include <string>

#include "engine/sprite.h"
#include "hospital/hospital.h"

// A balance car that drives, under its rider or alone. It stands where the rider's feet are.
class RiddenCar final : public engine::Node {
 public:
    explicit RiddenCar(int type);

    void turn(hospital::Facing facing);

 private:
    const std::string look_;
    engine::Sprite& car_;
    char side_ = 0;
};

// The base of a balance car, which shows its charge, with the car on it while nobody rides. One that comes
// back alone drives over the map.
class BalanceCar final : public engine::Node {
 public:
    explicit BalanceCar(int type);
    ~BalanceCar() override;

    // Each frame: as the simulation knows it.
    void follow(const hospital::Hospital& hospital, const hospital::Device& device);
    // The hospital closes: whoever rode it has gone.
    void comeHome();
    int energy() const { return energy_; }
    bool isOut() const { return out_; }

 private:
    void showEnergy(int energy);

    const int type_;
    const std::string look_;
    engine::Sprite& base_;
    engine::Sprite& car_;
    engine::Handle<RiddenCar> empty_;
    int energy_ = 0;
    bool out_ = false;
};
