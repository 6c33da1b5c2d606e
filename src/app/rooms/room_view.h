#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "app/placing/marks.h"
#include "data/map/tile.h"
#include "data/rooms.h"
#include "engine/node.h"

// What a room looks like from outside.
struct RoomLook {
    int type = 0;
    int level = 0;
    int wallpaper = WallpaperRow::of_new_rooms;
    Side door = Side::none;
    // In another player's hospital the doors stay shut and the signs hold still.
    bool visited = false;
};

// What stands around a room while the player does something with it.
enum class RoomPanel {
    none,
    operation,       // upgrade, info, wallpaper, move
    placing,         // cancel, confirm
    lifted,          // remove, store, confirm
    from_warehouse,  // remove, store back, confirm
    doors,           // cancel
};
enum class RoomButton { upgrade, info, wallpaper, move, cancel, remove, store, store_back, confirm };

// The picture of a room. The room tells it what happens, one call for each change; the picture draws it and
// says which of its buttons and doors the player touched. It is a node of 32 by 16 points a tile that stands
// on the middle of its lower edge, and it knows neither the server nor the ground.
//
// This class alone is a room that nobody sees: the tests use it.
class RoomView : public engine::Node {
 public:
    RoomView(const RoomLook& look, Tile size);

    // --- What the player touched. The room itself listens for taps and drags on the node.

    std::function<void(RoomButton)> pressed;
    std::function<void(Side)> doorChosen;
    std::function<void(int bed)> careStopped;
    std::function<void()> staffWanted;

    // --- How it is built.

    virtual void setWallpaper(int wallpaper) { look_.wallpaper = wallpaper; }
    virtual void setLevel(int level) { look_.level = level; }
    // The walls with the door on that side; without a side they are whole.
    virtual void setDoor(Side side) { look_.door = side; }
    const RoomLook& look() const { return look_; }
    // Characters inside the room are children of this one.
    virtual engine::Node& floor() { return *this; }
    // Inside the room tiles count from its own (0, 0), and points from the corner of its picture.
    engine::Point tileToPosition(Tile tile) const;

    // --- While it is placed.

    enum class Fit { none, free, taken };
    // Arrows and the colours of the floor say whether it can stand there, and what is in its way; `none`
    // takes them away.
    virtual void showFit(Fit, const Hindrance& = {}) {}
    // Doors on these sides wait for a tap, the first with the largest sign; an empty list ends it.
    virtual void offerDoors(const std::vector<Side>&) {}
    // A hand points at the door on offer there, or at none.
    virtual void showDoorHint(Side) {}

    virtual void showPanel(RoomPanel) {}
    virtual void setButtonEnabled(RoomButton, bool) {}

    // --- What goes on in it.

    // An answer is awaited.
    virtual void showWaiting(bool) {}
    enum class Scaffold { none, build, upgrade };
    // When the builders leave, smoke hides how the room comes back.
    virtual void showScaffold(Scaffold) {}
    // Whoever should work here is not there.
    virtual void showStaffAbsent(bool) {}
    // Whether its lamps are on only while somebody is treated. Until it is told, they always are.
    virtual void lampsFollowWork(bool) {}
    // The level, with a sparkle when the next one can be had.
    virtual void showLevel(bool /*visible*/, bool /*sparkle*/) {}
    virtual void openDoor() {}

    // The furniture at a place moves while somebody works there.
    virtual void playCure(bool /*on*/, int /*place*/) {}
    virtual void stopAllCureAni() {}
    // Somebody is in the inner room (type 205).
    virtual void MartialArtsRoom(bool /*inside*/) {}
    // What a failed treatment takes out of the room for a while (type 206).
    virtual void showFurniture(bool /*shown*/) {}
    // The button that ends the intensive care on bed 1 to 3 (type 305).
    virtual void showIcuStop(int /*bed*/, bool /*shown*/) {}

 private:
    RoomLook look_;
};

using RoomViewPtr = std::unique_ptr<RoomView, engine::Retire>;
// The picture of a room: on the map, and in the windows that show one. Null for a type without an interior.
RoomViewPtr makeRoomView(const RoomLook& look);
