#pragma once

#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "app/placing/marks.h"
#include "app/placing/placing_drag.h"
#include "data/map/tile.h"
#include "engine/node.h"
#include "engine/registration.h"

struct Plot;

// How something comes to its place on the map: it follows the finger, is tested on every tile, and takes its
// ground where the player leaves it. Rooms and devices go the same way:
//
//     placing_.standInView();
//     placing_.pickUp();             in hand: `tested` says on every tile whether it fits
//     if (!placing_.fits()) return;  the player confirms
//     placing_.letGo();
//     placing_.stand();              and the server is asked
//     placing_.pickUp(home);         it has refused: back into the hand
class Placing {
 public:
    // What a place has to have, beside free ground.
    using Suits = std::function<bool(TileRect here)>;

    // Where it is expected, the best place first.
    using Usual = std::function<std::vector<Tile>()>;

    // `kind` is what it makes of its ground. Where one of the `usual` places is free, the first is offered.
    Placing(engine::Node& thing, Tile size, TileType kind, std::function<void(bool fits)> tested,
            Suits suits = {}, Usual usual = {});

    void standOn(Tile start) { drag_.standOn(start); }
    // Where it fits, as near to the middle of the screen as can be. The map moves on to a place that lies off
    // the screen. False when there is none: it then hangs in the middle.
    bool standInView();
    // Whether there is such a place. The map keeps still.
    bool fitsSomewhere() { return placeInView().has_value(); }
    // Where something stands, while all that is free would put people out of sight who wait before a door.
    std::vector<TileRect> worthClearing() const;
    // The ground under it.
    TileRect here() const { return {drag_.tile(), size_}; }

    // --- On its ground.

    // Takes what is under it.
    void stand();
    // The ground is free again; the thing stays where it is.
    void leaveGround();
    // Where it stands, or stood last.
    TileRect footprint() const { return {start_, size_}; }
    // Nobody lifts what can't be reached: the player is told so.
    bool isShutIn() const;

    // --- In the player's hand.

    // `home` is where it was lifted: there it can always go back.
    void pickUp(std::optional<Tile> home = {});
    void letGo();
    bool inHand() const { return in_hand_; }
    bool isHome() const;
    void goHome();
    // The player wants it there.
    void moveTo(Tile start);
    // Tests once more: something may have come there since.
    bool fits();
    // Why it doesn't.
    Hindrance hindrance() const;

    // True when the finger has dropped it on the tray of the layout editor.
    bool touched(const engine::Touch& touch);
    // This finger took it out of a menu, and goes on holding it.
    void follow(const engine::Touch& touch);

 private:
    class Thrift;
    struct Place {
        Tile start;
        bool on_screen;
    };
    bool couldStand(TileRect there) const;
    std::vector<Tile> usualPlaces() const;
    std::optional<Place> placeInView();
    std::optional<Tile> freePlaceNear(Tile middle, int around, int farthest, bool on_screen,
                                      const Suits& wish = {}) const;
    void slipIntoPlace();
    void showHome();

    engine::Handle<> thing_;
    const Tile size_;
    const TileType kind_;
    std::function<void(bool fits)> tested_;
    const Suits suits_;
    const Usual usual_;
    PlacingDrag drag_;
    std::optional<Tile> home_;
    engine::Handle<> home_mark_;
    bool in_hand_ = false;
    Tile start_;
    // What is given back is exactly what was taken.
    engine::Registration ground_;
};

// Where a room could stand now without hiding anybody who waits, the best place first.
std::vector<Plot> goodPlots();

// Something on the map that could go: into the warehouse at once, or where the player sees to it.
struct Spare {
    int name = 0;
    bool is_stored = false;
    std::function<void()> lead;
};
// What was to be placed fits nowhere. The player hears its name, and how to make room.
void offerToMakeRoom(int name, const std::optional<Spare>& spare = {});
