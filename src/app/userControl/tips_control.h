#pragma once

#include <map>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// Points something out: markers on the map that stay until somebody removes them, and bubbles that explain a
// window until the next touch.
class TipsControl : public SessionModule<TipsControl> {
 public:
    // Once in a game session, when the simulation starts.
    void begin();

    // A marker at a point of the map, to which the view glides. A key has one marker; the event
    // HideMarker removes it. The marker of the officers, 2, stands beside the point.
    void playTipsGuide(engine::Point place, int key);

    enum class Help { staff_skills, staff_mood, patient_mood, chance_of_a_cure };
    // Opens the bubble beside the button that asks for it; while one is open, it only closes that one.
    void showFuncTips(Help help, engine::Node& button);

 private:
    void removeTipsGuide(int key);
    void removeTipsBg();

    std::map<int, engine::Handle<>> markers_;
    engine::Handle<> bubble_;
    engine::Registration hide_marker_;
};
