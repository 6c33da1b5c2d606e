#pragma once

#include <map>
#include <vector>

#include "data/map/tile.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

// The locked lands of the hospital on show: a meadow grows on each, and a lock stands on it. A tap on the
// lock leads to the window that opens the land, or says what is still missing.
class PlotLocks : public SessionModule<PlotLocks> {
 public:
    void begin(int scene);
    void changeScene(int scene);
    // A lock that would peep out from under one of these, as on the screen, isn't shown.
    void stayClearOf(const std::vector<engine::Rect>& buttons);

 private:
    void update();
    void grow(Land land);

    int scene_ = 0;
    std::map<Land, engine::Handle<engine::Sprite>> meadows_;
    engine::Handle<> locks_;
    std::vector<engine::Registration> listening_;
};
