#include "app/sound/bustle.h"

#include "engine/engine.h"
#include "engine/random.h"

namespace {

// Seconds, the shortest and the longest: nothing may tick like a clock.
struct Pause {
    double from, to;
    double draw() const { return from + (to - from) * engine::random().fraction(); }
};
constexpr Pause breath{1, 2.5};

Pause restOf(SOUND_TYPE sound) {
    switch (sound) {
        case SOUND_TYPE::DOOR_MUSIC:
        case SOUND_TYPE::CHATTER:
            return {3, 7};
        case SOUND_TYPE::SWEEP_SOUND:
        case SOUND_TYPE::BUY_BEVERAGE:
        case SOUND_TYPE::DRINKING_SOUND:
            return {8, 14};
        case SOUND_TYPE::COUGH:
            return {20, 40};
        case SOUND_TYPE::VOMIT_SOUND:
            return {40, 80};
        default:  // Machines, which go on and on.
            return {12, 24};
    }
}

}  // namespace

bool Bustle::takes(SOUND_TYPE sound, double now) {
    double& rests_until = rests_until_[sound];
    if (now < breathes_until_ || now < rests_until) return false;
    breathes_until_ = now + breath.draw();
    rests_until = now + restOf(sound).draw();
    return true;
}
