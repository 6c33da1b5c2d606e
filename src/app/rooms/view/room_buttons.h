#pragma once

#include "app/rooms/room_view.h"

// The buttons around a room. They stand beside it on the map, are as large at every zoom, and never leave the
// screen while the room is on it.
class RoomButtons : public engine::Node {
 public:
    RoomButtons(RoomView& room, RoomPanel panel);

    void setButtonEnabled(RoomButton button, bool enabled);

 protected:
    void entered() override;

 private:
    void describe(const RoomLook& look);
    void follow();

    engine::Handle<RoomView> room_;
    // How far the room's picture reaches beyond its floor.
    const float above_, below_;
    engine::Node& panel_;
};
