#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// The three boxes that members open with their keys, over a page of the unions' window.
void showKeyBoxes(engine::Panel& page);

// Tells of a key that the player has earned, and leads to its box.
class UnionKeyReward : public SessionModule<UnionKeyReward> {
 public:
    void listen();
    void begin(int key);

 private:
    engine::Registration earned_;
};
