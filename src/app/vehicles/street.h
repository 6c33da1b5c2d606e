// How one drives on the road before the hospital. Places are tiles of the map: y along the road, x across it.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

struct Driver {
    // Up the road, to the upper left of the map; the others come down it. Everybody keeps to the right.
    bool away = false;
    // In tiles, and in tiles a second.
    double length = 4, pace = 9;
    // Of its middle.
    double y = 0;
    double speed = 0;

    double front() const { return y + (away ? length : -length) / 2; }
    double back() const { return y - (away ? length : -length) / 2; }
    // How far it still is from there to its front; below 0 once it has passed.
    double wayTo(double line) const { return away ? line - front() : front() - line; }
};

struct Street {
    // People walk over these rows of tiles.
    static constexpr int crossings[] = {1, 44, 69};
    static constexpr int crossing_width = 4;
    static constexpr std::size_t most = 2;
    // The middle of each lane: there is air between them, and before the kerbs.
    static constexpr double lane_down = 7.4, lane_up = 10.6;

    // Those where somebody walks, or soon will: by their first row.
    std::vector<int> walked_on;
    // Whoever drives stands still, as when an ambulance comes.
    bool stopped = false;

    void drive(std::span<Driver* const> drivers, double seconds) const;

 private:
    double wayFree(const Driver& driver, std::span<Driver* const> drivers) const;
};
