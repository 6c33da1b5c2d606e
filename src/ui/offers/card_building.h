#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

// The little house of the cards, where each day's gift waits.
class CardBuilding : public SessionModule<CardBuilding> {
 public:
    void begin();

 private:
    void show();
    void presentFirst();

    engine::Handle<engine::Sprite> sign_;
    // It leads here for the first time, instead of the sign.
    engine::Handle<> marker_;
    bool waits_ = false;
    std::vector<engine::Registration> listening_;
};
