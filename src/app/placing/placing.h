#pragma once

#include <functional>
#include <optional>

#include "app/placing/placing_drag.h"
#include "data/map/tile.h"
#include "engine/node.h"
#include "engine/registration.h"

// Something that has no place of its own: it follows the finger over the map, and is tested on every tile.
// Rooms and devices go the same way:
//
//     placing_.standInView();
//     placing_.pickUp();                    in hand: `tested` says on every tile whether it fits
//     if (placing_.fits()) placing_.letGo();    the player confirms, and the server is asked
//     placing_.pickUp(home);                it has refused: back into the hand
class Placing {
 public:
    Placing(engine::Node& thing, Tile size, std::function<void(bool fits)> tested);

    void standOn(Tile start) { drag_.standOn(start); }
    // In the middle of the screen, or beside it where something else stands.
    void standInView();
    // The ground under it.
    TileRect here() const { return {drag_.tile(), size_}; }

    // `home` is where it was lifted: there it can always go back.
    void pickUp(std::optional<Tile> home = {});
    void letGo();
    bool inHand() const { return in_hand_; }
    bool isHome() const;
    // Tests once more: something may have come there since.
    bool fits();

    // True when the finger has dropped it on the tray of the layout editor.
    bool touched(const engine::Touch& touch);
    // This finger took it out of a menu, and goes on holding it.
    void follow(const engine::Touch& touch);

 private:
    engine::Handle<> thing_;
    const Tile size_;
    std::function<void(bool fits)> tested_;
    PlacingDrag drag_;
    std::optional<Tile> home_;
    bool in_hand_ = false;
};

// Puts something on the ground of the hospital on show, for as long as the registration lasts.
engine::Registration takeGround(TileRect footprint, TileType type);
