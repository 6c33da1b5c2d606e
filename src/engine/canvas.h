#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/geometry.h"
#include "engine/image.h"
#include "engine/pixel_rows.h"

namespace engine {

// How an image is laid on: the tint multiplies its colours, white leaves them as they are.
struct Paint {
    float opacity = 1;
    Color tint{};
    bool flippedX = false, flippedY = false;
    bool gray = false;
};

// The parts of an image that keep their size when it is stretched, in points.
struct Borders {
    float left = 0, top = 0, right = 0, bottom = 0;
};

enum class Fill { leftToRight, rightToLeft, bottomToTop, topToBottom };

// What everything is drawn on: pixels in memory, the same with a window and without one. Calls draw in the
// order they come. Each takes the transform that leads from its own points to the screen's, y upwards; an
// image stands with its lower left corner on (0, 0).
class Canvas {
 public:
    // Starts a picture of so many device pixels; `scale` of them make a point.
    void begin(int width, int height, float scale = 1, Color background = {0, 0, 0, 255});

    void image(const Transform& world, const Image& image, const Paint& paint = {});
    // Only what lies inside `part`, in points from its lower left corner; it stays where it was.
    void imagePart(const Transform& world, const Image& image, Rect part, const Paint& paint = {});
    // Stretched to a size while its borders keep theirs.
    void nineSlice(const Transform& world, const Image& image, Size size, Borders borders,
                   const Paint& paint = {});
    // As much of it as a percentage says, from 0 to 100: a bar, and a disc that fills clockwise from the top.
    void bar(const Transform& world, const Image& image, float percent, Fill fill = Fill::leftToRight,
             const Paint& paint = {});
    void radial(const Transform& world, const Image& image, float percent, const Paint& paint = {});

    void rectangle(const Transform& world, Rect rect, Color color);
    void roundedRectangle(const Transform& world, Rect rect, float radius, Color color);
    // Corners in order around it, bulging outwards everywhere.
    void quad(const Transform& world, const std::array<Point, 4>& corners, Color color);
    void line(const Transform& world, Point from, Point to, float width, Color color);

    // Until popClip nothing is drawn outside this rectangle, nor outside those pushed before. One that is
    // turned clips to the upright rectangle around it.
    void pushClip(const Transform& world, Rect rect);
    void popClip();

    int width() const { return pixels_.width; }
    int height() const { return pixels_.height; }
    float scale() const { return scale_; }
    const Pixels& pixels() const { return pixels_; }
    // Device pixels from the upper left corner, as they are shown.
    Color at(int x, int y) const;
    // False, and told, when the file can't be written.
    bool savePng(const std::string& path) const;

 private:
    Transform toDevice(const Transform& world) const;
    void draw(const Transform& world, const Image& image, const Rect* part, const Paint& paint);
    // The transform leads from the image's pixels to ours; it keeps their size, stretches or turns them.
    void copy(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade);
    void stretch(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade);
    void turn(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade);

    Pixels pixels_;
    float scale_ = 1;
    // Pixels of images that may still be brought to their size in this frame.
    int fitting_ = 0;
    // Each lies within the one before; the first is the whole canvas.
    std::vector<PixelBox> clips_{PixelBox()};
    // A row of an image on its way here.
    std::vector<std::uint32_t> row_, mixed_;
};

}  // namespace engine
