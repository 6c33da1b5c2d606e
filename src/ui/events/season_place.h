#pragma once

#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

class EntryBuilding;

// The place on the map that belongs to the event of the season, and leads to its window.
class SeasonPlace : public SessionModule<SeasonPlace> {
 public:
    void init();

 private:
    void show();
    void showSign(EntryBuilding& building);

    engine::Handle<engine::Sprite> sign_;
    engine::Registration seasons_, travels_;
};
