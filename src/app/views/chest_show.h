#pragma once

#include <vector>

#include "engine/node.h"
#include "framework/session.h"

namespace engine {
class Sprite;
}

// Presents what the player has just got out of a chest: fireworks, the goods with their names, and up they
// go.
class ChestShow : public SessionModule<ChestShow> {
 public:
    // Over the whole screen, one at a time: another one that is asked for meanwhile is dropped. Windows below
    // can be used.
    void show(const std::vector<int>& items, int of_each);
    bool running() const { return static_cast<bool>(veil_); }

    // Out of a key box of the union. At the end the box shows `after`, and `mask` hides.
    void showFromBox(int item, int count, engine::Sprite& box, const std::string& after, engine::Node& mask);

 private:
    engine::Handle<> veil_;
};
