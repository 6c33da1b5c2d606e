#pragma once

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// The season pass on the map and over it: its building, with a sign while something waits there, and a plate
// for each quest that is done.
class SeasonPassNews : public SessionModule<SeasonPassNews> {
 public:
    void begin();
    // On its last three days, once a day, of what would be lost.
    void remind();

 private:
    static engine::Node* showComplete(int quest);
    void showSign();

    engine::Handle<> sign_;
    engine::Registration ticking_, showing_;
};
