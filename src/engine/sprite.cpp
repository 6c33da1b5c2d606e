/*
 * Draws pictures, partly shown or stretched ones, plain colours, lines and text. Each draw() hands
 * the canvas what its node holds, with the opacity that reaches it. A sprite gets its image by
 * name or directly, and fit() scales it into its room. A label works in two steps: layOut()
 * settles its size and drops the old image, and the first draw() in sight writes a new one.
 */
#include "engine/sprite.h"

#include <algorithm>
#include <utility>

#include "engine/engine.h"
#include "engine/image_cache.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/neighbours.h"

namespace engine {

namespace {

Color faded(Color color, float opacity) {
    color.a = static_cast<std::uint8_t>(std::clamp(static_cast<float>(color.a) * opacity, 0.f, 255.f));
    return color;
}

// Letters are whole pixels high: those of the size that should do may still be a little too wide.
template <class Width>
void makeFit(TextStyle& style, float room, Width width) {
    // The first cut is by proportion: 20 becomes 10 where 200 must go into 100. Should it still be
    // 101 wide, half steps lead to 9.5 and on. `width` has to measure this very `style`, or the
    // loop would run down to the smallest size.
    const float needed = width();
    if (needed <= room) return;
    style.size *= room / needed;
    constexpr float step = 0.5f;
    while (style.size > step && width() > room) style.size -= step;
}

}  // namespace

void Sprite::setImage(std::string name) {
    setImage(name.starts_with('#') ? spriteFrames().get(name.substr(1)) : images().get(name));
    // The other overload clears the name, so it is set after that call, and the larger picture can
    // be fetched by the second fit() alone.
    imageName_ = std::move(name);
    fit();
}

void Sprite::setImage(ImagePtr image) {
    imageName_.clear();
    image_ = std::move(image);
    if (image_) setSize(image_->size());
    fit();
}

void Sprite::setRoom(Size room) {
    room_ = room;
    fit();
}

void Sprite::fit() {
    const Size natural = size();
    if (room_ == Size{}) return;
    if (natural.width <= 0 || natural.height <= 0) return setSize(room_);
    constexpr float noLimit = 1e6f;
    const float byWidth = room_.width > 0 ? room_.width / natural.width : noLimit;
    const float byHeight = room_.height > 0 ? room_.height / natural.height : noLimit;
    // The tighter side decides: 200 by 200 in a room of 100 by 50 gives min(0.5, 0.25) = 0.25.
    const float times = std::min(byWidth, byHeight);
    setScale(times);
    // What is shown larger than it is needs more pixels.
    constexpr float larger = 1.1f;
    if (times > larger && !imageName_.empty() && !imageName_.starts_with('#'))
        image_ = images().getLarge(imageName_);
}

void Sprite::rescaled() {
    if (imageName_.empty()) return;
    const Size kept = size();
    const Point scale{scaleX(), scaleY()};
    // setImage() takes over the new picture's size and may scale it to the room, so both are put
    // back afterwards.
    setImage(std::exchange(imageName_, {}));
    setSize(kept);
    setScale(scale.x, scale.y);
}

void Sprite::draw(Canvas& canvas, const Transform& world, float opacity) const {
    if (image_) canvas.image(world, *image_, paint(opacity));
}

void NineSlice::draw(Canvas& canvas, const Transform& world, float opacity) const {
    if (image()) canvas.nineSlice(world, *image(), size(), borders_, paint(opacity));
}

void Meter::setPercent(float percent) {
    percent_ = std::clamp(percent, 0.f, 100.f);
}

void Meter::draw(Canvas& canvas, const Transform& world, float opacity) const {
    if (!image()) return;
    if (kind_ == Kind::radial) {
        canvas.radial(world, *image(), percent_, paint(opacity));
    } else {
        // This needs the first four kinds to have the same numbers as the values of Fill.
        canvas.bar(world, *image(), percent_, static_cast<Fill>(kind_), paint(opacity));
    }
}

ColorLayer::ColorLayer(Color color, Size size) : color_(color) {
    setSize(size);
    setPlacedByCorner(true);
}

void ColorLayer::draw(Canvas& canvas, const Transform& world, float opacity) const {
    canvas.rectangle(world, {0, 0, size().width, size().height}, faded(color_, opacity));
}

void Line::draw(Canvas& canvas, const Transform& world, float opacity) const {
    canvas.line(world, from_, to_, width_, faded(color_, opacity));
}

// --- Label

Label::Label(std::string text, TextStyle style, Size box)
    : text_(std::move(text)), style_(std::move(style)), box_(box) {
    layOut();
}

void Label::setText(std::string_view text) {
    if (text == text_) return;
    text_ = text;
    layOut();
}

void Label::setStyle(TextStyle style) {
    if (style == style_) return;
    style_ = std::move(style);
    layOut();
}

void Label::setColor(Color color) {
    TextStyle style = style_;
    style.color = color;
    // The colour is part of the written image, so a new one goes through layOut() too.
    setStyle(std::move(style));
}

void Label::setBox(Size box) {
    if (box == box_) return;
    box_ = box;
    layOut();
}

void Label::setWidestLine(float width) {
    widestLine_ = width;
    layOut();
}

void Label::layOut() {
    image_ = nullptr;
    // A copy: style_ keeps the size that was asked for, and each layout shrinks from there, not
    // from the last result.
    TextStyle style = style_;
    const auto line = [&] { return fonts().measure(text_, style).width; };
    if (widestLine_ > 0) makeFit(style, widestLine_, line);
    // Neither is a word torn in two that is a little too long for its box.
    constexpr float smallest = 0.7f;
    const auto word = [&] { return fonts().longestWord(text_, style); };
    // In a box 100 wide a word of 140 is written smaller, since 140 * 0.7 = 98 fits. One of 150
    // would need 105 and keeps its size.
    if (box_.width > 0 && word() * smallest <= box_.width) makeFit(style, box_.width, word);
    writtenSize_ = style.size;
    Size size = box_;
    if (!text_.empty() && (box_.width <= 0 || box_.height <= 0)) {
        const Size needed = fonts().measure(text_, style, box_.width);
        if (box_.width <= 0) size.width = needed.width;
        if (box_.height <= 0) size.height = needed.height;
    }
    if (size == this->size()) return;
    setSize(size);
    resized(*this);
}

void Label::draw(Canvas& canvas, const Transform& world, float opacity) const {
    if (text_.empty()) return;
    if (!image_) {
        // Rim, shadow and what doesn't fit its box reach beyond it.
        const float reach = style_.size + size().height;
        // Letters of 20 in a label 30 high reach 50 to each side. Out of sight nothing is written,
        // and the next draw() asks again.
        if (!canvas.shows(world, {-reach, -reach, size().width + 2 * reach, size().height + 2 * reach}))
            return;
        TextStyle style = style_;
        style.size = writtenSize_;
        image_ = fonts().draw(text_, style, box_);
    }
    canvas.image(world, *image_, {opacity, tint(), false, false, false});
}

}  // namespace engine
