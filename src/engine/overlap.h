/*
 * Compares two rectangles on both axes; those that merely touch at an edge don't overlap.
 */
#pragma once
#include "engine/geometry.h"
namespace engine {
inline bool overlap(const Rect& one, const Rect& other) {
    return one.x < other.x + other.width && other.x < one.x + one.width && one.y < other.y + other.height &&
           other.y < one.y + one.height;
}
}
