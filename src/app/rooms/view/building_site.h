#pragma once

#include <functional>

#include "engine/node.h"

// A room that is built, or built anew, with its builders at work. It stands in the room's place and covers
// all of it.
class BuildingSite : public engine::Node {
 public:
    enum class Kind { build, upgrade };

    BuildingSite(Kind kind, engine::Size room);

    // It has just been put there, and is heavy.
    void land();
    // Dust rises until nothing is seen; then `appear` shows the room, the dust settles, a builder is glad,
    // and all is gone.
    void clear(std::function<void()> appear);

 private:
    engine::Node& addWorker(const char* frames, engine::Point place, double frame_seconds);
    void cheer();
    void puff(engine::Point from, engine::Point way);
};
