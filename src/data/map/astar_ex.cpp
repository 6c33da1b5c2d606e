/*
 * Searches a room's grid from tile to tile, always going on from the candidate at the front.
 * findPath sets up the grid and the list anew for each search and closes one tile after another;
 * visit records cheaper ways to their neighbours and chooses the next front. Once the target has
 * been reached, the parents lead back to the start.
 */
#include "data/map/astar_ex.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>

#include "framework/log.h"

namespace {

constexpr int straight = 10, diagonal = 14;

const RoomTemplate::Cell* find(const RoomTemplate::Tiles& room, Tile tile) {
    if (tile.x < 0 || tile.x >= static_cast<int>(room.size())) return nullptr;
    const auto& column = room[tile.x];
    return tile.y < 0 || tile.y >= static_cast<int>(column.size()) ? nullptr : &column[tile.y];
}

bool isOpen(const RoomTemplate::Tiles& room, Tile tile) {
    const auto* cell = find(room, tile);
    return cell && (cell->objectType == 0 || cell->objectType == 4 || cell->objectType == 5);
}

}  // namespace

std::optional<TilePath> AStarEx::findPath(Tile start, Tile target, const RoomTemplate::Tiles& room) {
    const auto* goal = find(room, target);
    // The start itself may stand on furniture, since only the tiles entered later have to be open.
    if (start == target || !goal || goal->objectType == RoomTemplate::Cell::blocked) return std::nullopt;
    if (!find(room, start)) {
        logError("ERROR: illegal startX " + std::to_string(start.x) + "   startY " + std::to_string(start.y));
        return std::nullopt;
    }

    // The first column's height serves for all, so every column has to be equally long.
    height_ = room.front().size();
    cells_.assign(room.size() * height_, {});
    candidates_.assign(1, {start});
    first_ = 0;
    // Ends when the target is first reached, not when its turn comes.
    while (cell(target).state != State::open) {
        if (first_ == candidates_.size()) return TilePath();
        // If no neighbour gets a new or better way, nothing is reordered, and the next in line
        // follows even if a later one is better.
        const Tile here = candidates_[first_++].tile;
        cell(here).state = State::closed;
        for (int y = here.y - 1; y <= here.y + 1; ++y) {
            for (int x = here.x - 1; x <= here.x + 1; ++x) {
                const Tile next = {x, y};
                if (!isOpen(room, next) || cell(next).state == State::closed) continue;
                const bool corner = x != here.x && y != here.y;
                // Both tiles beside a diagonal step have to be open.
                if (corner && (!isOpen(room, {x, here.y}) || !isOpen(room, {here.x, y}))) continue;
                visit(here, next, corner ? diagonal : straight, target);
            }
        }
    }

    TilePath path = {target};
    while (path.back() != start) path.push_back(cell(path.back()).parent);
    std::ranges::reverse(path);
    return path;
}

// The candidates are not sorted: whenever one comes in or gets better, the best one is brought to the front,
// and the others keep their places. Which way people take depends on that.
void AStarEx::visit(Tile here, Tile next, int step, Tile target) {
    const int cost = cell(here).cost + step;
    Cell& reached = cell(next);
    const bool known = reached.state == State::open;
    if (known && cost >= reached.cost) return;
    reached = {State::open, cost, here};

    const auto from = candidates_.begin() + static_cast<std::ptrdiff_t>(first_);
    if (known) {
        const auto candidate =
            std::find_if(from, candidates_.end(), [&](const Candidate& one) { return one.tile == next; });
        candidate->total = cost + candidate->guess;
    } else {
        // Counts straight steps only, so it can exceed the real cost: a diagonal neighbour is
        // guessed at 20 but costs 14.
        const int guess = straight * (std::abs(next.x - target.x) + std::abs(next.y - target.y));
        candidates_.push_back({next, cost + guess, guess});
    }
    // Taken after push_back, which may move the list. On equal totals a newcomer leaves the front
    // alone, but after an improvement the last of the equals gets there.
    Candidate& first = candidates_[first_];
    for (std::size_t i = first_; i < candidates_.size(); ++i) {
        Candidate& one = candidates_[i];
        if (first.total > one.total || (known && first.total == one.total)) std::swap(first, one);
    }
}
