#pragma once

#include "engine/geometry.h"

// Where the hospital map lies on the screen, and how large. A position is that of the map's middle on the
// screen; the map always covers the whole screen.
class MapCamera {
 public:
    // What a drag near a border of the screen points to.
    enum class Border {
        none = 0,
        top_right = 1,
        right = 3,
        bottom_right = 5,
        bottom = 6,
        bottom_left = 7,
        left = 9,
        top_left = 11,
        top = 12,
    };

    static constexpr float lowest = 0.6f, highest = 2;

    MapCamera() = default;
    explicit MapCamera(engine::Size map) : map_(map) {}

    engine::Point position{};
    float zoom = 1;

    // The nearest position that leaves no gap between the map and the edge of the screen.
    engine::Point covering(engine::Point position, engine::Size screen) const;
    // The position that brings a point of the map to the middle of the screen.
    engine::Point focusing(engine::Point point, engine::Size screen) const;
    // The point of the map that is in the middle of the screen.
    engine::Point centre(engine::Size screen) const;

    // Changes the size; the middle of the screen stays where it is.
    void zoomTo(float zoom, engine::Size screen);
    void panBy(engine::Point way, engine::Size screen);
    // What the player looks at stays in the middle of a window that changes its size.
    void resizeScreen(engine::Size before, engine::Size now);
    // How far the map moves when something is held at that border; it never moves beyond its edge.
    engine::Point shiftTowards(Border border, engine::Size screen) const;

 private:
    engine::Size map_;
};
