#pragma once

#include <filesystem>
#include <string_view>

class Tiles;
namespace engine {
struct MapGroup;
struct TileMap;
}  // namespace engine

// Lays the ground as the hospital's map says: the lands, all locked, what is cut out of them, and the
// walkways that must stay free. Needs the table of lands.
void layGround(Tiles& ground, const engine::TileMap& map);
// The same from the map among the game's resources, for whoever shows no hospital.
Tiles readGround(const std::filesystem::path& resources);

// A group that the game needs. Without it, the log gets a line and the game goes on with an empty one.
const engine::MapGroup& neededGroup(const engine::TileMap& map, std::string_view name);
