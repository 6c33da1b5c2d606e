#include "engine/image_cache.h"

#include <algorithm>

#include "engine/log.h"
#include "engine/picture_file.h"
#include "engine/png_size.h"
#include "engine/stand_in.h"
#include "engine/unseen.h"

namespace engine {

namespace {

std::string largeDrawing(const std::string& name) {
    return name.substr(0, name.find('.', name.rfind('/') + 1)) + "_large.png";
}

ImagePtr read(const std::string& name, const std::string& path, float scale) {
    ImagePtr image;
    std::string fault = "no such file";
    if (!path.empty()) image = loadImage(path, scale, fault);
    if (!image) {
        logError("image " + name + ": " + fault);
        image = standIn(name, scale);
    }
    return image;
}

// Null when it has to be read at once.
ImagePtr readWhenSeen(const std::string& name, const std::string& path, float scale) {
    const PngSize pixels = Unseen::exists() ? sizeOfPng(path) : PngSize();
    if (pixels.width == 0) return nullptr;
    const Size size{static_cast<float>(pixels.width) / storedScale,
                    static_cast<float>(pixels.height) / storedScale};
    return Unseen::picture(size, std::min(scale, storedScale), [=] { return read(name, path, scale); });
}

}  // namespace

ImagePtr ImageCache::get(const std::string& name) {
    ImagePtr& image = images_[name];
    if (image) return image;
    const std::string path = find_(name);
    image = readWhenSeen(name, path, scale_);
    if (!image) image = read(name, path, scale_);
    return image;
}

ImagePtr ImageCache::getLarge(const std::string& name) {
    ImagePtr& image = large_[name];
    if (image) return image;
    const ImagePtr usual = get(name);
    std::string fault;
    if (const std::string path = find_(largeDrawing(name)); !path.empty()) {
        if (Pixels drawn = loadPixels(path, fault); !drawn.data.empty()) {
            const float scale = static_cast<float>(drawn.width) / usual->size().width;
            image = std::make_shared<Image>(std::move(drawn), scale, usual->size(), Point{});
        }
    } else if (const std::string stored = find_(name); usual->scale() < storedScale && !stored.empty()) {
        image = loadImage(stored, storedScale, fault);
    }
    if (!image) image = usual;
    return image;
}

void ImageCache::dropUnused() {
    // The large one may be the usual one.
    const auto unused = [](const auto& entry) { return entry.second.use_count() == 1; };
    std::erase_if(large_, [](const auto& entry) { return entry.second.use_count() <= 2; });
    std::erase_if(images_, unused);
}

void ImageCache::setScale(float scale) {
    if (scale == scale_) return;
    scale_ = scale;
    dropAll();
}

}  // namespace engine
