#pragma once

#include <string>

#include "app/progress/guide_mgr.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// Shows the tutorial: a frame around the thing to tap, a hand beside it, and a few words at the top. It takes
// no touch: whoever knows better does something else.
class GuideView final : public SessionModule<GuideView> {
 public:
    GuideView();

    // The advisor waits until it has finished.
    bool isTalking() const { return bool(words_); }

 private:
    // What is to be done with what the player has open now, and where.
    struct Aim {
        GuideTask task;
        engine::Node* target = nullptr;
    };
    static Aim aim();
    static engine::Node* targetOf(const GuideTask& task);
    static engine::Node* placeFor(const GuideTask& task);

    void look();
    void say(const GuideTask& task);
    void talk();
    void point(engine::Node* target);
    void placeWords(bool below);
    void follow();
    void end();

    bool running_ = false;
    GuideTask task_;
    engine::Handle<engine::Panel> words_;
    engine::Handle<> frame_, hand_, target_;
    engine::Registration looking_, talking_, following_;
};
