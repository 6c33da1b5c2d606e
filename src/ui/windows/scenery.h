#pragma once

namespace engine {
class Node;
class ScrollArea;
}  // namespace engine

// A row or a list with few things in it has a picture in what they leave free, `room_left` in its window. It
// goes when they need nearly all of the place.
void showRoomLeft(engine::Node& window, engine::ScrollArea& things);
