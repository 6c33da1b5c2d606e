#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/geometry.h"
#include "engine/large_pages.h"

namespace engine {

using PixelList = std::vector<std::uint32_t, LargePages<std::uint32_t>>;

// Pixels as they are stored and drawn: 0xAARRGGBB, colour multiplied by alpha, the upper row first.
struct Pixels {
    int width = 0, height = 0;
    PixelList data;

    Pixels() = default;
    Pixels(int width, int height);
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
    // Around both.
    PixelBox with(const PixelBox& other) const {
        if (empty()) return other;
        return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
                std::max(bottom, other.bottom)};
    }
};

// A picture at the size it is shown. Whoever draws it keeps it through an ImagePtr and never changes it. Of
// each row it keeps what there is to see: people and roofs have wide empty corners.
class Image {
 public:
    // `scale` says how many pixels make a point.
    explicit Image(Pixels pixels, float scale = 1);
    // Only a part of the picture has pixels: `corner` is where they begin, in pixels from its upper left.
    Image(Pixels pixels, float scale, Size size, Point corner);
    // It has its size and nothing else until it is drawn, or somebody asks for the rest. `read` never gives
    // null.
    static std::shared_ptr<const Image> later(Size size, float scale,
                                              std::function<std::unique_ptr<Image>()> read);
    // Brings its pixels, if it doesn't have them.
    void bring() const;

    // No other has the same, not even one that takes this one's place in memory.
    std::uint64_t id() const { return id_; }
    // In points, with the empty margins that a sheet leaves out.
    Size size() const { return size_; }
    float scale() const { return scale_; }
    Point corner() const { return corner_; }

    // In pixels; 0 until they are there.
    int width() const { return width_; }
    int height() const { return height_; }
    bool empty() const { return width_ == 0 || height_ == 0; }
    // What its pixels take in memory.
    std::size_t bytes() const { return shown_.size() * sizeof shown_[0]; }
    // A copy of them all, the empty ones too.
    Pixels pixels() const;

    // The same picture with fewer pixels to a point.
    Image reduced(float scale) const;
    // With half of them, kept for when it is drawn much smaller than it is.
    const Image& half() const;
    // With so many pixels to a point, kept once it is drawn at that size a second time; null before. `pixels`
    // is what may still be spent on it in this frame.
    const Image* fitted(float scale, int& pixels) const;

    // Parts of a row that have something to show, from left to right: what lies between them is empty, and
    // nothing shines through a solid one.
    struct Run {
        std::uint16_t begin = 0, end = 0;
        bool solid = false;
    };
    std::span<const Run> runs(int y) const {
        return {runs_.data() + lines_[y].runs, runs_.data() + lines_[y + 1].runs};
    }
    // From the first of them to the last, and the pixels there.
    struct Row {
        int begin = 0, end = 0;
        const std::uint32_t* pixels = nullptr;

        const std::uint32_t* from(int x) const { return pixels + (x - begin); }
    };
    Row row(int y) const {
        const auto parts = runs(y);
        if (parts.empty()) return {};
        return {parts.front().begin, parts.back().end, shown_.data() + lines_[y].pixels};
    }

 private:
    // Where a row has its first run, and its first pixel.
    struct Line {
        std::uint32_t runs = 0, pixels = 0;
    };

    std::uint64_t id_;
    int width_, height_;
    PixelList shown_;
    float scale_;
    Size size_;
    Point corner_;
    std::vector<Run> runs_;
    // One for each row, and one for where the last has its end.
    std::vector<Line> lines_;
    mutable std::unique_ptr<Image> half_, fitted_;
    mutable float fittedScale_ = 0;
    mutable std::function<void()> bring_;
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

}  // namespace engine
