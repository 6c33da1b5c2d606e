#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

namespace engine {
class Panel;
}

// The bubbles that point out new functions, most of them on the map. Each stays until the player taps it, or
// has used what it is about. Where two would cover each other, the newer one is seen first.
class UnLockView : public SessionModule<UnLockView> {
 public:
    // Other modules drive them by an event; their numbers stand in un_lock_view.cpp.
    UnLockView();

    // During a visit, and while the hospital is rearranged, there are none.
    void showAll(bool visible);

 private:
    void show(int bubble);
    void hide(int bubble);
    void remove(int bubble);
    void settle();
    void turn(engine::Panel& panel);
    void turnBack();

    struct Bubble {
        int number;
        engine::Handle<engine::Panel> panel;
        bool wanted = true;
    };
    Bubble* find(int number);
    engine::Panel* makeOnMap(int bubble);
    static engine::Panel* makeBesideButton(int bubble);
    void setTexts(const Bubble& bubble);

    std::vector<Bubble> bubbles_;  // the newest last
    engine::Registration changes_, language_;
};
