#pragma once

#include <string_view>

#include "data/seasons.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

class EntryBuilding;

// In the names of its pictures.
std::string_view nameOf(Season season);
int windowOf(Season season);
// What stands on the map while it runs.
std::string pictureOf(Season season);
// Whether there is something to do in it today: it runs, or what the player has collected can still be spent.
bool isOfUse(Season season);
// Guests come to the own hospital, and so does whoever is hired. On a visit the player reads it.
bool isHomeOrTold();

// The place on the map that belongs to the event of the season, and leads to its window.
class SeasonPlace : public SessionModule<SeasonPlace> {
 public:
    void begin();

 private:
    void show();
    void showSign(EntryBuilding& building);

    engine::Handle<engine::Sprite> sign_;
    engine::Registration seasons_, travels_, spends_;
};
