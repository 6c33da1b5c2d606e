#pragma once

#include <memory>

#include "app/rooms/room.h"

// A room of the player.
class OwnRoom final : public Room {
 public:
    using Room::Room;

 private:
    void tapped() override;
    void chooseDoor() override;
    void answerTap();
};

// The rescue machine (type 303): no walls, no door, nobody works there. It is the same in everybody's
// hospital.
class Mortuary final : public Room {
 public:
    using Room::Room;

 private:
    void tapped() override;
    void chooseDoor() override;
};

// A room of the hospital that the player visits: a tap tells what it is.
class VisitedRoom final : public Room {
 public:
    using Room::Room;
    void begin(const RoomRecord& record) override;

 private:
    void tapped() override;
    void chooseDoor() override {}
    bool keepsDoorFree() const override { return false; }
};

// A room for the hospital on show, which it joins at once. Null, with a line in the log, for a type that no
// room can have.
std::unique_ptr<Room> makeRoom(const RoomLook& look);
