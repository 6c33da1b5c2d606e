#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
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

// A picture at the size it is shown. Whoever draws it keeps it through an ImagePtr and never changes it.
class Image {
 public:
    // `scale` says how many pixels make a point.
    explicit Image(Pixels pixels, float scale = 1);
    // Of a larger picture only a part has pixels: `corner` is where they begin, in pixels from its upper
    // left.
    Image(Pixels pixels, float scale, Size size, Point corner);

    // In points, with the empty margins that a sheet leaves out.
    Size size() const { return size_; }
    float scale() const { return scale_; }
    Point corner() const { return corner_; }
    const Pixels& pixels() const { return pixels_; }
    // A plate with the name on it, for want of the picture itself.
    bool isStandIn() const { return standIn_; }

    // What a row has to show: nothing outside [begin, end), and nothing to see through where it is opaque.
    struct Row {
        std::int32_t begin = 0, end = 0;
        bool opaque = false;
    };
    const Row& row(int y) const { return rows_[y]; }
    // The same picture at half the size, made when something is first drawn much smaller than it is.
    const Image& half() const;

 private:
    friend class ImageCache;

    Pixels pixels_;
    float scale_ = 1;
    Size size_;
    Point corner_;
    bool standIn_ = false;
    std::vector<Row> rows_;
    mutable std::unique_ptr<Image> half_;
};
using ImagePtr = std::shared_ptr<const Image>;

// Gives the path of a file that the game names, or an empty one when there is none.
using FindFile = std::function<std::string(const std::string& name)>;

// Every image file that is in use, by name. A missing or broken one is told once and shown as a plate with
// its name on it.
class ImageCache {
 public:
    // `scale` is that of the canvas, in device pixels a point: images are kept at the size they are shown.
    ImageCache(FindFile find, float scale);
    ~ImageCache();

    // Never null.
    ImagePtr get(const std::string& name);
    bool exists(const std::string& name) const;

    // After these, an image that something still shows lives on with it alone.
    void drop(const std::string& name);
    void dropUnused();
    void dropAll();

    // Images that were handed out before keep their pixels and are drawn scaled: get them anew.
    void setScale(float scale);
    float scale() const { return scale_; }
    std::size_t bytes() const;

 private:
    FindFile find_;
    float scale_;
    std::map<std::string, ImagePtr> images_;
};

// The frames of sprite sheets, by name. A sheet `walk.sheet` beside its picture says in its first line
// `image walk.png`, then for each frame `name x y width height left top full_width full_height`: where it
// lies in the picture, how much empty margin was cut away on its left and top, and how large it is with all
// margins.
class SpriteFrameCache {
 public:
    SpriteFrameCache(FindFile find, float scale);
    ~SpriteFrameCache();

    // By the name the game has for it: "effect/walk.plist" means the file "effect/walk.sheet".
    // False, and told once, when it is missing or broken.
    bool load(const std::string& sheet);
    bool loaded(const std::string& sheet) const;
    // Null when no loaded sheet has that frame.
    ImagePtr find(const std::string& frame) const;
    // A plate with the name on it when no loaded sheet has that frame.
    ImagePtr get(const std::string& frame);

    // The frames of a sheet on hold survive dropUnused().
    void hold(const std::string& sheet, bool held = true);
    void drop(const std::string& sheet);
    void dropUnused();
    void dropAll();
    void setScale(float scale);

 private:
    struct Sheet {
        std::map<std::string, ImagePtr> frames;
        bool held = false;
    };
    FindFile find_;
    float scale_;
    std::map<std::string, Sheet> sheets_;
    std::map<std::string, ImagePtr> standIns_;
};

}  // namespace engine
