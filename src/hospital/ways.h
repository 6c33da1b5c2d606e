// How everybody gets about: over the map, inside rooms, from one tile to the next.
#pragma once

#include <array>
#include <functional>
#include <optional>

#include "hospital/hospital.h"

namespace hospital {

// --- Finding a way. It never holds the tile that it starts from.

// Over the map: inside a land the shortest, from land to land by one of the lanes between them. Nothing when
// there is none.
std::optional<TilePath> wayTo(Hospital& hospital, Tile from, Tile to);
// How long it would be, for those who compare: no lane is drawn.
std::optional<int> lengthTo(const Hospital& hospital, Tile from, Tile to);
// Off the map, by one of the lanes on which patients come.
std::optional<TilePath> wayOut(Hospital& hospital, Tile from);
// Over a room's own tiles, between its furniture.
std::optional<TilePath> wayInside(Hospital& hospital, const Room& room, Tile from, Tile to);

// The nearest tile on which somebody can stand, at most three away; nothing when there is none.
std::optional<Tile> getWalkableTile(const Hospital& hospital, Tile tile);

// The nearest free floor, at most seven away, and more than `from_gates` from where people come into a land.
std::optional<Tile> getTileForLitter(const Hospital& hospital, Tile tile, int from_gates = 0);

// The eight tiles around one, in the order in which they are tried.
inline constexpr std::array<Tile, 8> around = {
    {{0, 1}, {0, -1}, {-1, 1}, {-1, 0}, {-1, -1}, {1, 1}, {1, 0}, {1, -1}}};

// How far apart two tiles lie, in points of the map, where one is 32 points wide and 16 high.
double distanceBetween(Tile one, Tile other);

// --- Walking.

// Goes this way from where its present step ends. Whoever has no step to go arrives at once.
void setOut(const Hospital& hospital, Person& person, TilePath way);
// Goes to a tile of the map, or as near as it can; where no way leads, it stands there at once. `fallback` is
// where it goes when there is no room around the tile.
void addAi2Member(Hospital& hospital, Person& person, Tile target, std::optional<Tile> fallback = {});
// Goes to a tile of the room in which it is.
void addAi2MemberInSide(Hospital& hospital, Person& person, Tile target);
// Stands there, on the map or on a room's own floor, and goes nowhere.
void putDown(Person& person, Id floor, Tile tile);
void stop(Person& person);
// Sets off for the next tile of its way, which takes so long.
void takeStep(Person& person, Step now, Step takes);
// The tile of the map under somebody, in a room too.
Tile mapTile(const Hospital& hospital, const Person& person);

// Of eight directions that are drawn, the farthest tile that serves, at most eight away: where strolls lead.
std::optional<Tile> somewhere(Hospital& hospital, Tile from, const std::function<bool(Tile)>& serves);

// Who was put down where nobody can stand, in a room or on something, stands beside it instead.
bool stepAside(Hospital& hospital, Person& person);
// A few steps without an aim, over the map or inside the room.
void roleWalkAround(Hospital& hospital, Person& person);

// Everybody's walk, one step of time.
void walk(Hospital& hospital);

// Which way somebody looks that goes from one tile to the next, on a way that ends at `last`.
Facing getMemberFaceTo(Facing now, Tile from, Tile to, Tile last);

}  // namespace hospital
