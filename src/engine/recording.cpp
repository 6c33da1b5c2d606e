#include "engine/recording.h"

#include <algorithm>
#include <array>

namespace engine {

Recording::Recording(const std::string& path) : whole_(Mix_LoadWAV(path.c_str()), Mix_FreeChunk) {}

Mix_Chunk* Recording::take(double pitch, bool varies) {
    // Neighbours lie apart.
    constexpr std::array speeds = {1., 1.035, 0.975, 1.015};
    if (varies) pitch *= speeds[next_++ % speeds.size()];
    if (!whole_ || pitch == 1) return whole_.get();
    Take& take = takes_[pitch];
    if (!take.chunk) take = play(pitch);
    return take.chunk.get();
}

Recording::Take Recording::play(double speed) const {
    const auto* const frames = reinterpret_cast<const Frame*>(whole_->abuf);
    const std::size_t count = whole_->alen / sizeof(Frame);
    Take take;
    for (double at = 0; at + 1 < static_cast<double>(count); at += speed) {
        const auto i = static_cast<std::size_t>(at);
        const float part = static_cast<float>(at - static_cast<double>(i));
        // A straight line between two samples would take away what is high.
        const Frame &before = frames[i > 0 ? i - 1 : 0], &after = frames[std::min(i + 2, count - 1)];
        const auto curve = [&](float Frame::*ear) {
            const float a = before.*ear, b = frames[i].*ear, c = frames[i + 1].*ear, d = after.*ear;
            return b + part / 2 * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
        };
        take.frames.push_back({curve(&Frame::left), curve(&Frame::right)});
    }
    take.chunk.reset(Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(take.frames.data()),
                                       static_cast<Uint32>(take.frames.size() * sizeof(Frame))));
    return take;
}

}  // namespace engine
