/*
 * Loads a sound file whole and computes copies of it that play higher or lower, by reading its
 * frames in steps of the pitch. take() reads the loaded chunk directly, so it needs a recording
 * whose whole() isn't null.
 */
#include "engine/recording.h"

#include <algorithm>

namespace engine {

Recording::Recording(const std::string& path) : whole_(Mix_LoadWAV(path.c_str()), Mix_FreeChunk) {}

Recording::Take Recording::take(double pitch) const {
    const auto* const frames = reinterpret_cast<const Frame*>(whole_->abuf);
    const std::size_t count = whole_->alen / sizeof(Frame);
    Take take;
    take.frames.reserve(static_cast<std::size_t>(static_cast<double>(count) / pitch) + 1);
    // At pitch 2, four frames are read at 0 and 2; the bound keeps frames[i + 1] inside.
    for (double at = 0; at + 1 < static_cast<double>(count); at += pitch) {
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
    // The chunk only points into take.frames, so both must live together; moving the vector keeps
    // its buffer in place.
    take.chunk.reset(Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(take.frames.data()),
                                       static_cast<Uint32>(take.frames.size() * sizeof(Frame))));
    return take;
}

}  // namespace engine
