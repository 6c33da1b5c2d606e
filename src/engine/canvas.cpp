/*
 * Holds the pixels and decides which of them are drawn anew. An update runs the drawing callback
 * once to note what it would touch, compares that with the last picture, and runs it again within
 * the parts that differ. The first run lists the fades and the second finds them by their number,
 * so both have to begin the same fades in the same order. Clips and saved pixels are kept as
 * stacks.
 */
#include "engine/canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas_places.h"

namespace engine {

namespace {

// In pixels: a hitch that nobody sees.
constexpr int fittedInAFrame = 400'000;
// For so many pictures in a row, images may come to their size while nothing else changes.
constexpr int longestFinish = 30;

}  // namespace

void Canvas::begin(int width, int height, float scale, Color background) {
    if (width != pixels_.width || height != pixels_.height) pixels_ = Pixels(width, height);
    std::fill(pixels_.data.begin(), pixels_.data.end(), premultiplied(background));
    scale_ = scale;
    clips_ = {{0, 0, width, height}};
    fades_.clear();
    fitting_ = fittedInAFrame;
    row_.resize(width);
}

const std::vector<PixelBox>& Canvas::update(int width, int height, float scale,
                                            const std::function<void()>& draw) {
    if (width != pixels_.width || height != pixels_.height || scale != scale_) {
        begin(width, height, scale);
        // With another size or scale nothing of the last picture can stay, so the record of it
        // goes too.
        changes_ = {};
    }
    purpose_ = Purpose::lookOnly;
    clips_ = {{0, 0, width, height}};
    fades_.clear();
    changes_.begin(width, height);
    draw();

    // Two that want one image in different sizes would go on for ever.
    onlyUnfinished_ = changes_.compare() ? 0 : onlyUnfinished_ + 1;
    // If compare keeps finding nothing new, the first 29 pictures still demand these boxes; from
    // the 30th on they are dropped.
    if (onlyUnfinished_ < longestFinish)
        std::ranges::for_each(unfinished_, [&](auto& box) { changes_.demand(box); });
    // Emptied before the second run, in which copyFor collects the boxes for the next picture.
    unfinished_.clear();
    parts_ = changes_.parts();
    fitting_ = fittedInAFrame;
    purpose_ = Purpose::parts;
    nextFade_ = 0;
    for (const PixelBox& part : parts_) {
        for (int y = part.top; y < part.bottom; ++y)
            std::fill_n(pixels_.row(y) + part.left, part.width(), premultiplied({0, 0, 0, 255}));
    }
    if (!parts_.empty()) draw();
    purpose_ = Purpose::whole;
    return parts_;
}

Transform Canvas::toDevice(const Transform& world) const {
    // Turns y round: at scale 2 and a height of 600 pixels, the point (10, 20) comes to (20, 560).
    return Transform{scale_, 0, 0, -scale_, 0, static_cast<float>(pixels_.height)} * world;
}

template <class Work>
void Canvas::eachRow(const PixelBox& place, const Work& work) {
    const PixelBox whole{0, 0, width(), height()};
    const auto parts = purpose_ == Purpose::whole ? std::span(&whole, 1) : std::span<const PixelBox>(parts_);
    for (const PixelBox& part : parts) {
        const PixelBox box = part.common(place);
        for (int y = box.top; y < box.bottom && box.left < box.right; ++y)
            work(pixels_.row(y) + box.left, box.width());
    }
}

void Canvas::beginFade(float opacity) {
    if (purpose_ == Purpose::parts) {
        fading_.push_back(nextFade_++);
    } else {
        fading_.push_back(fades_.size());
        fades_.push_back({opacity, purpose_ == Purpose::whole ? clips_.back() : PixelBox()});
    }
    if (purpose_ == Purpose::lookOnly) return;
    eachRow(fades_[fading_.back()].place,
            [this](const std::uint32_t* row, int count) { behind_.insert(behind_.end(), row, row + count); });
}

void Canvas::endFade() {
    const Fade fade = fades_[fading_.back()];
    fading_.pop_back();
    if (purpose_ == Purpose::lookOnly) return;
    // The same place and parts give the same count as in beginFade, so what it saved is found at
    // the end of behind_, also when fades are nested.
    std::size_t pixels = 0;
    eachRow(fade.place, [&](auto*, int count) { pixels += static_cast<std::size_t>(count); });
    const std::uint32_t* before = behind_.data() + behind_.size() - pixels;
    // In 256ths: an opacity of 0.5 gives 128.
    const int share = static_cast<int>(std::lround(std::clamp(fade.opacity, 0.f, 1.f) * 256));
    eachRow(fade.place, [&](std::uint32_t* row, int count) {
        mixRows(row, before, row, share, count);
        before += count;
    });
    behind_.resize(behind_.size() - pixels);
}

void Canvas::pushClip(const Transform& world, Rect rect) {
    clips_.push_back(clips_.back().common(covered(toDevice(world), rect)));
}

void Canvas::popClip() {
    // The first clip stays, because drawing reads clips_.back() without asking whether there is
    // one.
    if (clips_.size() > 1) clips_.pop_back();
}

bool Canvas::shows(const Transform& world, Rect rect) const {
    return !clips_.back().common(covered(toDevice(world), rect)).empty();
}

Color Canvas::at(int x, int y) const {
    return unmultiplied(pixels_.row(y)[x]);
}

bool Canvas::savePng(const std::string& path) const {
    return engine::savePng(pixels_, path);
}

}  // namespace engine
