#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "data/map/room_template.h"
#include "data/map/tile.h"

// Finds the way through the furniture of a room: in eight directions, but never past a corner. It takes the
// first way that it comes upon, which need not be the shortest.
class AStarEx {
 public:
    // From the start to the target, both included. Empty when no way leads there; nothing when there is
    // nothing to look for, because one is there already or furniture stands on the target.
    std::optional<TilePath> findPath(Tile start, Tile target, const RoomTemplate::Tiles& room);

 private:
    enum class State : std::uint8_t { unvisited, open, closed };
    struct Cell {
        State state = State::unvisited;
        int cost = 0;  // of the way from the start
        Tile parent;
    };
    struct Candidate {
        Tile tile;
        int total = 0;  // the cost of the way through it: known up to here, guessed from here on
        int guess = 0;
    };

    void visit(Tile here, Tile next, int step, Tile target);
    Cell& cell(Tile tile) { return cells_[static_cast<std::size_t>(tile.x) * height_ + tile.y]; }

    // Kept from one search to the next, for their memory.
    std::vector<Cell> cells_;
    std::size_t height_ = 0;
    std::vector<Candidate> candidates_;
    std::size_t first_ = 0;  // the candidates before it are done
};
