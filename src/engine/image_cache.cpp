/*
 * Hands out images by name at once and lets their pixels follow. The size comes from the PNG file
 * itself, so a caller can lay out with it while a worker reads the rest. A Reading, shared by the
 * worker and the image, loads the file once, for whichever of the two comes first. Two maps keep
 * what was handed out, the usual images and the large ones, and one image can stand in both.
 */
#include "engine/image_cache.h"

#include <algorithm>
#include <mutex>

#include "engine/log.h"
#include "engine/picture_file.h"
#include "engine/png_size.h"
#include "engine/stand_in.h"
#include "engine/unseen.h"

namespace engine {

namespace {

// The search for the dot starts behind the last slash, so a dot in a folder's name is passed over:
// "a.b/face.png" gives "a.b/face_large.png". Without a slash, npos + 1 is 0 and the whole name is
// searched.
std::string largeDrawing(const std::string& name) {
    return name.substr(0, name.find('.', name.rfind('/') + 1)) + "_large.png";
}

Size sizeOf(PngSize pixels) {
    return {static_cast<float>(pixels.width) / storedScale, static_cast<float>(pixels.height) / storedScale};
}

// Whoever comes first reads it: somebody beside the game, or the game when it needs it.
template <class Load>
class Reading {
 public:
    Reading(std::string name, float scale, Load load)
        : name_(std::move(name)), scale_(scale), load_(std::move(load)) {}

    // The lock is held while loading, so a second caller waits until that is done; it then finds
    // load_ emptied and does nothing.
    void begin() {
        const std::lock_guard lock(guard_);
        if (load_) image_ = std::exchange(load_, nullptr)(fault_);
    }
    // To be called once, since it moves the image out.
    std::unique_ptr<Image> end() {
        begin();
        if (image_) return std::move(image_);
        logError("image " + name_ + ": " + fault_);
        return standIn(name_, scale_);
    }

 private:
    std::mutex guard_;
    std::string name_, fault_;
    float scale_;
    Load load_;
    std::unique_ptr<Image> image_;
};

}  // namespace

ImagePtr ImageCache::coming(const std::string& name, Size size, float scale, Load load) {
    const auto reading = std::make_shared<Reading<Load>>(name, scale_, std::move(load));
    // Only PNG files tell their size before they are read.
    if (size == Size{}) return reading->end();
    // While an Unseen exists nothing is queued, and the file is read when the image calls end().
    if (!Unseen::exists()) {
        readers_[next_++ % readers_.size()].add([reading] {
            // Nobody else may want it any more.
            if (reading.use_count() > 1) reading->begin();
        });
    }
    return Image::later(size, scale, [reading] { return reading->end(); });
}

ImagePtr ImageCache::get(const std::string& name) {
    ImagePtr& image = images_[name];
    if (image) return image;
    const std::string path = find_(name);
    image = coming(name, sizeOf(sizeOfPng(path)), std::min(scale_, storedScale),
                   [path, scale = scale_](std::string& fault) {
                       if (path.empty()) fault = "no such file";
                       return path.empty() ? nullptr : loadImage(path, scale, fault);
                   });
    return image;
}

ImagePtr ImageCache::getLarge(const std::string& name) {
    ImagePtr& image = large_[name];
    if (image) return image;
    const ImagePtr usual = get(name);
    const Size size = usual->size();
    if (const std::string path = find_(largeDrawing(name)); !path.empty()) {
        // A drawing 400 pixels wide for an image of 100 points gets scale 4.
        const float scale = static_cast<float>(sizeOfPng(path).width) / size.width;
        image = coming(largeDrawing(name), size, scale, [=](std::string& fault) {
            Pixels drawn = loadPixels(path, fault);
            return drawn.data.empty() ? nullptr
                                      : std::make_unique<Image>(std::move(drawn), scale, size, Point{});
        });
    } else if (const std::string stored = find_(name); usual->scale() < storedScale && !stored.empty()) {
        // The usual image was reduced for the canvas, so the file is read again with its stored
        // pixels.
        image = coming(name, sizeOf(sizeOfPng(stored)), storedScale,
                       [=](std::string& fault) { return loadImage(stored, storedScale, fault); });
    } else {
        image = usual;
    }
    return image;
}

void ImageCache::dropUnused() {
    // The large one may be the usual one.
    const auto unused = [](const auto& entry) { return entry.second.use_count() == 1; };
    // Large ones go first: an unused image that is in both maps counts 2, is erased here, then
    // counts 1 and goes from images_ as well.
    std::erase_if(large_, [](const auto& entry) { return entry.second.use_count() <= 2; });
    std::erase_if(images_, unused);
}

void ImageCache::setScale(float scale) {
    if (scale == scale_) return;
    scale_ = scale;
    dropAll();
}

}  // namespace engine
