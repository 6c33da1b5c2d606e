#include "app/sound/bustle.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <ranges>
#include <vector>

#include "app/sound/keys.h"
#include "engine/engine.h"
#include "engine/random.h"

namespace {

// Seconds, the shortest and the longest: nothing may tick like a clock.
struct Pause {
    double from, to;
    double draw() const { return from + (to - from) * engine::random().fraction(); }
};
constexpr Pause breath{1, 2.5};
// So much longer whoever is at the edge of the screen holds it: those in the middle come first.
constexpr double lets_others_speak = 0.5;

// A fee that comes this soon after the last one's rest is one of many, of which every other will do.
constexpr double one_of_many = 3;

Pause restOf(SoundId sound) {
    switch (sound) {
        case SoundId::fee:
            return {1.5, 2.5};
        case SoundId::cured:
            return {2, 4};
        case SoundId::door:
            return {3, 7};
        case SoundId::chatter:
            return {9, 18};
        case SoundId::sweeping:
        case SoundId::drink_bought:
        case SoundId::drinking:
            return {8, 14};
        case SoundId::crickets:
            return {12, 26};
        case SoundId::air:  // Each goes on until the next one is there: so nobody hears it twice.
        case SoundId::murmur:
            return {5, 9};
        case SoundId::far_away:
            return {5, 14};
        case SoundId::cough:
        case SoundId::fart:
        case SoundId::birds:
        case SoundId::consultation:  // Of no room are there so many.
            return {20, 40};
        case SoundId::pharmacy:  // Every hospital has one, and hardly a moment in which nobody is there.
            return {25, 40};
        case SoundId::vomiting:
            return {40, 80};
        default:  // Machines, which go on and on. All that one says is heard every third time: once a minute.
            return {20, 30};
    }
}

// Pieces of the hospital's music that are alike, from 0 on: so many others are heard between two of them.
struct Alike {
    std::vector<std::size_t> pieces;
    std::ptrdiff_t others;
    bool has(std::size_t piece) const { return std::ranges::count(pieces, piece) > 0; }
};
const std::array alike = {Alike{{3, 4, 6, 10}, 3},  // they put one to sleep
                          Alike{{0, 10}, 5}};       // the tune of the house

}  // namespace

bool Bustle::takes(SoundId sound, double now, double away) {
    // What goes well is heard however busy it is, as is what lies under all the rest. They keep nobody else
    // from being heard.
    using enum SoundId;
    constexpr std::array always_heard = {fee, cured, air, murmur, far_away, crickets};
    const bool is_always_heard = std::ranges::find(always_heard, sound) != always_heard.end();
    double& rests_until = rests_until_[sound];
    const bool breathes = now < breathes_until_ + away * lets_others_speak;
    if ((breathes && !is_always_heard) || now < rests_until) return false;
    if (!is_always_heard) breathes_until_ = now + breath.draw();
    const bool thins_out = sound == SoundId::fee && now - rests_until < one_of_many;
    rests_until = now + restOf(sound).draw() * (thins_out ? 2 : 1);
    return true;
}

float Refrain::pitch(SoundId sound, int key) {
    // In half tones. From G up to C or down to D, all of these stay in the scale of the music.
    constexpr std::array steps = {0, -3, 2, 0, -5, 2, -3};
    return std::exp2(static_cast<float>(nearby(steps[sung_[sound]++ % steps.size()] + key)) / 12);
}

Medley::Medley(std::size_t pieces) : order_(pieces) {
    std::iota(order_.begin() + 1, order_.end(), 0);
    order_.front() = pieces - 1;
    // Any of them may be the first.
    std::ranges::swap(order_.back(), order_[engine::random().between(0, static_cast<int>(pieces) - 1)]);
}

void Medley::goOn(std::size_t pieces) {
    while (order_.size() < pieces) order_.insert(order_.begin(), order_.size());
    const auto fits = [this](std::size_t piece) {
        return std::ranges::none_of(alike, [this, piece](const Alike& some) {
            const auto heard = order_ | std::views::reverse | std::views::take(some.others);
            return some.has(piece) &&
                   std::ranges::any_of(heard, [&some](std::size_t one) { return some.has(one); });
        });
    };
    // One of those that were heard longest ago, or the next one that fits.
    const auto first = order_.begin(), last = first + std::ssize(order_) / 4 + 1;
    const auto others = std::stable_partition(first, last, fits);
    const auto next = others == first
                          ? std::find_if(last, order_.end() - 1, fits)
                          : first + engine::random().between(0, static_cast<int>(others - first) - 1);
    std::rotate(next, next + 1, order_.end());
}

std::optional<float> Heap::pitch(double now) {
    // So many fall at once that one would hear a rattle.
    constexpr double told_apart = 0.085;
    if (now - last_ < told_apart) return {};
    // Metal has no notes: it only gets brighter.
    constexpr std::array steps = {1.f, 1.06f, 1.12f, 1.19f, 1.26f, 1.33f};
    constexpr double together = 1.6;
    const bool on_the_heap = now - last_ < together;
    step_ = on_the_heap ? std::min(step_ + 1, steps.size() - 1) : 0;
    // No two heaps are alike.
    if (!on_the_heap) lowest_ = 0.97f + 0.06f * static_cast<float>(engine::random().fraction());
    last_ = now;
    return lowest_ * steps[step_];
}
