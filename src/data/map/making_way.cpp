/*
 * Looks for a place by trial on copies of the ground. One copy keeps everything as it stands. On
 * the other, without furniture, rooms are taken up and set down until the new one fits. Each
 * candidate goes through offer, which has withFurniture replay the whole change on a fresh copy
 * with the furniture in it. The cheapest change that passes stays in best_, and an empty list
 * means that there is none. What a trial does to the shared ground is undone before the next one.
 */
#include "data/map/making_way.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>
#include <utility>

#include "data/map/doorways.h"
#include "data/map/placement.h"
#include "data/map/plots.h"
#include "data/map/tiles.h"

namespace {

// Changes the ground by one door for each tile in front, so a stand and its leave must be given
// the same room with the same door.
void keepDoorFree(Tiles& ground, const StandingRoom& room, int doors) {
    if (room.door == Side::none) return;
    for (const Tile tile : doorwayOf(room.type, room.footprint, room.door).front)
        ground.changeOfficeGates(tile, doors);
}

// Whether there are free tiles enough, at once for every place.
class FreeTiles {
 public:
    // Sums up the taken tiles once, so that a place of any size is checked with four lookups. The
    // additional row and column of zeros spare the edges a case of their own.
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
    // For a place of 2 by 3 at (4, 5), the taken tiles are those below (6, 8), less those below
    // (4, 8) and (6, 5), plus those below (4, 5), which were subtracted twice. Only the far edges
    // are checked, so the start must lie in the grid.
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
    // The rooms must already stand on this ground, as the furniture is taken off it without having
    // been put there. The list is only viewed and has to outlive the search.
    Search(Tiles ground, std::span<const StandingRoom> rooms, int type, Tile size)
        : before_(std::move(ground)), ground_(before_), rooms_(rooms), type_(type), size_(size) {
        // It stands again once the rooms do.
        for (const StandingRoom& thing : rooms_) {
            if (thing.isFurniture()) leave(ground_, thing);
        }
    }

    std::vector<MakesWay> clear(std::span<const TileRect> wanted) {
        std::vector<TileRect> possible = places();
        // Filtering the search's own places, rather than walking through the wanted ones, keeps
        // those with the least furniture first.
        std::erase_if(possible, [wanted](TileRect place) { return !std::ranges::count(wanted, place); });
        offer(0, {}, possible);
        return best_;
    }

    std::vector<MakesWay> find() {
        moveOneAtMost();
        // Both orders of a pair are tried, since the first has to find its place while the other
        // still stands. Once a pair is found, the other partners of the same first room may still
        // give a cheaper one.
        for (std::size_t one = 0; one < rooms_.size() && best_.empty(); ++one) {
            for (std::size_t other = 0; other < rooms_.size() && tries_left_ > 0; ++other) {
                if (one != other && areNear(one, other)) moveBoth(one, other);
            }
        }
        if (!best_.empty() || std::ranges::none_of(rooms_, &StandingRoom::can_be_stored)) return best_;
        // Storing is a second round with its own tries, so that it can't win over a change that
        // keeps all furniture in the hospital. Pairs aren't tried again here.
        may_store_ = true;
        tries_left_ = most_tries;
        moveOneAtMost();
        return best_;
    }

 private:
    // What a search step needs besides the answer. Both additions are dropped when a move is put
    // into a list of MakesWay.
    struct Move : MakesWay {
        StandingRoom after;
        int cost;
    };

    // The new one could stand on the ground of both.
    bool areNear(std::size_t one, std::size_t other) const {
        if (rooms_[one].isFurniture() || rooms_[other].isFurniture()) return false;
        TileRect reached = rooms_[one].footprint;
        // Grown by the new room's size on every side: with 4 tiles, a room on x 10 to 15 reaches
        // from 6 to 19. A room that begins at 20 can't share a place with it.
        reached.start = reached.start - size_;
        reached.size = reached.size + size_ + size_;
        return overlap(reached, rooms_[other].footprint);
    }

    // How much furniture would have to leave.
    std::ptrdiff_t furnitureOn(TileRect place) const {
        return std::ranges::count_if(rooms_, [place](const StandingRoom& thing) {
            return thing.isFurniture() && overlap(thing.footprint, place);
        });
    }

    // Where there are free tiles enough for the new one, those with the least furniture first. It isn't
    // offered a place before the gate.
    std::vector<TileRect> places() const {
        const FreeTiles free(ground_);
        std::vector<TileRect> places;
        for (const Tile start : ground_.area()) {
            const TileRect there{start, size_};
            if (free.contain(there) && !overlap(there, lobby)) places.push_back(there);
        }
        // Stable, so places with equally much furniture stay in the order of the grid.
        std::ranges::stable_sort(places, {}, [this](TileRect place) { return furnitureOn(place); });
        return places;
    }

    // Where a room could go that has left its ground, the nearest first. It turns only if it has to.
    std::vector<Move> movesOf(std::size_t which) const {
        // Turning costs as much as three steps: two tiles along x, one along y and another door
        // make 6.
        constexpr int turned = 3;
        const StandingRoom& room = rooms_[which];
        const Tile home = room.footprint.start;
        const FreeTiles free(ground_);
        std::vector<Move> moves;
        for (const Tile start : ground_.area()) {
            const TileRect there{start, room.footprint.size};
            // The room must be off the ground already, or its own tiles would count as taken. It
            // stays in its land, and comes before the gate only if it stood there.
            if (!free.contain(there) || ground_.getLandID(start) != ground_.getLandID(home) ||
                (overlap(there, lobby) && !overlap(room.footprint, lobby)) || isBlocked(ground_, there))
                continue;
            const int way = std::abs(start.x - home.x) + std::abs(start.y - home.y);
            for (const Side side : doorSides(ground_, room.type, there)) {
                const int cost = way + (side == room.door ? 0 : turned);
                // Cost 0 is the place and door it has now, which is no move.
                if (cost) moves.push_back({{which, start, side}, {room.type, there, side}, cost});
            }
        }
        std::ranges::sort(moves, {}, &Move::cost);
        return moves;
    }

    // The least cost means something only once there is a result. An equal cost doesn't replace
    // it, so the first one found stays.
    bool isBetter(int cost) const { return best_.empty() || cost < least_; }

    // These rooms have moved. Takes the first of the places that suits the new one, and the furniture beside
    // it.
    void offer(int cost, const std::vector<MakesWay>& moves, const std::vector<TileRect>& places) {
        for (const TileRect place : places) {
            if (isBlocked(ground_, place)) continue;
            const auto sides = doorSides(ground_, type_, place);
            if (sides.empty()) continue;
            // In a hospital full of furniture, the player would wait for the answer.
            if (--tries_left_ < 0) return;
            // An empty list means that the change fails or that nothing has to move. Either way
            // the next place is tried.
            auto all = withFurniture(moves, place, sides);
            if (all.empty()) continue;
            least_ = cost;
            best_ = std::move(all);
            return;
        }
    }

    void moveOneAtMost() {
        offer(0, {}, places());
        // A move costs at least 1, so a result at 0 or 1 can't be beaten and ends the loop.
        for (std::size_t one = 0; one < rooms_.size() && isBetter(1); ++one) {
            if (!rooms_[one].isFurniture()) moveOne(one);
        }
    }

    void moveOne(std::size_t which) {
        leave(ground_, rooms_[which]);
        // Found while the room is gone, so its old ground counts as free. Each move then strikes
        // out the places that it covers or whose ground it needs before its door.
        const std::vector<TileRect> places = this->places();
        const std::vector<Move> moves = places.empty() ? std::vector<Move>() : movesOf(which);
        for (const Move& move : moves) {
            // The moves are sorted by cost, so no later one can be better either.
            if (!isBetter(move.cost)) break;
            stand(ground_, move.after);
            auto left = places;
            std::erase_if(left, [&](TileRect place) { return isInTheWay(move.after, place); });
            offer(move.cost, {move}, left);
            leave(ground_, move.after);
        }
        stand(ground_, rooms_[which]);
    }

    // For each place, the first goes to the nearest that is left, and then the other.
    void moveBoth(std::size_t one, std::size_t other) {
        leave(ground_, rooms_[one]);
        leave(ground_, rooms_[other]);
        const std::vector<TileRect> places = this->places();
        // The other stands again while the first looks for its place, because it will still be
        // there when the first one moves.
        stand(ground_, rooms_[other]);
        const std::vector<Move> firsts = places.empty() ? std::vector<Move>() : movesOf(one);
        leave(ground_, rooms_[other]);
        std::map<const Move*, std::vector<Move>> seconds;
        for (const TileRect place : places) {
            const auto isAside = [place](const Move& move) { return !isInTheWay(move.after, place); };
            const auto first = std::ranges::find_if(firsts, isAside);
            if (first == firsts.end() || !isBetter(first->cost)) continue;
            stand(ground_, first->after);
            // Many places lead to the same first move, and the second room's moves depend on
            // nothing else. The address can be the key because firsts doesn't change any more.
            const auto [known, is_new] = seconds.try_emplace(&*first);
            if (is_new) known->second = movesOf(other);
            const auto second = std::ranges::find_if(known->second, isAside);
            if (second != known->second.end() && isBetter(first->cost + second->cost)) {
                stand(ground_, second->after);
                offer(first->cost + second->cost, {*first, *second}, {place});
                leave(ground_, second->after);
            }
            leave(ground_, first->after);
        }
        stand(ground_, rooms_[one]);
        stand(ground_, rooms_[other]);
    }

    StandingRoom moved(const MakesWay& move) const {
        const StandingRoom& room = rooms_[move.room];
        return {room.type, {move.start, room.footprint.size}, move.door};
    }

    // The nearest place where it is seen, also behind the new room, and in nobody's way.
    std::optional<MakesWay> aside(const Tiles& ground, std::size_t which, TileRect place,
                                  std::span<const TileRect> kept) const {
        constexpr int farthest = 24;
        const TileRect home = rooms_[which].footprint;
        // The new room isn't on this ground yet, so isHidden can't see it and hides has to ask
        // about it separately.
        const auto suits = [&](TileRect there) {
            return ground.getLandID(there.start) == ground.getLandID(home.start) &&
                   std::ranges::none_of(kept, [there](TileRect place) { return overlap(there, place); }) &&
                   !isBlocked(ground, there) && !isHidden(ground, there) && !hides(place, there);
        };
        for (int far = 1; far <= farthest; ++far) {
            for (int x = -far; x <= far; ++x) {
                // Walks only the edge of a square around home: the full columns at both ends, and
                // two tiles in each column between. For far = 2 that is 10 + 6 = 16 tiles.
                for (int y = -far; y <= far; y += std::abs(x) == far ? 1 : 2 * far) {
                    const Tile start = home.start + Tile{x, y};
                    if (suits({start, home.size})) return MakesWay{which, start, Side::none};
                }
            }
        }
        return std::nullopt;
    }

    // First whatever stands where the rooms will be goes aside, then they move. Nothing where one of them, or
    // the new one, would still find its place taken.
    std::vector<MakesWay> withFurniture(const std::vector<MakesWay>& rooms, TileRect place,
                                        const std::vector<Side>& sides) const {
        // With a way around it: what stands there would shut others in.
        std::vector<TileRect> kept{{place.start - Tile{1, 1}, place.size + Tile{2, 2}}}, fronts;
        for (const Side side : sides) fronts.push_back(doorwayOf(type_, place, side).front);
        // One door is enough, so only the front with the least furniture is cleared. There must be
        // at least one side, which offer sees to.
        kept.push_back(std::ranges::min(fronts, {}, [this](TileRect front) { return furnitureOn(front); }));
        for (const MakesWay& move : rooms) {
            const StandingRoom after = moved(move);
            kept.push_back(after.footprint);
            if (after.door != Side::none)
                kept.push_back(doorwayOf(after.type, after.footprint, after.door).front);
        }
        // Starts from the ground with all its furniture and with the rooms in their old places,
        // since the furniture goes aside before they move.
        Tiles ground = before_;
        std::vector<MakesWay> moves;
        for (std::size_t which = 0; which < rooms_.size(); ++which) {
            const StandingRoom& thing = rooms_[which];
            const auto takes_its_place = [&](TileRect there) { return overlap(thing.footprint, there); };
            if (!thing.isFurniture() || std::ranges::none_of(kept, takes_its_place)) continue;
            // Taken up first, or it would block its own new place. If it is stored, it simply
            // stays off the ground.
            leave(ground, thing);
            const auto move = aside(ground, which, place, kept);
            if (move) {
                stand(ground, moved(*move));
                moves.push_back(*move);
            } else if (may_store_ && thing.can_be_stored) {
                moves.push_back({which, thing.footprint.start, Side::none, true});
            } else {
                return {};
            }
        }
        for (const MakesWay& move : rooms) {
            leave(ground, rooms_[move.room]);
            // Checked again, now with the furniture there: what was free on the ground without it
            // may be taken or cut somebody off.
            if (isBlocked(ground, moved(move).footprint)) return {};
            stand(ground, moved(move));
            moves.push_back(move);
        }
        return isBlocked(ground, place) ? std::vector<MakesWay>() : moves;
    }

    // As everything stands, and without the furniture.
    const Tiles before_;
    Tiles ground_;
    const std::span<const StandingRoom> rooms_;
    const int type_;
    const Tile size_;
    std::vector<MakesWay> best_;
    // Counts the places handed to withFurniture, the costly part. When they are used up, the best
    // so far stands.
    static constexpr int most_tries = 400;
    int least_ = 0, tries_left_ = most_tries;
    bool may_store_ = false;
};

}  // namespace

void stand(Tiles& ground, const StandingRoom& room) {
    const TileType kind = room.isFurniture() ? TileType::device : TileType::room;
    for (const Tile tile : room.footprint) ground.setObjectType(tile, kind);
    keepDoorFree(ground, room, 1);
}

void leave(Tiles& ground, const StandingRoom& room) {
    for (const Tile tile : room.footprint) ground.setObjectType(tile, TileType::floor);
    keepDoorFree(ground, room, -1);
}

std::vector<MakesWay> whoMakesWay(Tiles ground, std::span<const StandingRoom> rooms, int type, Tile size) {
    return Search(std::move(ground), rooms, type, size).find();
}

std::vector<MakesWay> furnitureOn(Tiles ground, std::span<const StandingRoom> rooms, int type,
                                  std::span<const TileRect> places) {
    // The first place gives the size for all of them, so an empty list has to be caught before.
    return places.empty() ? std::vector<MakesWay>()
                          : Search(std::move(ground), rooms, type, places.front().size).clear(places);
}
