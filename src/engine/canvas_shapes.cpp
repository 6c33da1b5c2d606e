/*
 * Brings shapes into device pixels and blends or shades them into pixels_. A shape is boiled down
 * to a place and a Look of what decides its pixels, and both go to drawn together with the work of
 * filling. That work may run once, once for every part to be redrawn, or not at all, so it keeps
 * to clips_.back() and leaves nothing behind but pixels. Lines become rectangles or quads, and
 * turned or slanted rectangles become quads, whose soft edges are measured by Edge and Quad.
 */
#include "engine/canvas.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas_places.h"

namespace engine {

void Canvas::rectangle(const Transform& world, Rect rect, Color color) {
    if (!upright(toDevice(world), rect.width, rect.height)) {
        const float right = rect.x + rect.width, top = rect.y + rect.height;
        return quad(world, {{{rect.x, rect.y}, {right, rect.y}, {right, top}, {rect.x, top}}}, color);
    }
    const PixelBox place = covered(toDevice(world), rect);
    drawn(place, Look(packed(color)).add(place), [&] {
        // When drawn runs the work straight away, the clip hasn't been cut down to this place.
        const PixelBox box = clips_.back().common(place);
        if (box.empty()) return;
        const std::uint32_t pixel = premultiplied(color);
        for (int y = box.top; y < box.bottom; ++y) blendColor(pixels_.row(y) + box.left, pixel, box.width());
    });
}

namespace {

// How far the middle of a pixel lies inside an edge: start + x * perX + y * perY.
struct Edge {
    // Left like this, an edge has the whole canvas far inside: it is a factor of 1 in part, and
    // keep cuts nothing off.
    float start = 1e6f, perX = 0, perY = 0;

    float inside(int x, int y) const {
        return start + static_cast<float>(x) * perX + static_cast<float>(y) * perY;
    }
};

float cross(Point a, Point b) {
    return a.x * b.y - a.y * b.x;
}

// What lies within four corners, in pixels.
class Quad {
 public:
    // Corners that coincide leave an edge that everything lies inside of.
    explicit Quad(const std::array<Point, 4>& corners) {
        // Twice the area, of which only the sign counts: it tells which way round the corners go.
        // A negative length turns the slopes about, so that inside is positive either way.
        const float area = cross(corners[2] - corners[0], corners[3] - corners[1]);
        for (int i = 0; i < 4; ++i) {
            const Point from = corners[i], along = corners[(i + 1) % 4] - from;
            const float length = std::copysign(std::hypot(along.x, along.y), area);
            if (length == 0) continue;
            // The distance from the edge's line, in pixels. For an edge from (0, 0) to (4, 0) with
            // the shape below it, start is 0.5 and perY is 1: the middle of pixel (0, 0) lies half
            // a pixel inside.
            edges_[i] = {cross(along, Point{0.5f, 0.5f} - from) / length, -along.y / length,
                         along.x / length};
        }
    }

    // The pixels of a row that it touches, and those that it fills.
    Span touched(int y, const PixelBox& clip) const { return within(y, clip, 0.5f); }
    Span full(int y, const PixelBox& clip) const { return within(y, clip, -0.5f); }
    // How much of a pixel it covers.
    float part(int x, int y) const {
        float part = 1;
        // An edge through the middle of a pixel leaves 0.5 of it, one half a pixel away all or
        // nothing. At a corner the shares are multiplied.
        for (const Edge& edge : edges_) part *= std::clamp(edge.inside(x, y) + 0.5f, 0.f, 1.f);
        return part;
    }

 private:
    Span within(int y, const PixelBox& clip, float margin) const {
        Span span{static_cast<float>(clip.left), static_cast<float>(clip.right - 1)};
        // For a left edge at x = 2, inside(0, y) is -1.5: with a margin of -0.5 the span begins at
        // 2, with 0.5 at 1.
        for (const Edge& edge : edges_) span.keep(edge.inside(0, y) + margin, edge.perX);
        return span;
    }

    std::array<Edge, 4> edges_;
};

}  // namespace

void Canvas::quad(const Transform& world, const std::array<Point, 4>& corners, Color color) {
    std::array<Point, 4> at;
    std::transform(corners.begin(), corners.end(), at.begin(), toDevice(world));
    // Without an area, no sign tells inside from outside.
    if (cross(at[2] - at[0], at[3] - at[1]) == 0) return;
    const auto [left, right] = std::minmax({at[0].x, at[1].x, at[2].x, at[3].x});
    const auto [highest, lowest] = std::minmax({at[0].y, at[1].y, at[2].y, at[3].y});
    Look look(packed(color));
    // Exact corners, since a move by a fraction of a pixel changes the soft edges even where the
    // box stays the same.
    for (const Point corner : at) look.add(corner.x, corner.y);
    drawn(wider({snapped(left), snapped(highest), snapped(right), snapped(lowest)}), look,
          [&] { fillQuad(at, color); });
}

void Canvas::fillQuad(const std::array<Point, 4>& at, Color color) {
    const Quad quad(at);
    const auto [highest, lowest] = std::minmax({at[0].y, at[1].y, at[2].y, at[3].y});
    const PixelBox& clip = clips_.back();
    // One row more on either side, for edges that reach into it.
    const int top = std::max(clip.top, snapped(highest - 1)),
              bottom = std::min(clip.bottom, snapped(lowest + 1));
    const std::uint32_t pixel = premultiplied(color);
    for (int y = top; y < bottom; ++y) {
        const Span touched = quad.touched(y, clip), full = quad.full(y, clip);
        for (int x = touched.first(); x <= touched.last(); ++x) {
            // With 3 to 9 touched and 4 to 8 full, pixel 3 is blended by its part, the next five
            // at once, and 9 by its part again.
            if (x == full.first() && full.last() >= x) {
                blendColor(pixels_.row(y) + x, pixel, full.last() - x + 1);
                x = full.last();
                continue;
            }
            blendPart(pixels_.row(y)[x], pixel, quad.part(x, y));
        }
    }
}

void Canvas::tint(const Transform& world, Rect rect, std::span<const std::array<Point, 4>> spared,
                  Color color) {
    const PixelBox place = covered(toDevice(world), rect);
    Look look(packed(color));
    std::vector<Quad> quads;
    for (std::array<Point, 4> corners : spared) {
        std::ranges::transform(corners, corners.begin(), toDevice(world));
        for (const Point corner : corners) look.add(corner.x, corner.y);
        quads.emplace_back(corners);
    }
    // Of a pixel on an edge, only a part is tinted.
    const auto tinted = [&](int x, int y) {
        float part = 1;
        // Each quad turns the part about: a quarter covered leaves 0.75, all covered 0. Where two
        // quads overlap, 0 becomes 1 again, and the pixel is tinted.
        for (const Quad& quad : quads) part += quad.part(x, y) * (1 - 2 * part);
        const auto factor = [&](int full) {
            // The half rounds: no part gives 255, all of it gives full, and a quarter of 55 gives
            // 205.
            return static_cast<std::uint8_t>(255.5f - static_cast<float>(255 - full) * part);
        };
        return Shade{packed({factor(color.r), factor(color.g), factor(color.b), 255})};
    };
    drawn(place, look, [&] {
        const PixelBox box = clips_.back().common(place);
        std::vector<std::pair<int, int>> edges;
        for (int y = box.top; y < box.bottom && !box.empty(); ++y) {
            edges.clear();
            for (const Quad& quad : quads) {
                const Span touched = quad.touched(y, box), full = quad.full(y, box);
                const int end = touched.last() + 1;
                if (touched.first() >= end) continue;
                const bool has_middle = full.first() <= full.last();
                // Always two stretches for a quad, its left and its right edge, as each switches
                // outside below. 3 to 9 touched and 4 to 8 full give [3, 4) and [9, 10); without a
                // middle they are [3, 10) and an empty one.
                edges.emplace_back(touched.first(), has_middle ? full.first() : end);
                edges.emplace_back(has_middle ? full.last() + 1 : end, end);
            }
            std::ranges::sort(edges);
            std::uint32_t* const row = pixels_.row(y);
            int x = box.left;
            bool outside = true;
            for (const auto& [begin, end] : edges) {
                // Between edges the part is the same throughout, so the tint of the first pixel
                // does for all.
                if (outside && begin > x) shadeRow(row + x, begin - x, tinted(x, y));
                // Starting no earlier than x keeps pixels in overlapping edges from being shaded
                // twice.
                for (x = std::max(x, begin); x < end; ++x) shadeRow(row + x, 1, tinted(x, y));
                outside = !outside;
            }
            if (outside) shadeRow(row + x, box.right - x, tinted(x, y));
        }
    });
}

void Canvas::line(const Transform& world, Point from, Point to, float width, Color color) {
    const Point along = to - from;
    const float length = std::hypot(along.x, along.y);
    // The size of a device pixel in the line's own units: thinner lines are widened to it. The
    // lower limit keeps a world shrunk to nothing from dividing by 0.
    const float pixel = 1 / (scale_ * std::max(std::hypot(world.a, world.b), 1e-6f));
    const float half = std::max(width, pixel) / 2;
    if (length == 0) return;
    if (along.x == 0)
        return rectangle(world, {from.x - half, std::min(from.y, to.y), half * 2, length}, color);
    if (along.y == 0)
        return rectangle(world, {std::min(from.x, to.x), from.y - half, length, half * 2}, color);
    // Across the line and half as long as it is wide: for along (3, 4) and half 1 it is (-0.8,
    // 0.6).
    const Point side = Point{-along.y, along.x} * (half / length);
    quad(world, {from + side, to + side, to - side, from - side}, color);
}

void Canvas::roundedRectangle(const Transform& world, Rect rect, float radius, Color color) {
    // The 0 selects the add for two floats; alone, the radius would be cut to a whole number.
    drawn(wider(covered(toDevice(world), rect)), Look(packed(color)).add(world).add(rect).add(radius, 0),
          [&] { fillRounded(world, rect, radius, color); });
}

void Canvas::fillRounded(const Transform& world, Rect rect, float radius, Color color) {
    // A larger radius would make the straight sides negative: 10 by 4 allows at most 2.
    radius = std::min({radius, rect.width / 2, rect.height / 2});
    Transform shape = toDevice(world);
    const bool isUpright = upright(shape, rect.width, rect.height);
    if (isUpright) {
        // From here on radius and rect are in pixels. Both need the old shape, so it is reset
        // last.
        radius *= std::hypot(shape.a, shape.b);
        rect = rectOf(covered(shape, rect));
        shape = {};
    }
    const Transform back = shape.inverse();
    const float pixelsToUnit = std::hypot(shape.a, shape.b);
    const Point middle{rect.x + rect.width / 2, rect.y + rect.height / 2};
    const Size straight{rect.width / 2 - radius, rect.height / 2 - radius};
    const std::uint32_t pixel = premultiplied(color);
    const PixelBox box = clips_.back().common(covered(shape, rect));
    for (int y = box.top; y < box.bottom && !box.empty(); ++y) {
        const Point start =
            back({static_cast<float>(box.left) + 0.5f, static_cast<float>(y) + 0.5f}) - middle;
        // Between the corners an upright row is full from side to side, as rect ends on whole
        // pixels.
        if (isUpright && std::abs(start.y) <= straight.height) {
            blendColor(pixels_.row(y) + box.left, pixel, box.width());
            continue;
        }
        for (int x = box.left; x < box.right; ++x) {
            const Point at = start + Point{back.a, back.b} * static_cast<float>(x - box.left);
            const float beyondX = std::abs(at.x) - straight.width, beyondY = std::abs(at.y) - straight.height;
            // How far a point lies outside the inner rectangle, negative within it. With 3 and 4
            // beyond it is 5, so at radius 5 and scale 1 the pixel is half covered.
            const float outside =
                beyondX > 0 && beyondY > 0 ? std::hypot(beyondX, beyondY) : std::max(beyondX, beyondY);
            blendPart(pixels_.row(y)[x], pixel, (radius - outside) * pixelsToUnit + 0.5f);
        }
    }
}

}  // namespace engine
