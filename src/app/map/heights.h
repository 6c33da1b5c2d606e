#pragma once

// What lies over what on the map: a higher one is drawn above, and touched before, a lower one. All that
// stands on a tile lies by its tile, below 10,000.
namespace over_map {
// Those of the lands that are closed.
constexpr int locks = 10000;
constexpr int snow = 10001;
constexpr int parked = 14000, sign = 14001, countdown = 14002;
// Whoever has just got well.
constexpr int joy = 14003;
// The alarm clocks and the help against fires.
constexpr int urgent = 14004;
// What the player holds, and what asks for a tap.
constexpr int in_hand = 14400;
constexpr int buttons = 14500;
}  // namespace over_map

// What lies over the painted ground, in the order of adding: the sky's colour, the light of lamps, closed
// lands and plans.
namespace on_the_ground {
constexpr int lies = 1;
}  // namespace on_the_ground

// Before the hospital things stand so close to each other, and are so long, that the order of their tiles
// isn't enough: the hospital's name, and the parked vans. Who drives by is between them, and whoever passes
// on the pavement is before all of them.
namespace on_the_road {
constexpr int ambulance = 4293, name = 4607, cinema = 4609, mailbox = 4700, tickets = 4716;
}  // namespace on_the_road
