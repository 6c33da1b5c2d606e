/*
 * Looks up the key of a piece of music at a given second, and turns keys into small shifts of
 * pitch.
 */
#include "app/sound/keys.h"

#include <cmath>
#include <cstdlib>
#include <sstream>

#include "engine/engine.h"
#include "engine/files.h"

Keys::Keys() {
    std::istringstream lines(engine::files().read("sound/keys.txt").value_or(""));
    std::string music;
    double from = 0;
    int key = 0;
    while (lines >> music >> from >> key) keys_[music][from] = key;
}

int Keys::at(const std::string& music, double seconds) const {
    const auto found = keys_.find(music);
    if (found == keys_.end()) return 0;
    const auto next = found->second.upper_bound(seconds);
    // Before the first entry the key counts as 0.
    return next == found->second.begin() ? 0 : nearby(std::prev(next)->second);
}

int nearby(int half_tones) {
    // Folds into -6 to 5: 7 becomes -5, and 6 becomes -6.
    return ((half_tones + 6) % 12 + 12) % 12 - 6;
}

Tuned tunedTo(int key) {
    constexpr int fourth = 5;
    const int from_c = nearby(key), from_f = nearby(key - fourth);
    // Key 7 gives -5 and 2: the second is nearer.
    const bool higher = std::abs(from_f) < std::abs(from_c);
    return {higher ? 1u : 0u, std::exp2(static_cast<float>(higher ? from_f : from_c) / 12)};
}
