#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/new_functions.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

namespace engine {
class Panel;
}

// Introduces new functions: a bubble with one sentence beside the building or the button that leads there.
// They come one at a time, when the player has nothing in hand and the function can be used; the view goes
// there and comes back. Each stays until the player taps it, which opens the function, or has found that
// alone. Those whose turn hasn't come wait for the next visit too.
class NewFunctionBubbles : public SessionModule<NewFunctionBubbles> {
 public:
    // A new level brings them (LevelUps); FunctionFound takes them away, and so does their window.
    NewFunctionBubbles();

    // During a visit, and while the hospital is rearranged, there are none.
    void showAll(bool visible);

 private:
    struct Waiting {
        NewFunction function;
        // The view has gone there once.
        bool was_shown = false;
    };

    void add(NewFunction function);
    void use(NewFunction function);
    void remove(NewFunction function);
    void look();
    void giveWay();
    bool isOnShow() const { return on_show_ != NewFunction::none; }
    const Waiting* next() const;
    void present(NewFunction function);
    void leadTo(engine::Point place);
    void open(NewFunction function);
    void setTexts();

    void remember() const;

    std::vector<Waiting> waiting_;  // with the one on show
    NewFunction on_show_ = NewFunction::none;
    engine::Handle<engine::Panel> bubble_;
    bool visible_ = true;
    // For how long the player's hands have rested, and since the last bubble came.
    double at_rest_ = 0, since_last_ = 1000;
    // What was in the middle of the screen before the view went to something new.
    std::optional<engine::Point> seen_before_;
    engine::Point led_to_;
    std::vector<engine::Registration> listening_;
};
