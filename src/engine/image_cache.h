#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>

#include "engine/builders.h"
#include "engine/files.h"
#include "engine/image.h"

namespace engine {

// Every image file that is in use, by name. They are read beside the game, which waits only for those that it
// draws. A missing or broken one is logged once and shown as a plate.
class ImageCache {
 public:
    // `scale` is that of the canvas, in device pixels a point: images are kept at the size they are shown.
    ImageCache(FindFile find, float scale) : find_(std::move(find)), scale_(scale) {}

    // Never null.
    ImagePtr get(const std::string& name);
    // For where it is shown larger than it is: with all pixels that are stored, or from the large drawing
    // that lies beside it ("face_large.png" beside "face.png"). As large in points as the other.
    ImagePtr getLarge(const std::string& name);

    // An image that something still shows lives on with it alone.
    void drop(const std::string& name) { images_.erase(name), large_.erase(name); }
    void dropUnused();
    void dropAll() { images_.clear(), large_.clear(); }

    // Drops all: whoever shows one gets it anew, or sees it drawn a little less sharp.
    void setScale(float scale);
    float scale() const { return scale_; }

 private:
    // Null when that fails, and `fault` says why.
    using Load = std::function<std::unique_ptr<Image>(std::string& fault)>;
    ImagePtr coming(const std::string& name, Size size, float scale, Load load);

    FindFile find_;
    float scale_;
    std::unordered_map<std::string, ImagePtr> images_, large_;
    std::array<Worker, 3> readers_;
    std::size_t next_ = 0;
};

}  // namespace engine
