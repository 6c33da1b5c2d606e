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
    void initEvent();

    // A marker at a point of the map, to which the view glides. A key has one marker; the event
    // g_c_2_c_hideTipsGuide removes it.
    void playTipsGuide(engine::Point place, int key);

    enum class Help { recruit = 1, staff_skills, staff_state, patient_state, patient_illness };
    // Opens a bubble; while one is open, it only closes that one.
    void showFuncTips(Help help);
    void Clean();

 private:
    void removeTipsGuide(int key);
    void removeTipsBg();

    std::map<int, engine::Handle<>> markers_;
    engine::Handle<> bubble_;
    engine::Registration hide_marker_, hide_bubble_;
};
