#include "engine/recording.h"

#include <array>
#include <cmath>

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
        take.frames.push_back({std::lerp(frames[i].left, frames[i + 1].left, part),
                               std::lerp(frames[i].right, frames[i + 1].right, part)});
    }
    take.chunk.reset(Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(take.frames.data()),
                                       static_cast<Uint32>(take.frames.size() * sizeof(Frame))));
    return take;
}

}  // namespace engine
