#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/geometry.h"

namespace engine {

class Node;

// How fast a movement goes on its way; the power of in, out and inOut is the rate handed to Action::eased.
enum class Ease {
    linear,
    in,
    out,
    inOut,
    sineIn,
    sineOut,
    sineInOut,
    exponentialIn,
    exponentialOut,
    exponentialInOut,
    backIn,
    backOut,
    backInOut,
    bounceIn,
    bounceOut,
};
float eased(Ease ease, float progress, float rate = 2);

// What a node does over time: `node.run(sequence(moveBy(0.3, {0, 40}), call([=] { ... })));`
// Time left over when one step ends goes to the next. A call at the end comes exactly once, and never when
// the action was stopped or replaced, or the node was removed.
class Action {
 public:
    // Who runs it, and whether it was stopped meanwhile: by one of its own calls, too.
    struct Run {
        Node& node;
        bool stopped = false;
    };

    // One kind of action. `advance` returns the seconds it had no use for, or less than 0 while it goes on.
    class Step {
     public:
        virtual ~Step() = default;
        virtual void start(Run& run) = 0;
        virtual double advance(Run& run, double seconds) = 0;
        virtual void setEase(Ease, float) {}
    };

    explicit Action(std::unique_ptr<Step> step) : step_(std::move(step)) {}

    Action eased(Ease ease, float rate = 2) &&;

    void start(Run& run) { step_->start(run); }
    double advance(Run& run, double seconds) { return step_->advance(run, seconds); }

 private:
    std::unique_ptr<Step> step_;
};

Action moveTo(double seconds, Point position);
Action moveBy(double seconds, Point distance);
Action scaleTo(double seconds, float scale);
Action scaleTo(double seconds, float x, float y);
Action scaleBy(double seconds, float factor);
Action rotateTo(double seconds, float degrees);
Action rotateBy(double seconds, float degrees);
// Opacities run from 0 to 255.
Action fadeTo(double seconds, float opacity);
inline Action fadeIn(double seconds) {
    return fadeTo(seconds, 255);
}
inline Action fadeOut(double seconds) {
    return fadeTo(seconds, 0);
}

Action lightTo(double seconds, Color light);

Action wait(double seconds);
Action call(std::function<void()> callback);
Action show();
Action hide();
Action removeNode();

Action inSequence(std::vector<Action> actions);
Action atOnce(std::vector<Action> actions);
template <class... Actions>
Action sequence(Actions... actions) {
    std::vector<Action> all;
    (all.push_back(std::move(actions)), ...);
    return inSequence(std::move(all));
}
template <class... Actions>
Action together(Actions... actions) {
    std::vector<Action> all;
    (all.push_back(std::move(actions)), ...);
    return atOnce(std::move(all));
}
Action repeat(int times, Action action);
Action repeatForever(Action action);

}  // namespace engine
