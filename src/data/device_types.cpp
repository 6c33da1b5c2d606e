#include "data/device_types.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "data/map/placement.h"
#include "data/map/tiles.h"

namespace {

// They draw themselves.
constexpr int balance_cars[] = {435, 454, 462, 477};

constexpr ObjectType objects[] = {
    {400, "images/flower_1.png", 0, "images/flower_wither_1.png", {1, 1}},
    {401, "airconditioner", 8, "ui/ui_building/facilities/airconditioner_00.png", {1, 1}},
    {402, "images/stool.png", 0, "", {1, 1}},
    {403, "images/drinkmachine.png", 0, "", {1, 1}},
    {404, "images/flower_10.png", 0, "images/flower_wither_10.png", {1, 1}},
    {405, "images/flower_11.png", 0, "images/flower_wither_11.png", {2, 2}},
    {406, "images/stool_1.png", 0, "", {1, 1}},
    {407, "images/stool_2.png", 0, "", {1, 1}},
    {408, "images/stool_3.png", 0, "", {1, 1}},
    {409, "images/stool_4.png", 0, "", {1, 1}},
    {410, "images/christmas_tree.png", 0, "images/christmas_tree_withered.png", {2, 2}},
    {411, "images/pictorial.png", 0, "", {2, 2}},
    {412, "images/flower_12.png", 0, "images/flower_wither_12.png", {1, 1}},
    {413, "images/flower_13.png", 0, "images/flower_wither_13.png", {1, 1}},
    {414, "images/massage_stool.png", 0, "", {2, 2}},
    {415, "images/flower_14.png", 0, "images/flower_wither_14.png", {1, 1}},
    {416, "images/stool_5.png", 0, "", {1, 1}},
    {417, "images/flower_15.png", 0, "images/flower_wither_15.png", {2, 2}},
    {418, "images/stool_6.png", 0, "", {1, 1}},
    {419, "egg_stove", 9, "ui/ui_building/facilities/egg_stove_00.png", {1, 1}},
    {420, "images/easter_basket.png", 0, "images/easter_basket_withered.png", {1, 1}},
    {421, "images/cuddly_rabbit.png", 0, "", {2, 2}},
    {428, "images/radiator.png", 0, "images/radiator_broken.png", {1, 1}},
    {429, "images/fireplace.png", 0, "images/fireplace_broken.png", {2, 2}},
    {430, "images/climate_tower.png", 0, "images/climate_tower_broken.png", {2, 2}},
    {433, "images/tulip_field.png", 0, "", {4, 4}},
    {434, "images/water_garden.png", 0, "", {4, 4}},
    {435, "", 0, "", {2, 2}},
    {436, "statue/statue_scene/statue_default.png", 0, "", {2, 2}},
    {437, "images/coffee_scene.png", 0, "", {3, 3}},
    {443, "images/lucky_bamboo.png", 0, "images/lucky_bamboo_withered.png", {1, 1}},
    {444, "images/comic_stand.png", 0, "", {2, 2}},
    {445, "images/story_corner.png", 0, "", {2, 2}},
    {446, "images/lemonade_stand.png", 0, "", {2, 2}},
    {449, "images/double_heater.png", 0, "images/double_heater_broken.png", {2, 2}},
    {450, "images/midautumn_well_a.png", 0, "", {3, 3}},
    {453, "images/phonograph.png", 0, "", {2, 2}},
    {454, "", 0, "", {2, 2}},
    {458, "images/midautumn_teapot_default.png", 0, "", {3, 3}},
    {462, "", 0, "", {2, 2}},
    {463, "images/massage_chair.png", 0, "", {2, 2}},
    {464, "images/sunflower.png", 0, "images/sunflower_withered.png", {1, 1}},
    {468, "images/campfire.png", 0, "images/campfire_broken.png", {2, 2}},
    {470, "images/osmanthus_tree.png", 0, "images/osmanthus_tree_withered.png", {2, 2}},
    {471, "images/rabbit_lantern.png", 0, "", {1, 1}},
    {472, "images/moon_pavilion.png", 0, "", {3, 3}},
    {473, "images/egg_chair.png", 0, "", {1, 1}},
    {474, "images/birthday_balloons.png", 0, "", {1, 1}},
    {475, "images/ribbon_planter.png", 0, "images/ribbon_planter_withered.png", {1, 1}},
    {476, "images/cake_cooler.png", 0, "", {2, 2}},
    {477, "", 0, "", {2, 2}},
    {478, "images/coconut_cooler.png", 0, "", {1, 1}},
    {479, "images/beach_reading.png", 0, "", {2, 2}},
    {480, "images/little_palm.png", 0, "images/little_palm_withered.png", {1, 1}},
    {481, "images/sun_lamp.png", 0, "images/sun_lamp_broken.png", {1, 1}},
    {482, "images/deck_chair.png", 0, "", {1, 1}},
};

constexpr int menu_tab = 4;
constexpr int gifts[] = {418, 419, 420, 421, 435, 454, 462, 477};
// Green without a plant that could wither.
constexpr int gardens[] = {433, 434};

struct Heater {
    int type, worth;
};
constexpr Heater large_heaters[] = {{430, 4}, {449, 2}};

int areaOf(int type) {
    const ObjectType* const object = ObjectType::get(type);
    return object ? object->size.x * object->size.y : 0;
}

int greenOf(const PlacedDevice& device) {
    if (std::ranges::count(gardens, device.type)) return areaOf(device.type);
    const auto* const row = DeviceRow::get(device.type);
    const bool plant = row && row->kind() == DeviceKind::plant;
    return plant && !device.worn ? areaOf(device.type) : 0;
}

int airOf(const PlacedDevice& device) {
    const auto* const row = DeviceRow::get(device.type);
    if (!row || row->kind() != DeviceKind::heater) return 0;
    const auto* const large = std::ranges::find(large_heaters, device.type, &Heater::type);
    return large == std::end(large_heaters) ? 1 : large->worth;
}

}  // namespace

bool isBalanceCar(int type) {
    return std::ranges::count(balance_cars, type) > 0;
}

const ObjectType* ObjectType::get(int device_type) {
    const auto* const object = std::ranges::find(objects, device_type, &ObjectType::id);
    return object == std::end(objects) ? nullptr : object;
}

TileRect footprintOfDevice(int type, Tile start) {
    return {start, ObjectType::get(type)->size};
}

bool isRemovableDevice(int type) {
    return std::ranges::count(gifts, type) == 0;
}

const DeviceRow* deviceForSale(int type) {
    const auto* const row = DeviceRow::get(type);
    return row && row->tp == menu_tab && ObjectType::get(type) ? row : nullptr;
}

bool isWorn(const DeviceRow& device, std::int64_t since, std::int64_t now) {
    return device.time > 0 && now - since >= device.time;
}

Comfort comfortOf(std::span<const PlacedDevice> devices) {
    Comfort all;
    for (const PlacedDevice& device : devices) {
        all.plants += greenOf(device);
        all.air += airOf(device);
    }
    return all;
}

std::optional<Tile> nextInRow(const Tiles& ground, int type, Tile placed, std::optional<Tile> before) {
    const Tile size = ObjectType::get(type)->size;
    // Who put the last one behind a room wants it there.
    const bool may_be_hidden = isHidden(ground, {placed, size});
    const auto isFree = [&](Tile tile) {
        return isFloor(ground, {tile, size}) && (may_be_hidden || !isHidden(ground, {tile, size}));
    };
    const Tile step = before ? placed - *before : Tile{};
    const bool row =
        (step.x == 0 && std::abs(step.y) == size.y) || (step.y == 0 && std::abs(step.x) == size.x);
    if (row && isFree(placed + step)) return placed + step;
    for (const Tile way : {Tile{size.x, 0}, {-size.x, 0}, {0, size.y}, {0, -size.y}}) {
        if (isFree(placed + way)) return placed + way;
    }
    return std::nullopt;
}
