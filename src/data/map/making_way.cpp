#include "data/map/making_way.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <utility>

#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "data/map/plots.h"
#include "data/map/tiles.h"

namespace {

void keepDoorFree(Tiles& ground, const StandingRoom& room, int doors) {
    if (room.door == Side::none) return;
    for (const Tile tile : doorwayOf(room.type, room.footprint, room.door).front)
        ground.changeOfficeGates(tile, doors);
}

// Whether there are free tiles enough, at once for every place.
class FreeTiles {
 public:
    explicit FreeTiles(const Tiles& ground)
        : size_(ground.area().size), taken_(static_cast<std::size_t>((size_.x + 1) * (size_.y + 1))) {
        for (const Tile tile : ground.area()) {
            const TileType type = ground.getTileType(tile);
            const bool is_free =
                (type == TileType::floor || type == TileType::litter) && !ground.isLandLocked(tile);
            taken_[indexOf(tile + Tile{1, 1})] =
                takenBelow(tile + Tile{0, 1}) + takenBelow(tile + Tile{1, 0}) - takenBelow(tile) + !is_free;
        }
    }
    bool contain(TileRect place) const {
        const Tile from = place.start, to = from + place.size;
        return to.x <= size_.x && to.y <= size_.y &&
               takenBelow(to) + takenBelow(from) == takenBelow({from.x, to.y}) + takenBelow({to.x, from.y});
    }

 private:
    std::size_t indexOf(Tile tile) const { return static_cast<std::size_t>(tile.y * (size_.x + 1) + tile.x); }
    int takenBelow(Tile tile) const { return taken_[indexOf(tile)]; }

    const Tile size_;
    // How many of the tiles below and left of one are taken.
    std::vector<int> taken_;
};

bool isInTheWay(const StandingRoom& room, TileRect place) {
    return overlap(room.footprint, place) ||
           overlap(doorwayOf(room.type, room.footprint, room.door).front, place);
}

class Search {
 public:
    Search(Tiles ground, std::span<const StandingRoom> rooms, int type, Tile size)
        : ground_(std::move(ground)), rooms_(rooms), type_(type), size_(size) {}

    std::vector<MakesWay> find() {
        for (std::size_t one = 0; one < rooms_.size(); ++one) moveOne(one);
        for (std::size_t one = 0; one < rooms_.size() && best_.empty(); ++one) {
            for (std::size_t other = 0; other < rooms_.size(); ++other) {
                if (one != other && areNear(one, other)) moveBoth(one, other);
            }
        }
        return best_;
    }

 private:
    struct Move : MakesWay {
        StandingRoom after;
        int cost;
    };

    // The new one could stand on the ground of both.
    bool areNear(std::size_t one, std::size_t other) const {
        TileRect reached = rooms_[one].footprint;
        reached.start = reached.start - size_;
        reached.size = reached.size + size_ + size_;
        return overlap(reached, rooms_[other].footprint);
    }

    // Where there are free tiles enough for the new one. It isn't offered a place before the gate.
    std::vector<TileRect> places() const {
        const FreeTiles free(ground_);
        std::vector<TileRect> places;
        for (const Tile start : ground_.area()) {
            const TileRect there{start, size_};
            if (free.contain(there) && !overlap(there, lobby)) places.push_back(there);
        }
        return places;
    }

    // Where a room could go that has left its ground, the nearest first. It turns only if it has to.
    std::vector<Move> movesOf(std::size_t which) const {
        constexpr int turned = 3;
        const StandingRoom& room = rooms_[which];
        const Tile home = room.footprint.start;
        const FreeTiles free(ground_);
        std::vector<Move> moves;
        for (const Tile start : ground_.area()) {
            const TileRect there{start, room.footprint.size};
            if (!free.contain(there) || ground_.getLandID(start) != ground_.getLandID(home) ||
                (overlap(there, lobby) && !overlap(room.footprint, lobby)) || isBlocked(ground_, there))
                continue;
            const int way = std::abs(start.x - home.x) + std::abs(start.y - home.y);
            for (const Side side : doorSides(ground_, room.type, there)) {
                const int cost = way + (side == room.door ? 0 : turned);
                if (cost) moves.push_back({{which, start, side}, {room.type, there, side}, cost});
            }
        }
        std::ranges::sort(moves, {}, &Move::cost);
        return moves;
    }

    bool fits(TileRect place) const {
        return !isBlocked(ground_, place) && !doorSides(ground_, type_, place).empty();
    }
    bool isBetter(int cost) const { return best_.empty() || cost < least_; }
    void take(int cost, std::vector<MakesWay> moves) {
        least_ = cost;
        best_ = std::move(moves);
    }

    void moveOne(std::size_t which) {
        leave(ground_, rooms_[which]);
        const std::vector<TileRect> places = this->places();
        const std::vector<Move> moves = places.empty() ? std::vector<Move>() : movesOf(which);
        for (const Move& move : moves) {
            if (!isBetter(move.cost)) break;
            stand(ground_, move.after);
            const bool helps = std::ranges::any_of(
                places, [&](TileRect place) { return !isInTheWay(move.after, place) && fits(place); });
            leave(ground_, move.after);
            if (helps) take(move.cost, {move});
        }
        stand(ground_, rooms_[which]);
    }

    // For each place, the first goes to the nearest that is left, and then the other.
    void moveBoth(std::size_t one, std::size_t other) {
        leave(ground_, rooms_[one]);
        leave(ground_, rooms_[other]);
        const std::vector<TileRect> places = this->places();
        stand(ground_, rooms_[other]);
        const std::vector<Move> firsts = places.empty() ? std::vector<Move>() : movesOf(one);
        leave(ground_, rooms_[other]);
        std::map<const Move*, std::vector<Move>> seconds;
        for (const TileRect place : places) {
            const auto isAside = [place](const Move& move) { return !isInTheWay(move.after, place); };
            const auto first = std::ranges::find_if(firsts, isAside);
            if (first == firsts.end() || !isBetter(first->cost)) continue;
            stand(ground_, first->after);
            const auto [known, is_new] = seconds.try_emplace(&*first);
            if (is_new) known->second = movesOf(other);
            const auto second = std::ranges::find_if(known->second, isAside);
            if (second != known->second.end() && isBetter(first->cost + second->cost)) {
                stand(ground_, second->after);
                if (fits(place)) take(first->cost + second->cost, {*first, *second});
                leave(ground_, second->after);
            }
            leave(ground_, first->after);
        }
        stand(ground_, rooms_[one]);
        stand(ground_, rooms_[other]);
    }

    Tiles ground_;
    const std::span<const StandingRoom> rooms_;
    const int type_;
    const Tile size_;
    std::vector<MakesWay> best_;
    int least_ = 0;
};

}  // namespace

void stand(Tiles& ground, const StandingRoom& room) {
    for (const Tile tile : room.footprint) ground.setObjectType(tile, TileType::room);
    keepDoorFree(ground, room, 1);
}

void leave(Tiles& ground, const StandingRoom& room) {
    for (const Tile tile : room.footprint) ground.setObjectType(tile, TileType::floor);
    keepDoorFree(ground, room, -1);
}

std::vector<MakesWay> whoMakesWay(Tiles ground, std::span<const StandingRoom> rooms, int type, Tile size) {
    return Search(std::move(ground), rooms, type, size).find();
}
