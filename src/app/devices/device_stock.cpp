/*
 * Shows how many portions a device still holds, either as cups that vanish one by one or as a
 * numbered frame from a sheet. It starts full; removeItem() takes a portion and the timer from
 * entered() gives one back, and both then call show() to bring the picture in line. energy_ stays
 * between 0 and the type's `most`.
 */
#include "app/devices/device_stock.h"

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <string>

#include "engine/engine.h"
#include "engine/sprite_frames.h"

using namespace engine;

namespace {

constexpr double refill_seconds = 300;

struct Stock {
    int type, most;
    // Behind the level, and in front of it.
    const char* back;
    const char* front;
    // The level's frames, by the number of portions and this one.
    const char* sheet;
    const char* frames;
    int first;
};
constexpr int coffee = 437;
constexpr Stock stocks[] = {
    {coffee, 3, "images/coffee_scene.png", "", "", "", 0},
    {450, 6, "images/midautumn_well_b.png", "images/midautumn_well_a.png", "images/midautumn_well",
     "midautumn_well_c_", 0},
    {458, 5, "images/midautumn_teapot_default.png", "", "images/midautumn_teapot", "midautumn_teapot_", 1},
};
// Of the cups on the coffee machine: left, in the middle, right.
constexpr Point cups[] = {{-26, 34}, {-12, 27}, {2, 20}};

const Stock* stockOf(int type) {
    const auto* const stock = std::ranges::find(stocks, type, &Stock::type);
    return stock == std::end(stocks) ? nullptr : stock;
}

Sprite& standing(Node& parent, const std::string& image) {
    auto& sprite = parent.add<Sprite>();
    if (!image.empty()) sprite.setImage(image);
    sprite.setAnchor({0.5f, 0});
    return sprite;
}

}  // namespace

bool DeviceStock::has(int type) {
    return stockOf(type) != nullptr;
}

// Only for types for which has() is true, since the row is used untested.
DeviceStock::DeviceStock(int type) : type_(type), energy_(stockOf(type)->most) {
    const Stock& stock = *stockOf(type);
    standing(*this, stock.back);
    if (type == coffee) {
        for (const Point cup : cups) {
            cups_.push_back(&standing(*this, "images/coffee_cup_scene.png"));
            cups_.back()->setPosition(cup);
        }
    } else {
        spriteFrames().load(stock.sheet);
        level_ = &standing(*this, "");
    }
    if (*stock.front) standing(*this, stock.front);
    show();
}

void DeviceStock::show() {
    // With 2 portions the left and the middle cup show, and the right one is hidden.
    for (std::size_t cup = 0; cup < cups_.size(); ++cup)
        cups_[cup]->setVisible(static_cast<int>(cup) < energy_);
    if (!level_) return;
    const Stock& stock = *stockOf(type_);
    const std::string number = std::to_string(energy_ + stock.first);
    // Frame numbers have four digits. The type 458 counts from 1: full with 5 portions it shows
    // midautumn_teapot_0006, and empty midautumn_teapot_0001.
    level_->setImage("#" + (stock.frames + std::string(4 - number.size(), '0')) + number);
}

void DeviceStock::removeItem() {
    if (energy_ == 0) return;
    --energy_;
    show();
}

void DeviceStock::entered() {
    // The timer runs on while the stock is full, so a portion taken shortly before it fires is
    // back sooner than the full interval.
    every(refill_seconds, [this] {
        if (energy_ == stockOf(type_)->most) return;
        ++energy_;
        show();
    });
}
