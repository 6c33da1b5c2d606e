// Every kind of device by its picture and the ground that it takes, and the rules that the game and the
// server share about them.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "data/devices.h"
#include "data/map/tile.h"

class Tiles;

struct ObjectType {
    int id = 0;  // as in DeviceRow
    // For one that moves, the name of its frames.
    std::string_view img;
    int frames = 0;
    // How it looks while it is broken; empty when it never is.
    std::string_view damaged;
    Tile size;

    // Null for a type that nobody can place.
    static const ObjectType* get(int device_type);
};

// The ground that a device takes. Its type must be known.
TileRect footprintOfDevice(int type, Tile start);

constexpr int statue_device = 436, balance_car_device = 435;
// Patients ride on it to a room that is far away.
bool isBalanceCar(int type);
// Gifts stay: they can be moved and stored, but not thrown away.
bool isRemovableDevice(int type);

// Null for what the build menu doesn't sell.
const DeviceRow* deviceForSale(int type);

// Whether a device needs water or a repair, when its clock began at `since`.
bool isWorn(const DeviceRow& device, std::int64_t since, std::int64_t now);

// What all devices together do for the people around them, as the environment board grades it.
struct PlacedDevice {
    int type = 0;
    bool worn = false;
};
struct Comfort {
    int plants = 0;  // tiles of green
    int air = 0;     // heaters, larger ones counted more than once

    bool operator==(const Comfort&) const = default;
};
Comfort comfortOf(std::span<const PlacedDevice> devices);

// Where the next device of a type is offered once one stands on `placed`: it goes on in the row that the
// player has begun, with the one before on `before`, or else stands beside it. Nothing when there is no
// floor, or only behind a room.
std::optional<Tile> nextInRow(const Tiles& ground, int type, Tile placed, std::optional<Tile> before);
