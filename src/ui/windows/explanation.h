#pragma once

#include <string>

#include "engine/node.h"
#include "engine/widgets/panel.h"

// A bubble with a few words in it, over a window.
engine::Panel& addBubble(engine::Panel& window, const std::string& text);
// Its tail stands there, below its left end; near the right edge it turns to the other side.
void standOver(engine::Panel& bubble, engine::Point place, float right_edge);

// What a sign or a face of a window means, in a bubble over it: one at a time. A tap on the bubble closes it,
// and so does a second one on what it explains.
class Explanation {
 public:
    void toggle(engine::Panel& window, engine::Node& sign, const std::string& text);
    void close();

 private:
    engine::Handle<> bubble_, sign_;
};
