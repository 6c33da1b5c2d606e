/*
 * Plays one touch on the stage: tap begins it, and each advance moves it to the slipped point
 * until its time is up and it ends.
 */
#include "engine/finger.h"

#include "engine/engine.h"
#include "engine/stage.h"

namespace engine {

namespace {
constexpr double shortest = 0.05, longest = 0.2;
constexpr int farthest = 4;
}  // namespace

void Finger::tap(Point at) {
    at_ = at;
    slip_ = {static_cast<float>(chance_.between(-farthest, farthest)),
             static_cast<float>(chance_.between(-farthest, farthest))};
    // A fraction of 0.5 gives 0.125 seconds.
    left_ = shortest + (longest - shortest) * chance_.fraction();
    stage().touch(0, Touch::Phase::began, at);
}

void Finger::advance(double seconds) {
    if (!isDown()) return;
    stage().touch(0, Touch::Phase::moved, at_ + slip_);
    left_ -= seconds;
    if (!isDown()) stage().touch(0, Touch::Phase::ended, at_ + slip_);
}

}  // namespace engine
