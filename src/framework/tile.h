#pragma once

// A field of the map's grid, or how many fields something covers each way.
struct Tile {
    int x = 0, y = 0;
    friend bool operator==(Tile one, Tile other) = default;
};
