#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/sprite.h"
#include "framework/session.h"

// Where snow lies, some of it falls now and then: a few soft flakes over what one sees of the map.
class Snowfall : public SessionModule<Snowfall> {
 public:
    // Whether it is the season for it.
    void show(bool snows);

 private:
    void fall(double seconds);

    engine::Handle<> sky_;
    std::vector<engine::Handle<engine::Sprite>> flakes_;
    double time_ = 0;
};
