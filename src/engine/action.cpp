/*
 * Changes a node over time. The functions at the end of each part wrap a Step in an Action;
 * whoever runs it calls start once and then advance with the seconds of each frame. A step returns
 * the seconds it did not need, or less than 0 while it goes on, and the steps that hold others
 * pass this time along. Since start sets the progress back, the same step can run again, which
 * Repeat relies on.
 */
#include "engine/action.h"

#include <algorithm>
#include <cmath>

#include "engine/node.h"

namespace engine {

// --- Easing

namespace {

constexpr float pi = 3.14159265f;

// Four parabolas of the same width factor. As n is d squared, each arc meets the next at height 1:
// at t = 1/d the first gives n/d² = 1, and the second starts at 0.25 + 0.75. The comma first
// shifts t to the lowest point of its arc and then computes the height.
float bounce(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
    if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
    return t -= 2.625f / d, n * t * t + 0.984375f;
}

// The second half of a movement that eases in and out is its first half, turned round.
template <class In>
float inThenOut(float t, In in) {
    // With a square for `in`, 0.25 gives 0.125 and 0.75 gives 1 - 0.125 = 0.875. The halves meet
    // at 0.5 because `in` reaches 1 at its end.
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

}  // namespace

float eased(Ease ease, float t, float rate) {
    // Keeps both ends exact, which the curves alone do not: the exponential one starts at 2^-10,
    // not at 0.
    if (t <= 0 || t >= 1) return std::clamp(t, 0.f, 1.f);
    constexpr float overshoot = 1.70158f;
    const auto power = [rate](float x) { return std::pow(x, rate); };
    const auto exponential = [](float x) { return std::pow(2.f, 10 * (x - 1)); };
    // Leaves the range on its way: at 0.5 it is about -0.088, so the movement first draws back.
    const auto back = [](float x) { return x * x * ((overshoot + 1) * x - overshoot); };
    switch (ease) {
        case Ease::linear:
            return t;
        case Ease::in:
            return power(t);
        case Ease::out:
            // The inverse of the power, not its mirror image: at rate 2, 0.25 gives 0.5, where the
            // mirrored curve would give 0.4375. The second half of inOut does use the mirror.
            return std::pow(t, 1 / rate);
        case Ease::inOut:
            return inThenOut(t, power);
        case Ease::sineIn:
            return 1 - std::cos(t * pi / 2);
        case Ease::sineOut:
            return std::sin(t * pi / 2);
        case Ease::sineInOut:
            return (1 - std::cos(t * pi)) / 2;
        case Ease::exponentialIn:
            return exponential(t);
        case Ease::exponentialOut:
            return 1 - exponential(1 - t);
        case Ease::exponentialInOut:
            return inThenOut(t, exponential);
        case Ease::backIn:
            return back(t);
        case Ease::backOut:
            return 1 - back(1 - t);
        case Ease::backInOut:
            return inThenOut(t, back);
        case Ease::bounceIn:
            return 1 - bounce(1 - t);
        case Ease::bounceOut:
            return bounce(t);
    }
    return t;
}

// --- Changes over a time

namespace {

// Whatever runs for a set time. It keeps the clock and the easing; a subclass notes its starting
// point in begin and sets the node in apply, which gets the eased progress, not the share of time.
class Change : public Action::Step {
 public:
    explicit Change(double seconds) : seconds_(seconds) {}

    void start(Action::Run& run) override {
        elapsed_ = 0;
        begin(run.node);
    }
    double advance(Action::Run& run, double seconds) override {
        elapsed_ += seconds;
        // A change of no length is complete at its first advance, which also avoids dividing by 0.
        const double progress = seconds_ > 0 ? std::min(elapsed_ / seconds_, 1.0) : 1;
        apply(run.node, eased(ease_, static_cast<float>(progress), rate_));
        // The last state is applied before the end is reported. Of 0.3 seconds with 0.4 elapsed,
        // 0.1 goes back to the caller.
        return elapsed_ >= seconds_ ? elapsed_ - seconds_ : -1;
    }
    void setEase(Ease ease, float rate) override { ease_ = ease, rate_ = rate; }

 protected:
    virtual void begin(Node& node) = 0;
    virtual void apply(Node& node, float progress) = 0;

 private:
    double seconds_, elapsed_ = 0;
    Ease ease_ = Ease::linear;
    float rate_ = 2;
};

// From where the node stands at the start; `Target` says where it goes from there.
template <class Value>
class Towards : public Change {
 public:
    using Get = Value (*)(const Node&);
    using Set = void (*)(Node&, Value);
    using Target = std::function<Value(Value start)>;

    Towards(double seconds, Get get, Set set, Target target)
        : Change(seconds), get_(get), set_(set), target_(std::move(target)) {}

 protected:
    // Read when the step starts, not when it is made, so a step in a sequence goes on from where
    // the one before it left the node. Repeating scaleBy by 2 therefore gives 2, then 4, then 8
    // times the size.
    void begin(Node& node) override {
        start_ = get_(node);
        end_ = target_(start_);
    }
    void apply(Node& node, float progress) override {
        set_(node, progress >= 1 ? end_ : between(start_, end_, progress));
    }

 private:
    static float between(float a, float b, float t) { return a + (b - a) * t; }
    static Point between(Point a, Point b, float t) { return a + (b - a) * t; }
    static Color between(Color a, Color b, float t) { return mixed(a, b, t); }

    Get get_;
    Set set_;
    Target target_;
    Value start_{}, end_{};
};

// Adds to what others do with the position at the same time.
class MoveBy : public Change {
 public:
    MoveBy(double seconds, Point distance) : Change(seconds), distance_(distance) {}

 protected:
    void begin(Node&) override { done_ = 0; }
    void apply(Node& node, float progress) override {
        // Only the progress since the last frame is added: from 0.25 to 0.5 of a distance of 40
        // that is 10. A second MoveBy on the same node adds up with this one, whereas two moveTo
        // would overwrite each other.
        node.setPosition(node.position() + distance_ * (progress - done_));
        done_ = progress;
    }

 private:
    Point distance_;
    float done_ = 0;
};

// Builds the step from the arguments and hands its ownership to the Action.
template <class T, class... Arguments>
Action action(Arguments&&... arguments) {
    return Action(std::make_unique<T>(std::forward<Arguments>(arguments)...));
}

Action scaleTowards(double seconds, std::function<Point(Point)> target) {
    return action<Towards<Point>>(
        seconds,
        [](const Node& node) {
            return Point{node.scaleX(), node.scaleY()};
        },
        [](Node& node, Point scale) { node.setScale(scale.x, scale.y); }, std::move(target));
}

Action rotateTowards(double seconds, std::function<float(float)> target) {
    return action<Towards<float>>(
        seconds, [](const Node& node) { return node.rotation(); },
        [](Node& node, float degrees) { node.setRotation(degrees); }, std::move(target));
}

}  // namespace

// Meant for a fresh action, as in moveTo(...).eased(Ease::out): it moves itself out to the caller.
// Steps that are no Change ignore the easing, so easing a sequence leaves its parts as they were.
Action Action::eased(Ease ease, float rate) && {
    step_->setEase(ease, rate);
    return std::move(*this);
}

Action moveTo(double seconds, Point position) {
    return action<Towards<Point>>(
        seconds, [](const Node& node) { return node.position(); },
        [](Node& node, Point p) { node.setPosition(p); }, [position](Point) { return position; });
}
Action moveBy(double seconds, Point distance) {
    return action<MoveBy>(seconds, distance);
}

Action scaleTo(double seconds, float scale) {
    return scaleTo(seconds, scale, scale);
}
Action scaleTo(double seconds, float x, float y) {
    return scaleTowards(seconds, [x, y](Point) { return Point{x, y}; });
}
Action scaleBy(double seconds, float factor) {
    return scaleTowards(seconds, [factor](Point start) { return start * factor; });
}

Action rotateTo(double seconds, float degrees) {
    return rotateTowards(seconds, [degrees](float) { return degrees; });
}
Action rotateBy(double seconds, float degrees) {
    return rotateTowards(seconds, [degrees](float start) { return start + degrees; });
}

Action fadeTo(double seconds, float opacity) {
    return action<Towards<float>>(
        seconds, [](const Node& node) { return node.opacity(); },
        [](Node& node, float value) { node.setOpacity(value); }, [opacity](float) { return opacity; });
}

Action lightTo(double seconds, Color light) {
    return action<Towards<Color>>(
        seconds, [](const Node& node) { return node.light(); },
        [](Node& node, Color value) { node.setLight(value); }, [light](Color) { return light; });
}

// --- Moments, and what is put together

namespace {

class Wait : public Action::Step {
 public:
    explicit Wait(double seconds) : seconds_(seconds) {}
    void start(Action::Run&) override { left_ = seconds_; }
    double advance(Action::Run&, double seconds) override {
        left_ -= seconds;
        // At exactly 0 it has ended, with nothing left over.
        return left_ <= 0 ? -left_ : -1;
    }

 private:
    double seconds_, left_ = 0;
};

class Call : public Action::Step {
 public:
    explicit Call(std::function<void(Node&)> callback) : callback_(std::move(callback)) {}
    void start(Action::Run&) override {}
    // The callback runs here and not in start, so an action stopped before its turn comes never
    // calls it. It takes no time and passes on the whole of `seconds`.
    double advance(Action::Run& run, double seconds) override {
        callback_(run.node);
        return seconds;
    }

 private:
    std::function<void(Node&)> callback_;
};

class Sequence : public Action::Step {
 public:
    explicit Sequence(std::vector<Action> steps) : steps_(std::move(steps)) {}
    void start(Action::Run& run) override {
        next_ = 0;
        // Only the first step starts here. The others start when their turn comes, since a change
        // reads the node's state at its start.
        if (!steps_.empty()) steps_[0].start(run);
    }
    double advance(Action::Run& run, double seconds) override {
        // Several steps may pass in one frame: after a wait of 0.1 in a frame of 0.15, the next
        // step starts at once and gets 0.05.
        while (next_ < steps_.size()) {
            seconds = steps_[next_].advance(run, seconds);
            // A callback may have stopped the run, and then no later step may start.
            if (seconds < 0 || run.stopped) return -1;
            if (++next_ < steps_.size()) steps_[next_].start(run);
        }
        return seconds;
    }

 private:
    std::vector<Action> steps_;
    std::size_t next_ = 0;
};

class AtOnce : public Action::Step {
 public:
    explicit AtOnce(std::vector<Action> parts) : parts_(std::move(parts)), left_(parts_.size()) {}
    void start(Action::Run& run) override {
        // Below 0 means still running. The zeros from the constructor would count as ended, so
        // start has to come before advance.
        std::fill(left_.begin(), left_.end(), -1);
        for (auto& part : parts_) part.start(run);
    }
    double advance(Action::Run& run, double seconds) override {
        double unused = seconds;
        bool done = true;
        for (std::size_t i = 0; i < parts_.size(); ++i) {
            // A part that ended in an earlier frame had no use for any of this one.
            if (left_[i] < 0) {
                left_[i] = parts_[i].advance(run, seconds);
                if (run.stopped) return -1;
                if (left_[i] < 0) done = false;
                // What is left over is set by the part that ends last. Parts of 0.1 and 0.3
                // seconds in frames of 0.25 end in the first and the second frame, and the second
                // leaves 0.2. While a part goes on, this value is not used.
                unused = std::min(unused, left_[i]);
            }
        }
        return done ? unused : -1;
    }

 private:
    std::vector<Action> parts_;
    std::vector<double> left_;
};

// Runs one action again and again, starting it afresh for each round. Rounds follow each other
// within a frame: a wait of 0.1 repeated in a frame of 0.25 ends twice and has 0.05 behind it in
// its third round.
class Repeat : public Action::Step {
 public:
    // For ever when `times` is below 0.
    Repeat(int times, Action action) : times_(times), action_(std::move(action)) {}
    void start(Action::Run& run) override {
        left_ = times_;
        if (left_ != 0) action_.start(run);
    }
    double advance(Action::Run& run, double seconds) override {
        while (left_ != 0) {
            const double unused = action_.advance(run, seconds);
            if (unused < 0 || run.stopped) return -1;
            // A count below 0 is left alone and so never reaches the end.
            if (left_ > 0) --left_;
            if (left_ != 0) action_.start(run);
            // What takes no time goes round once a frame.
            if (left_ < 0 && unused >= seconds) return -1;
            // A counted repeat gets here even if its action takes no time, so repeat(3, call(...))
            // makes its three calls in one frame.
            seconds = unused;
        }
        return seconds;
    }

 private:
    int times_, left_ = 0;
    Action action_;
};

}  // namespace

Action wait(double seconds) {
    return action<Wait>(seconds);
}
Action call(std::function<void()> callback) {
    return action<Call>([callback = std::move(callback)](Node&) { callback(); });
}
Action show() {
    return action<Call>([](Node& node) { node.setVisible(true); });
}
Action hide() {
    return action<Call>([](Node& node) { node.setVisible(false); });
}
Action removeNode() {
    return action<Call>([](Node& node) { node.remove(); });
}
Action inSequence(std::vector<Action> actions) {
    return action<Sequence>(std::move(actions));
}
Action atOnce(std::vector<Action> actions) {
    return action<AtOnce>(std::move(actions));
}
Action repeat(int times, Action repeated) {
    // A negative count becomes 0 and does nothing; otherwise it would run for ever.
    return action<Repeat>(std::max(times, 0), std::move(repeated));
}
Action repeatForever(Action repeated) {
    return action<Repeat>(-1, std::move(repeated));
}

}  // namespace engine
