/*
 * Works out where the map lies and how large it is, without moving any node itself. Panning,
 * zooming and resizing all end in covering, which keeps the screen filled. Focusing undoes centre,
 * except where the map's edge gets in the way.
 */
#include "app/map/map_camera.h"

#include <algorithm>

using engine::Point;
using engine::Size;

namespace {

constexpr float shift_step = 64;

// With a screen of 1000 and half a map of 800, the map's middle may lie from 200 to 800.
float covered(float position, float screen, float half_map) {
    return std::min(std::max(position, screen - half_map), half_map);
}

}  // namespace

Point MapCamera::covering(Point position, Size screen) const {
    return {covered(position.x, screen.width, zoom * map_.width / 2),
            covered(position.y, screen.height, zoom * map_.height / 2)};
}

Point MapCamera::centre(Size screen) const {
    return {map_.width / 2 + (screen.width / 2 - position.x) / zoom,
            map_.height / 2 + (screen.height / 2 - position.y) / zoom};
}

Point MapCamera::focusing(Point point, Size screen) const {
    const Point middle{screen.width / 2, screen.height / 2};
    return covering(middle - (point - Point{map_.width / 2, map_.height / 2}) * zoom, screen);
}

void MapCamera::zoomTo(float wanted, Size screen) {
    // Read before the zoom changes, as centre depends on it.
    const Point anchor = centre(screen);
    // A very wide window needs a larger map than the lowest zoom gives.
    const float covering_zoom = std::max(screen.width / map_.width, screen.height / map_.height);
    // The upper bound rises too, as clamp needs its bounds in order: if covering takes 2.5, both
    // are 2.5.
    zoom = std::clamp(wanted, std::max(lowest, covering_zoom), std::max(highest, covering_zoom));
    position = focusing(anchor, screen);
}

void MapCamera::panBy(Point way, Size screen) {
    position = covering(position + way, screen);
}

void MapCamera::resizeScreen(Size before, Size now) {
    // Moving by half the growth gives the same centre in the new size, and zoomTo starts from
    // that.
    position = position + Point{(now.width - before.width) / 2, (now.height - before.height) / 2};
    zoomTo(zoom, now);
}

Point MapCamera::shiftTowards(Border border, Size screen) const {
    const float half_width = zoom * map_.width / 2, half_height = zoom * map_.height / 2;
    // No way is longer than what the map still has beyond that edge: with a half width of 800 and
    // the middle at 760, left is 40 instead of 64.
    const float left = std::min(shift_step, half_width - position.x);
    const float right = -std::min(shift_step, position.x + half_width - screen.width);
    const float up = -std::min(shift_step, position.y + half_height - screen.height);
    const float down = std::min(shift_step, half_height - position.y);
    switch (border) {
        case Border::top:
            return {0, up};
        case Border::top_left:
            return {left, up};
        case Border::left:
            return {left, 0};
        case Border::bottom_left:
            return {left, down};
        case Border::bottom:
            return {0, down};
        case Border::bottom_right:
            return {right, down};
        case Border::right:
            return {right, 0};
        case Border::top_right:
            return {right, up};
        case Border::none:
            break;
    }
    return {};
}
