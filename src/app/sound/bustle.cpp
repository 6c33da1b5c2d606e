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

Pause restOf(SoundId sound) {
    switch (sound) {
        case SoundId::fee:
            return {1.5, 2.5};
        case SoundId::door:
        case SoundId::chatter:
            return {3, 7};
        case SoundId::sweeping:
        case SoundId::drink_bought:
        case SoundId::drinking:
            return {8, 14};
        case SoundId::murmur:
            return {8, 15};
        case SoundId::cough:
        case SoundId::birds:
            return {20, 40};
        case SoundId::vomiting:
            return {40, 80};
        default:  // Machines, which go on and on.
            return {12, 24};
    }
}

}  // namespace

bool Bustle::takes(SoundId sound, double now) {
    // What comes in is heard however busy it is, and keeps nobody else from being heard.
    const bool is_fee = sound == SoundId::fee;
    double& rests_until = rests_until_[sound];
    if ((now < breathes_until_ && !is_fee) || now < rests_until) return false;
    if (!is_fee) breathes_until_ = now + breath.draw();
    rests_until = now + restOf(sound).draw();
    return true;
}
