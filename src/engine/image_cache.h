#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>

#include "engine/image.h"

namespace engine {

class Fonts;

// A plate with a name on it, for want of the picture itself. The fonts are opened for the first.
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
