#pragma once

#include <cstdint>
#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/image.h"

namespace engine {

// Where a frame lies in its picture, and how much empty margin was cut away around it, in pixels.
struct FrameBox {
    int x = 0, y = 0, width = 0, height = 0, left = 0, top = 0, fullWidth = 0, fullHeight = 0;

    friend bool operator==(const FrameBox&, const FrameBox&) = default;
};

// A picture with frames in it. It is in memory only while they are needed.
struct SheetPicture {
    std::string path;
    // Frames that look alike are kept once.
    std::vector<FrameBox> boxes;
    // One for each box, once it has been read for that scale; null where that failed.
    std::vector<ImagePtr> images;
    float scale = 0;
    // Set while it is being read beside the game.
    struct Read {
        std::vector<ImagePtr> images;
        float scale = 0;
        std::string fault;
    };
    std::future<Read> coming;
    // Counts with the cache's rounds of tidying.
    std::uint64_t lastShown = 0;

    bool shown() const;
    std::size_t bytes() const;
};
using SheetPicturePtr = std::shared_ptr<SheetPicture>;

// Reads a picture and cuts its frames. It touches nothing else, so it may run beside the game.
SheetPicture::Read readFrames(const std::string& path, const std::vector<FrameBox>& boxes, float scale);

// A name in front of its last digits, and these: "walk_0012" is number 12 of "walk_", with four digits. -1
// where there are none.
struct FrameName {
    std::string_view series;
    int number = -1, digits = 0;

    explicit FrameName(std::string_view name);
};

// The frames of a sheet by their names, as its text file gives them. For each of its pictures that has a line
// `image walk.png`, a file beside it, and then a line for each frame, `name x y width height left top
// full_width full_height`.
class Sheet {
 public:
    struct Frame {
        int number = -1, digits = 0;
        SheetPicturePtr picture;
        int box = 0;

        const FrameBox& look() const { return picture->boxes[box]; }
    };
    using Series = std::vector<Frame>;

    // What is wrong with it is added to `faults`; its good frames are there all the same.
    Sheet(const std::string& path, std::vector<std::string>& faults);

    // Sorted by their numbers; null when there are none of that name.
    const Series* series(std::string_view name) const;
    const std::unordered_map<std::string, Series>& all() const { return series_; }

 private:
    std::unordered_map<std::string, Series> series_;
};

}  // namespace engine
