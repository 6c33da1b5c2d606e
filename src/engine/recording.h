#pragma once

#include <SDL_mixer.h>

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// An effect as the device plays it, in stereo and floats.
class Recording {
 public:
    explicit Recording(const std::string& path);

    // Nothing when the file can't be read.
    Mix_Chunk* whole() const { return whole_.get(); }
    // So many times as high. Nobody knocks twice in the same way: what `varies` is a little higher or lower
    // each time.
    Mix_Chunk* take(double pitch, bool varies);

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
    std::map<double, Take> takes_;
    std::size_t next_ = 0;
};

}  // namespace engine
