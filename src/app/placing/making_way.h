#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "data/map/making_way.h"
#include "data/map/tile.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// Where a new room fits nowhere, others move up a little, with everybody in them, and furniture goes aside,
// or into the warehouse. The player sees it at once; the server hears of it together with the new room's own
// place, and without that all go back.
class MakingWay : public SessionModule<MakingWay> {
 public:
    // Whoever has things on the map that can do so. They are known by their ids.
    class Owner {
     public:
        struct Movable {
            std::string id;
            StandingRoom stands;
        };
        virtual std::vector<Movable> whoCanMove() const = 0;
        // The picture of one that is still there, else null.
        virtual engine::Node* picture(const std::string& id) const = 0;
        virtual void standAt(const std::string& id, Tile start, Side door) = 0;
        // Out of sight, until it stands somewhere again or tells the server that it is in the warehouse.
        virtual void takeAway(const std::string& /*id*/) {}
        // Whether all of them would find a place there.
        virtual bool canStore(const std::vector<std::string>& ids) const { return ids.empty(); }
        // Tells the server where it stands now.
        virtual void tellPlace(const std::string& id) const = 0;

     protected:
        ~Owner() = default;
    };
    engine::Registration join(Owner& owner);

    bool canHelp(int room_type, Tile size) const { return !whoMoves(room_type, size).empty(); }
    // False when that doesn't help either.
    bool begin(int room_type, Tile size) { return begin(whoMoves(room_type, size)); }
    // Only furniture, and only from one of these places, which are better than all that are free.
    bool clear(int room_type, std::span<const TileRect> places);
    // The new room has its place. Furniture that isn't in its way there after all goes back.
    void tellServer();
    // The server knows where it stands: there it stays.
    void agreed(const Owner& owner, const std::string& id);

 private:
    struct Stand {
        Owner* owner;
        std::string id;
        Tile start;
        Side door = Side::none;
        bool is_stored = false;
    };
    struct Move {
        Stand before, after;
    };
    // Asks who of all that stand there could go where.
    using Search = std::function<std::vector<MakesWay>(std::span<const StandingRoom>)>;
    std::vector<Move> whoMoves(const Search& search) const;
    std::vector<Move> whoMoves(int room_type, Tile size) const;
    bool begin(const std::vector<Move>& moves);
    static void slide(const Stand& there);
    void goBack();
    void sendFurnitureBack();

    std::vector<Owner*> owners_;
    // Where they stood before.
    std::vector<Stand> before_;
    engine::Registration watching_;
};
