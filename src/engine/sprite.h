#pragma once

#include <string>
#include <string_view>

#include "engine/canvas.h"
#include "engine/font.h"
#include "engine/image.h"
#include "engine/node.h"

namespace engine {

// A picture on the stage, as large as it was drawn. A name with "#" in front is a frame of a loaded sheet,
// any other a file.
class Sprite : public Node {
 public:
    Sprite() = default;
    explicit Sprite(std::string name) { setImage(std::move(name)); }
    explicit Sprite(ImagePtr image) { setImage(std::move(image)); }

    void setImage(std::string name);
    void setImage(ImagePtr image);
    const ImagePtr& image() const { return image_; }
    // Its pictures, this one and later ones, are shown as large as their shape allows there. A side of 0 sets
    // no limit.
    void setRoom(Size room);
    void setGray(bool gray) { gray_ = gray; }
    bool gray() const { return gray_; }

    void draw(Canvas& canvas, const Transform& world, float opacity) const override;

 protected:
    Paint paint(float opacity) const { return {opacity, tint(), false, false, gray_}; }
    void rescaled() override;

 private:
    void fit();

    std::string imageName_;
    ImagePtr image_;
    Size room_;
    bool gray_ = false;
};

// A picture that is stretched to its node's size while its borders keep theirs.
class NineSlice : public Sprite {
 public:
    NineSlice(std::string name, Borders borders, Size size) : Sprite(std::move(name)), borders_(borders) {
        setSize(size);
    }

    void draw(Canvas& canvas, const Transform& world, float opacity) const override;

 private:
    Borders borders_;
};

// A picture of which as much is shown as a percentage says: a bar, or a disc.
class Meter : public Sprite {
 public:
    enum class Kind { leftToRight, rightToLeft, bottomToTop, topToBottom, radial };

    Meter() = default;
    explicit Meter(std::string name, Kind kind = Kind::leftToRight) : Sprite(std::move(name)), kind_(kind) {}

    // From 0 to 100; what lies outside counts as the nearer end.
    void setPercent(float percent);
    float percent() const { return percent_; }
    void draw(Canvas& canvas, const Transform& world, float opacity) const override;

 private:
    Kind kind_ = Kind::leftToRight;
    float percent_ = 100;
};

// One colour over its whole size. Its alpha counts together with the node's opacity.
class ColorLayer : public Node {
 public:
    ColorLayer(Color color, Size size);
    void setColor(Color color) { color_ = color; }
    void draw(Canvas& canvas, const Transform& world, float opacity) const override;

 private:
    Color color_;
};

// A straight line between two points of its own.
class Line : public Node {
 public:
    Line(Point from, Point to, float width, Color color)
        : from_(from), to_(to), width_(width), color_(color) {}
    void draw(Canvas& canvas, const Transform& world, float opacity) const override;

 private:
    Point from_, to_;
    float width_;
    Color color_;
};

// A text. It is as large as its words, or as the box that it was given, in which it wraps. It knows its size
// at once, but is written only when it is first seen.
class Label : public Node {
 public:
    Label() = default;
    explicit Label(std::string text, TextStyle style = {}, Size box = {});

    void setText(std::string_view text);
    const std::string& text() const { return text_; }
    void setStyle(TextStyle style);
    const TextStyle& style() const { return style_; }
    void setColor(Color color);
    // A width of 0 doesn't wrap, a height of 0 takes what the text needs.
    void setBox(Size box);
    Size box() const { return box_; }
    // A line that would be longer is written smaller: translations differ in length. 0 for no limit.
    void setWidestLine(float width);
    // How large its letters are then.
    float writtenSize() const { return writtenSize_; }

    void draw(Canvas& canvas, const Transform& world, float opacity) const override;

 protected:
    void rescaled() override { layOut(); }

 private:
    void layOut();

    std::string text_;
    TextStyle style_;
    Size box_;
    float widestLine_ = 0, writtenSize_ = 0;
    mutable ImagePtr image_;
};

}  // namespace engine
