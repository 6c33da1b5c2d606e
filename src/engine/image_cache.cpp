#include "engine/image_cache.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <tuple>

#include "engine/log.h"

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

// --- Sheets

namespace {

// "effect/walk.plist" and "effect/walk.pvr.ccz" without what follows the first dot of the last part.
std::string stem(const std::string& name) {
    const auto folder = name.rfind('/');
    return name.substr(0, name.find('.', folder == std::string::npos ? 0 : folder));
}

struct Frame {
    std::string name;
    int x = 0, y = 0, width = 0, height = 0, left = 0, top = 0, fullWidth = 0, fullHeight = 0;

    // Frames that show the same look the same, whatever they are called.
    auto shows() const { return std::tuple(x, y, width, height, left, top, fullWidth, fullHeight); }
};

bool read(const std::string& line, const Pixels& picture, Frame& frame) {
    std::istringstream words(line);
    words >> frame.name >> frame.x >> frame.y >> frame.width >> frame.height >> frame.left >> frame.top >>
        frame.fullWidth >> frame.fullHeight;
    const auto within = [](int begin, int length, int whole) {
        return begin >= 0 && length > 0 && whole <= 1 << 14 && begin <= whole - length;
    };
    return words && within(frame.x, frame.width, picture.width) &&
           within(frame.y, frame.height, picture.height) &&
           within(frame.left, frame.width, frame.fullWidth) &&
           within(frame.top, frame.height, frame.fullHeight);
}

ImagePtr cut(const Pixels& picture, const Frame& frame, float scale) {
    Pixels part(frame.width, frame.height);
    for (int y = 0; y < part.height; ++y) {
        std::copy_n(picture.row(frame.y + y) + frame.x, part.width, part.row(y));
    }
    const Size size{static_cast<float>(frame.fullWidth) / storedScale,
                    static_cast<float>(frame.fullHeight) / storedScale};
    const Point corner{static_cast<float>(frame.left), static_cast<float>(frame.top)};
    Image image(std::move(part), storedScale, size, corner);
    return std::make_shared<Image>(scale < storedScale ? image.reduced(scale) : std::move(image));
}

// The picture that the first line names, from the sheet's own folder.
std::unique_ptr<Image> pictureOf(const std::string& path, const std::string& firstLine, std::string& fault) {
    constexpr std::string_view word = "image ";
    if (!firstLine.starts_with(word)) {
        fault = "line 1: expected \"image <file>\", found \"" + firstLine + "\"";
        return nullptr;
    }
    const auto file = std::filesystem::path(path).parent_path() / firstLine.substr(word.size());
    return loadImage(file.string(), storedScale, fault);
}

}  // namespace

bool SpriteFrameCache::load(const std::string& name) {
    const std::string sheetName = stem(name);
    if (sheets_.contains(sheetName)) return true;

    const std::string path = find_(sheetName + ".sheet");
    std::ifstream lines(path);
    std::string line, fault = "no such file";
    const auto picture = std::getline(lines, line) ? pictureOf(path, line, fault) : nullptr;
    if (!picture) {
        logError("sheet " + sheetName + ": " + fault);
        return false;
    }
    Sheet& sheet = sheets_[sheetName];
    bool whole = true;
    std::map<decltype(Frame().shows()), ImagePtr> known;
    for (int number = 2; std::getline(lines, line); ++number) {
        Frame frame;
        if (!read(line, picture->pixels(), frame)) {
            logError("sheet " + sheetName + ": line " + std::to_string(number) +
                     ": expected a name and eight numbers that lie inside the picture, found \"" + line +
                     "\"");
            whole = false;
            continue;
        }
        ImagePtr& image = known[frame.shows()];
        if (!image) image = cut(picture->pixels(), frame, scale_);
        sheet.frames[stem(frame.name)] = image;
    }
    return whole;
}

bool SpriteFrameCache::loaded(const std::string& sheet) const {
    return sheets_.contains(stem(sheet));
}

ImagePtr SpriteFrameCache::find(const std::string& frame) const {
    const std::string name = stem(frame);
    for (const auto& [_, sheet] : sheets_) {
        if (const auto found = sheet.frames.find(name); found != sheet.frames.end()) return found->second;
    }
    return nullptr;
}

ImagePtr SpriteFrameCache::get(const std::string& frame) {
    if (auto found = find(frame)) return found;
    ImagePtr& image = standIns_[frame];
    if (!image) {
        logError("frame " + frame + ": no loaded sheet has it");
        image = standIn(frame, scale_, fonts_);
    }
    return image;
}

void SpriteFrameCache::hold(const std::string& sheet, bool held) {
    if (const auto found = sheets_.find(stem(sheet)); found != sheets_.end()) found->second.held = held;
}

void SpriteFrameCache::drop(const std::string& sheet) {
    sheets_.erase(stem(sheet));
}

void SpriteFrameCache::dropUnused() {
    std::erase_if(sheets_, [](const auto& entry) {
        const Sheet& sheet = entry.second;
        std::unordered_map<const Image*, long> names;
        for (const auto& [_, image] : sheet.frames) ++names[image.get()];
        return !sheet.held && std::all_of(sheet.frames.begin(), sheet.frames.end(), [&](const auto& frame) {
            return frame.second.use_count() == names[frame.second.get()];
        });
    });
}

void SpriteFrameCache::setScale(float scale) {
    if (scale == scale_) return;
    scale_ = scale;
    fonts_.reset();
    standIns_.clear();
    for (const auto& [name, old] : std::exchange(sheets_, {})) {
        load(name);
        hold(name, old.held);
    }
}

}  // namespace engine
