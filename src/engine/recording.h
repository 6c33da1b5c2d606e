#pragma once

#include <SDL_mixer.h>

#include <memory>
#include <string>
#include <vector>

namespace engine {

// An effect as the device plays it, in stereo and floats.
class Recording {
    using Chunk = std::unique_ptr<Mix_Chunk, decltype(&Mix_FreeChunk)>;
    struct Frame {
        float left, right;
    };

 public:
    struct Take {
        std::vector<Frame> frames;
        Chunk chunk{nullptr, Mix_FreeChunk};
    };

    explicit Recording(const std::string& path);

    // Nothing when the file can't be read.
    Mix_Chunk* whole() const { return whole_.get(); }
    // So many times as high.
    Take take(double pitch) const;

 private:
    Chunk whole_;
};

}  // namespace engine
