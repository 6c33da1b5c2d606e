#pragma once

#include "engine/registration.h"
#include "framework/session.h"

// The place on the map that belongs to the event of the season, and leads to its window.
class SeasonPlace : public SessionModule<SeasonPlace> {
 public:
    void init();

 private:
    void show();

    engine::Registration seasons_, travels_;
};
