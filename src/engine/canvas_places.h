// Where points come to lie among the pixels of a canvas. Only its own files need to know.
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/canvas.h"

namespace engine {

// The pixel edge next to a place. Places halfway between two are common, so the doubtful case is put where
// none are: neighbours then agree on the edge that they share.
inline int snapped(float place) {
    // In this order, a place that is no number becomes one.
    constexpr float farAway = 1e6f;
    return static_cast<int>(std::floor(std::min(farAway, std::max(-farAway, place)) + 0.504f));
}

// Neither turned nor slanted, as far as one can see over this size.
inline bool upright(const Transform& t, float width, float height) {
    return std::abs(t.b) * width < 0.1f && std::abs(t.c) * height < 0.1f;
}

// The pixels of a rectangle: whole ones where it stands upright, all that it touches where it is turned.
inline PixelBox covered(const Transform& toDevice, Rect rect) {
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    const Point a = toDevice({rect.x, rect.y}), b = toDevice({right, top});
    const Point c = toDevice({right, rect.y}), d = toDevice({rect.x, top});
    const auto [left, farRight] = std::minmax({a.x, b.x, c.x, d.x});
    const auto [upper, lower] = std::minmax({a.y, b.y, c.y, d.y});
    const float margin = upright(toDevice, rect.width, rect.height) ? 0 : 0.5f;
    return {snapped(left - margin), snapped(upper - margin), snapped(farRight + margin),
            snapped(lower + margin)};
}

inline Rect rectOf(const PixelBox& box) {
    return {static_cast<float>(box.left), static_cast<float>(box.top), static_cast<float>(box.width()),
            static_cast<float>(box.height())};
}

// For what a filter spreads, and for copies that end on other pixels.
inline PixelBox wider(const PixelBox& box) {
    constexpr int more = 2;
    return {box.left - more, box.top - more, box.right + more, box.bottom + more};
}

// A stretch of a row.
struct Span {
    float begin, end;

    // Leaves only the places x where start + step * x is not below 0.
    void keep(float start, float step) {
        if (step > 0) {
            begin = std::max(begin, -start / step);
        } else if (step < 0) {
            end = std::min(end, -start / step);
        } else if (start < 0) {
            end = begin - 1;
        }
    }
    int first() const { return static_cast<int>(std::ceil(begin)); }
    int last() const { return static_cast<int>(std::floor(end)); }
};

template <class Work>
void Canvas::drawn(const PixelBox& place, Look look, const Work& work) {
    if (purpose_ == Purpose::whole) return work();
    const PixelBox seen = clips_.back().common(place);
    if (seen.empty()) return;
    if (purpose_ == Purpose::lookOnly) {
        for (const std::size_t fade : fading_) {
            look.add(fades_[fade].opacity, 0);
            fades_[fade].place = fades_[fade].place.with(seen);
        }
        return changes_.add(look.add(seen).value(), seen);
    }
    for (const PixelBox& part : parts_) {
        if (part.top >= seen.bottom) break;
        const PixelBox within = seen.common(part);
        if (within.empty()) continue;
        clips_.push_back(within);
        work();
        clips_.pop_back();
    }
}

}  // namespace engine
