#include "engine/image_cache.h"

#include "engine/log.h"
#include "engine/stand_in.h"

namespace engine {

// --- Single images

ImagePtr ImageCache::get(const std::string& name) {
    ImagePtr& image = images_[name];
    if (image) return image;
    std::string fault = "no such file";
    if (const std::string path = find_(name); !path.empty()) image = loadImage(path, scale_, fault);
    if (!image) {
        logError("image " + name + ": " + fault);
        image = standIn(name, scale_, fonts_);
    }
    return image;
}

void ImageCache::dropUnused() {
    std::erase_if(images_, [](const auto& entry) { return entry.second.use_count() == 1; });
}

void ImageCache::setScale(float scale) {
    if (scale == scale_) return;
    scale_ = scale;
    fonts_.reset();
    dropAll();
}

}  // namespace engine
