#pragma once

#include <string>

#include "framework/session.h"
#include "net/interfaces/room_worth.h"

// Tells beside a room that is being placed what its card has promised.
class RoomWorth final : public SessionModule<RoomWorth>, public interfaces::RoomWorth {
 public:
    RoomWorth() : registration_(Services::registerInterface<interfaces::RoomWorth>(*this)) {}
    std::string ofAnother(int room_type) override;

 private:
    engine::Registration registration_;
};
