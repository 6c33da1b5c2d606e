#pragma once

#include "app/placing/buttons_around.h"
#include "app/rooms/room_view.h"

// What the player can do with a room.
class RoomButtons final : public ButtonsAround {
 public:
    RoomButtons(RoomView& room, RoomPanel panel);

    void setButtonEnabled(RoomButton button, bool enabled);

 private:
    void describe(const RoomLook& look);
    void promise(const RoomLook& look);
};
