#pragma once

#include "engine/widgets/panel.h"

// A box of its own layout over a window, or over the whole hospital. It darkens what lies below, and goes
// with a tap on its button "close", if it has one: the veil, which is its parent, is all there is to remove.
//
//     engine::Panel& box = addPopup(window, "ui/ui/box_rate.layout");
engine::Panel& addPopup(engine::Node& parent, const std::string& layout, int z = 1, float darkness = 105);
// Shows a window smaller if the screen has no room for it, its title and the button that closes it: now, or
// whenever the screen changes.
void fitScreen(engine::Panel& window, float above_and_below = 60);
void keepOnScreen(engine::Panel& window);
// What stands along the lower edge is as wide as the screen, but never narrower than its widgets need: on a
// narrow screen, all of it is shown so much smaller.
float widthAlongEdge();
float scaleAlongEdge();
// For what is only looked at: any touch takes it away.
void closeAnywhere(engine::Panel& popup);
