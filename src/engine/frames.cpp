#include "engine/frames.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/engine.h"
#include "engine/pixel_rows.h"
#include "engine/sprite_frames.h"

namespace engine {

namespace {

// Where the feet will be: at the lower edge of what the frame shows.
ImagePtr shadowOf(const FrameBox& box, float scale) {
    const Size size{static_cast<float>(box.fullWidth) / storedScale,
                    static_cast<float>(box.fullHeight) / storedScale};
    const float middle = (static_cast<float>(box.left) + static_cast<float>(box.width) / 2) / storedScale;
    const float feet = size.height - static_cast<float>(box.top + box.height) / storedScale;
    constexpr float wide = 17, high = 6;
    // There are thousands of animations: each has pixels for the shadow alone.
    const int left = std::max(0, static_cast<int>((middle - wide) * scale));
    const int top = std::max(0, static_cast<int>((size.height - feet - 2 * high) * scale));
    Pixels pixels(static_cast<int>(std::ceil(std::min(middle + wide, size.width) * scale)) - left,
                  static_cast<int>(std::ceil((size.height - feet) * scale)) - top);
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            const float right = (static_cast<float>(left + x) + 0.5f) / scale - middle;
            const float up = size.height - (static_cast<float>(top + y) + 0.5f) / scale - feet - high;
            const float inside = 1 - std::hypot(right / wide, up / high);
            blendPart(pixels.row(y)[x], premultiplied({43, 43, 74, 60}), inside * high * scale);
        }
    }
    const Point corner{static_cast<float>(left), static_cast<float>(top)};
    return std::make_shared<Image>(std::move(pixels), scale, size, corner);
}

}  // namespace

// It keeps no picture itself: those that it asks for stay, and the others may go.
struct Frames::Strip {
    Sheet::Series frames;
    // Everybody on the map is asked for it in every frame.
    Size size;
    float top;
    mutable ImagePtr shadow;

    bool there() const {
        bool all = true;
        const SheetPicture* last = nullptr;
        for (const Sheet::Frame& frame : frames) {
            if (frame.picture.get() != last) all = spriteFrames().there(frame.picture) && all;
            last = frame.picture.get();
        }
        return all;
    }

    const ImagePtr& at(int number) const {
        const Sheet::Frame& frame = frames[number];
        spriteFrames().there(frame.picture);
        // On a screen that has changed its size, the old one will do until the new one is there.
        const auto& images = frame.picture->images;
        if (!images.empty() && images[frame.box]) return images[frame.box];
        if (!shadow) shadow = shadowOf(frame.look(), spriteFrames().scale());
        return shadow;
    }
};

Frames::Frames(const std::string& sheet, const std::string& animation) {
    const Sheet& from = spriteFrames().sheet(sheet);
    const Sheet::Series* series = from.series(animation + "_");
    if (!series) series = from.series(animation);
    if (!series) return;
    const FrameBox& box = series->front().look();
    int top = 0;
    for (const Sheet::Frame& frame : *series) top = std::max(top, frame.look().fullHeight - frame.look().top);
    strip_ = std::make_shared<Strip>(Strip{.frames = *series,
                                           .size = {static_cast<float>(box.fullWidth) / storedScale,
                                                    static_cast<float>(box.fullHeight) / storedScale},
                                           .top = static_cast<float>(top) / storedScale,
                                           .shadow = nullptr});
}

int Frames::count() const {
    return strip_ ? static_cast<int>(strip_->frames.size()) : 0;
}

Size Frames::size() const {
    return strip_ ? strip_->size : Size{};
}

float Frames::top() const {
    return strip_ ? strip_->top : 0;
}

bool Frames::there() const {
    return strip_ && strip_->there();
}

const ImagePtr& Frames::at(int number) const {
    return strip_->at(std::clamp(number, 0, count() - 1));
}

}  // namespace engine
