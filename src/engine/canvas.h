#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/changes.h"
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
    // Turns the last picture into the next: `draw` is called once to see what it would draw, and once more
    // when that is something else. Returns the parts of the picture that were drawn anew.
    const std::vector<PixelBox>& update(int width, int height, float scale,
                                        const std::function<void()>& draw);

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
    // Multiplies what has been drawn there by a colour, but for what lies within one of these; within two of
    // them, it is tinted again. Their corners come in order.
    void tint(const Transform& world, Rect rect, std::span<const std::array<Point, 4>> spared, Color color);

    // Until popLight, images are seen in this light, and in those pushed before.
    void pushLight(Color light) { lights_.push_back(inLight(lights_.back(), light)); }
    void popLight() { lights_.pop_back(); }

    // What is drawn until endFade lies on the rest as one picture, of which so much is seen: whatever it
    // covers within itself doesn't shine through.
    void beginFade(float opacity);
    void endFade();

    // Until popClip nothing is drawn outside this rectangle, nor outside those pushed before. One that is
    // turned clips to the upright rectangle around it.
    void pushClip(const Transform& world, Rect rect);
    void popClip();
    // Whether anything drawn in that rectangle could be seen.
    bool shows(const Transform& world, Rect rect) const;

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
    // Every drawing goes through here, with the pixels that it may touch. `work` draws it, within the last
    // clip.
    template <class Work>
    void drawn(const PixelBox& place, Look look, const Work& work);
    Paint lit(Paint paint) const;
    // Does this to each stretch of a row that is being drawn there.
    template <class Work>
    void eachRow(const PixelBox& place, const Work& work);
    // All that an image may touch, with a pixel or two beyond it.
    PixelBox placeOf(const Transform& world, const Image& image) const;
    // The copy of an image from which it is drawn, which depends on how large it is shown.
    const Image& copyFor(const Transform& world, const Image& image);
    void draw(const Transform& world, const Image& copy, const Rect* part, const Paint& paint);
    void drawStretched(const Transform& world, const Image& image, Size size, Borders borders,
                       const Paint& paint);
    void drawSector(const Transform& world, const Image& image, float percent, const Paint& paint);
    void fillQuad(const std::array<Point, 4>& at, Color color);
    void fillRounded(const Transform& world, Rect rect, float radius, Color color);
    // The transform leads from the image's pixels to ours; it keeps their size, stretches or turns them.
    void copy(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade);
    void copyRun(std::uint32_t* to, const std::uint32_t* from, int count, bool mirrored, bool solid,
                 Shade shade);
    void stretch(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade);
    void turn(const Transform& toDevice, const Image& image, const PixelBox& part, Shade shade);

    Pixels pixels_;
    float scale_ = 1;
    // Pixels of images that may still be brought to their size in this frame; and where that is still to
    // come, so that the next picture has to be drawn there again.
    int fitting_ = 0;
    std::vector<PixelBox> unfinished_;
    int onlyUnfinished_ = 0;
    enum class Purpose { whole, lookOnly, parts } purpose_ = Purpose::whole;
    Changes changes_;
    std::vector<PixelBox> parts_;
    // Each lies within the one before; the first is the whole canvas.
    std::vector<PixelBox> clips_{PixelBox()};
    std::vector<Color> lights_{Color()};
    // The fades of this picture, in their order. A look at what is drawn finds out where they lie.
    struct Fade {
        float opacity;
        PixelBox place;
    };
    std::vector<Fade> fades_;
    std::vector<std::size_t> fading_;
    std::size_t nextFade_ = 0;
    // What lay there before, of all those that have begun.
    std::vector<std::uint32_t> behind_;
    // A row of an image on its way here.
    std::vector<std::uint32_t> row_, mixed_, above_, below_;
};

}  // namespace engine
