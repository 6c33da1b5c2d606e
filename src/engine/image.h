#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/geometry.h"

namespace engine {

// Pixels as they are stored and drawn: 0xAARRGGBB, colour multiplied by alpha, the upper row first.
struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint32_t> data;

    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), data(std::size_t(width) * height) {}
    std::uint32_t* row(int y) { return data.data() + std::size_t(y) * width; }
    const std::uint32_t* row(int y) const { return data.data() + std::size_t(y) * width; }
};

// Some of them, counted from the upper left; right and bottom are the first that are left out.
struct PixelBox {
    int left = 0, top = 0, right = 0, bottom = 0;

    int width() const { return right - left; }
    int height() const { return bottom - top; }
    bool empty() const { return left >= right || top >= bottom; }
    PixelBox common(const PixelBox& other) const {
        return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                std::min(bottom, other.bottom)};
    }
};

// A picture at the size it is shown. Whoever draws it keeps it through an ImagePtr and never changes it.
class Image {
 public:
    // `scale` says how many pixels make a point.
    explicit Image(Pixels pixels, float scale = 1);
    // Only a part of the picture has pixels: `corner` is where they begin, in pixels from its upper left.
    Image(Pixels pixels, float scale, Size size, Point corner);

    // In points, with the empty margins that a sheet leaves out.
    Size size() const { return size_; }
    float scale() const { return scale_; }
    Point corner() const { return corner_; }
    const Pixels& pixels() const { return pixels_; }

    // The same picture with fewer pixels to a point.
    Image reduced(float scale) const;
    // With half of them, kept for when it is drawn much smaller than it is.
    const Image& half() const;
    // With so many pixels to a point, kept once it is drawn at that size a second time; null before. `pixels`
    // is what may still be spent on it in this frame.
    const Image* fitted(float scale, int& pixels) const;

    // What a row has to show: nothing outside [begin, end), and no gap inside where it is opaque.
    struct Row {
        int begin = 0, end = 0;
        bool opaque = false;
    };
    const Row& row(int y) const { return rows_[y]; }

 private:
    Pixels pixels_;
    float scale_;
    Size size_;
    Point corner_;
    std::vector<Row> rows_;
    mutable std::unique_ptr<Image> half_, fitted_;
    mutable float fittedScale_ = 0;
};
using ImagePtr = std::shared_ptr<const Image>;

// Pictures are stored with so many pixels to a point.
inline constexpr float storedScale = 2;

// Reads a PNG, JPEG or SVG file, with `scale` pixels to a point or as many as it has. Null when that fails,
// and `fault` says why.
std::unique_ptr<Image> loadImage(const std::string& path, float scale, std::string& fault);
// The same for what came over the network.
std::unique_ptr<Image> readImage(const std::string& bytes, float scale, std::string& fault);
// False, and logged, when the file can't be written.
bool savePng(const Pixels& pixels, const std::string& path);
// A plate with a name on it, for want of the picture itself. The fonts are opened for the first.
class Fonts;
ImagePtr standIn(const std::string& name, float scale, std::shared_ptr<Fonts>& fonts);

// Gives the path of a file that the game names, or an empty one when there is none.
using FindFile = std::function<std::string(const std::string& name)>;

// Every image file that is in use, by name. A missing or broken one is logged once and shown as a plate.
class ImageCache {
 public:
    // `scale` is that of the canvas, in device pixels a point: images are kept at the size they are shown.
    ImageCache(FindFile find, float scale) : find_(std::move(find)), scale_(scale) {}

    // Never null.
    ImagePtr get(const std::string& name);

    // An image that something still shows lives on with it alone.
    void drop(const std::string& name) { images_.erase(name); }
    void dropUnused();
    void dropAll() { images_.clear(); }

    // Drops all: whoever shows one gets it anew, or sees it drawn a little less sharp.
    void setScale(float scale);
    float scale() const { return scale_; }

 private:
    FindFile find_;
    float scale_;
    std::unordered_map<std::string, ImagePtr> images_;
    std::shared_ptr<Fonts> fonts_;
};

// The frames of sprite sheets, by name, whatever its ending. A sheet `walk.sheet` stands beside its picture.
// Its first line is `image walk.png`; then comes a line for each frame, `name x y width height left top
// full_width full_height`, in pixels: where it lies in the picture, how much empty margin was cut away on its
// left and top, and how large it is with all of it.
class SpriteFrameCache {
 public:
    SpriteFrameCache(FindFile find, float scale) : find_(std::move(find)), scale_(scale) {}

    // By the name that the game has for it: "effect/walk.plist" is the file "effect/walk.sheet". False, and
    // logged, when it is missing or broken; what a broken one has of good frames is there all the same.
    bool load(const std::string& sheet);
    bool loaded(const std::string& sheet) const;

    // Null when no loaded sheet has that frame.
    ImagePtr find(const std::string& frame) const;
    // A plate with the name on it when no loaded sheet has that frame, and logged once.
    ImagePtr get(const std::string& frame);

    // A sheet on hold stays, even while nothing shows a frame of it.
    void hold(const std::string& sheet, bool held = true);
    void drop(const std::string& sheet);
    void dropUnused();
    void dropAll() { sheets_.clear(); }

    // Loads every sheet anew.
    void setScale(float scale);

 private:
    struct Sheet {
        std::unordered_map<std::string, ImagePtr> frames;
        bool held = false;
    };
    FindFile find_;
    float scale_;
    std::map<std::string, Sheet> sheets_;
    std::unordered_map<std::string, ImagePtr> standIns_;
    std::shared_ptr<Fonts> fonts_;
};

}  // namespace engine
