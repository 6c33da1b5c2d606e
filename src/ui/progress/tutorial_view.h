#pragma once

#include <string>

#include "app/progress/tutorial.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"
#include "ui/progress/first_cure.h"

// Shows the tutorial: a frame around the thing to tap, a hand beside it, and a few words at the top. It takes
// no touch: whoever knows better does something else.
class TutorialView final : public SessionModule<TutorialView> {
 public:
    TutorialView();

 private:
    // What is to be done with what the player has open now, and where.
    struct Aim {
        TutorialTask task;
        engine::Node* target = nullptr;
    };
    static Aim aim();
    static engine::Node* targetOf(const TutorialTask& task);
    static engine::Node* placeFor(const TutorialTask& task);

    void look();
    void say(const TutorialTask& task);
    void talk();
    void point(engine::Node* target);
    void placeWords(bool below);
    void follow();
    void end();
    void teach(const TutorialTask& task);
    void askForName();

    bool running_ = false;
    TutorialTask task_;
    // In seconds: since when the room in the player's hand is out of sight.
    double lost_for_ = 0;
    engine::Handle<engine::Panel> words_;
    engine::Handle<> frame_, hand_, target_;
    engine::Registration looking_, talking_, following_;
    FirstCure cure_;
    engine::Registration opening_;
};
