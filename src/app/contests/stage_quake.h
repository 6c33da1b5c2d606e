#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"

class Room;

// The earthquake of a challenge stage: the ground shakes, and one of the rooms lies in ruins until the stage
// is over.
class StageQuake {
 public:
    StageQuake();

    // Every two minutes one may come, and sooner or later does.
    void second();
    // The stage goes on after a reload, or after the game was closed: what lay in ruins still does.
    void ruinAgain();
    // The stage is over, and every room stands again.
    void end();

 private:
    void shake();
    void strike();
    void show(const Room& room);
    // Dust hides how it falls.
    static void cover(const Room& room);

    std::map<std::string, engine::Handle<>> ruins_;
    std::vector<engine::Registration> listening_;
    engine::Registration striking_;
};
