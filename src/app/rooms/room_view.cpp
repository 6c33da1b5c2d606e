/*
 * Sizes a room's picture by its tiles, converts tiles to points in it, and makes the drawn version
 * if the type has a plan.
 */
#include "app/rooms/room_view.h"

#include "app/rooms/view/drawn_room.h"
#include "app/rooms/view/room_plan.h"

RoomView::RoomView(const RoomLook& look, Tile size) : look_(look) {
    setAnchor({0.5f, 0});
    setSize({static_cast<float>(size.x * 32), static_cast<float>(size.y * 16)});
}

// In a picture 128 points wide, tile (1, 0) gives (80, 16).
engine::Point RoomView::tileToPosition(Tile tile) const {
    return {size().width / 2 + static_cast<float>(16 * (tile.x - tile.y)),
            static_cast<float>(8 * (tile.x + tile.y + 1))};
}

RoomViewPtr makeRoomView(const RoomLook& look) {
    const RoomPlan* const plan = RoomPlans::getInstance().find(look.type);
    return plan ? engine::make<DrawnRoom>(look, *plan) : nullptr;
}
