#pragma once

#include <map>

#include "engine/node.h"
#include "framework/session.h"

// Points something out: markers on the map that stay until somebody removes them, and bubbles that explain a
// window until the next touch.
class TipsControl : public SessionModule<TipsControl> {
 public:
    // A marker at a point of the map. A key has one marker. That of the officers, 2, stands beside the point.
    engine::Node* showMarker(engine::Point place, int key);
    void removeMarker(int key);

    enum class Help {
        staff_skills,
        staff_mood,
        patient_mood,
        chance_of_a_cure,
        patients_so_far,
        hospital_score
    };
    // Opens the bubble beside the button that asks for it; while one is open, it only closes that one.
    void explain(Help help, engine::Node& button);

 private:
    void removeTipsBg();

    std::map<int, engine::Handle<>> markers_;
    engine::Handle<> bubble_;
};
