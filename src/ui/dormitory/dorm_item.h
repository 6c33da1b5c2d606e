#pragma once

#include <array>

#include "data/dormitories.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

class EntryBuilding;

// The dormitories on the map: a bay for each room, and whoever sleeps there looks out of it. A closed one
// offers to be opened.
class DormItems : public SessionModule<DormItems> {
 public:
    // When the grounds are there.
    void begin();

    // The player wants to open this one: what it is, and what it costs.
    static void offer(int dormitory);

 private:
    void draw(int dormitory);

    std::array<engine::Handle<EntryBuilding>, dormitories> buildings_;
    std::array<engine::Handle<>, dormitories> rooms_;
    engine::Registration listening_;
};
