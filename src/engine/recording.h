#pragma once

#include <SDL_mixer.h>

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// An effect as the device plays it, in stereo and floats. Nobody knocks twice in the same way: so there are
// takes of it, each a little higher or lower.
class Recording {
 public:
    explicit Recording(const std::string& path);

    // Nothing when the file can't be read.
    Mix_Chunk* whole() const { return whole_.get(); }
    Mix_Chunk* nextTake();

 private:
    using Chunk = std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)>;
    struct Frame {
        float left, right;
    };
    struct Take {
        std::vector<Frame> frames;
        Chunk chunk{nullptr, Mix_FreeChunk};
    };
    Take play(double speed) const;

    Chunk whole_;
    std::array<Take, 4> takes_;
    std::size_t next_ = 0;
};

}  // namespace engine
