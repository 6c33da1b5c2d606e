#include "engine/walls.h"

#include <algorithm>

namespace engine {
namespace {

// In samples, 44100 a second: no two have much in common, or the room would have a note of its own.
constexpr std::array<std::size_t, 4> ways = {1116, 1277, 1422, 1557};
constexpr std::array<std::size_t, 2> corners = {556, 225};
constexpr std::size_t other_ear = 23;

constexpr float keeps = 0.7f, darkens = 0.35f, scatters = 0.5f;
// With this, all that comes back of a sound is as loud as the sound.
constexpr float evens_out = 0.35f;
// Below some 200 hertz a room only booms.
constexpr float booms = 0.03f;

constexpr std::size_t rings_for = 2 * 2 * 44100;

}  // namespace

Walls::Walls() {
    for (std::size_t ear = 0; ear < ears_.size(); ++ear) {
        for (std::size_t i = 0; i < ways.size(); ++i)
            ears_[ear].echoes[i].samples.resize(ways[i] + ear * other_ear);
        for (std::size_t i = 0; i < corners.size(); ++i)
            ears_[ear].scattered[i].samples.resize(corners[i] + ear * other_ear);
    }
}

void Walls::hear(const float* samples, std::size_t count, float share) {
    if (heard_.size() < count) heard_.resize(count);
    for (std::size_t i = 0; i < count; ++i) heard_[i] += share * samples[i];
    rings_ = rings_for;
}

float Walls::back(Ear& ear, float sample) {
    ear.low += booms * (sample - ear.low);
    sample = evens_out * (sample - ear.low);
    float sum = 0;
    for (Line& line : ear.echoes) {
        float& here = line.samples[line.at];
        sum += here;
        line.last = here + darkens * (line.last - here);
        here = sample + keeps * line.last;
        line.at = (line.at + 1) % line.samples.size();
    }
    for (Line& line : ear.scattered) {
        float& here = line.samples[line.at];
        const float before = here;
        here = sum + scatters * before;
        sum = before - scatters * here;
        line.at = (line.at + 1) % line.samples.size();
    }
    return sum;
}

void Walls::answer(float* samples, std::size_t count, float volume) {
    if (rings_ == 0) return;
    rings_ -= std::min(rings_, count);
    if (heard_.size() < count) heard_.resize(count);
    // A part of what is on the left comes back from the right.
    constexpr float across = 0.4f;
    for (std::size_t i = 0; i + 1 < count; i += 2) {
        const float left = heard_[i], right = heard_[i + 1];
        samples[i] += volume * back(ears_[0], left + across * (right - left));
        samples[i + 1] += volume * back(ears_[1], right + across * (left - right));
    }
    std::ranges::fill(heard_, 0.f);
}

}  // namespace engine
