#pragma once

#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "engine/geometry.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "engine/touch.h"

namespace engine {

class Aim;
struct RunningActions;

// The tree that is on show: it hands touches to its nodes, moves their actions on and draws them.
class Stage {
 public:
    explicit Stage(Size size);
    ~Stage();

    // The design is 960 by 640; a wider window shows more width.
    Size size() const { return root_->size(); }
    void resize(Size size);
    void rescaled() { root_->rescaleTree(); }

    // The scene on show. The old one lives until the end of the frame.
    Node& scene() { return *scene_; }
    void setScene(NodePtr scene);

    // The node that a finger would reach there first, or null.
    Node* touchable(Point position) const;

    // Fingers and mouse, in screen points.
    void touch(int finger, Touch::Phase phase, Point position);
    void cancelTouches();
    bool isTouched() const { return !fingers_.empty(); }
    // From now on that finger is this node's alone; for everyone else its touch is cancelled.
    void takeOver(int finger, Node& node);
    // Every finger that goes down, whoever claims it.
    Signal<const Touch&> touchBegan;

    // The window has a new picture.
    void shown();
    // Whether a finger that came down there now would be ignored: what is there has just appeared or moved,
    // or something else has just gone. Nobody has to ask for that.
    bool isTooEarly(Point position) const;
    bool isTooEarly(const Node& node) const;
    // Whether a finger may be about to tap: it has come down, and has neither moved nor rested there for
    // long. Whoever brings news waits meanwhile.
    bool isTapping() const;
    // Whether nobody taps, nor has just tapped: many things hop before they open what was asked for. What
    // opens by itself waits meanwhile.
    bool isAtRest() const;
    // What a finger holds doesn't change under it: calls back before the next picture that no finger touches,
    // if the node is still there by then.
    void onceUntouched(Node& node, std::function<void()> change);

    void advanceActions(double seconds);
    void draw(Canvas& canvas) const;
    // Ends the nodes that were removed during this frame.
    void bury();

 private:
    friend class Node;

    using Claims = std::vector<Handle<>>;
    struct Finger {
        Touch last;
        Claims claimed;
    };
    void press(int finger, Point position);
    Claims claim(const Touch& touch);
    void tell(const Touch& touch, const Claims& claims);
    void lift(const Touch& touch, const Claims& claims);
    // What lies in front under each finger that is down.
    std::map<int, Handle<>> underFingers() const;
    void cancelWhatChanged(const std::map<int, Handle<>>& before);
    void collectHits(Node& node, Point screen, std::vector<Handle<>>& hits) const;
    void emptyGrave();

    std::vector<std::shared_ptr<RunningActions>> acting_;
    std::shared_ptr<std::vector<std::unique_ptr<Node>>> grave_;
    std::map<int, Finger> fingers_;
    std::unique_ptr<Aim> aim_;
    Registration presses_;
    std::vector<std::pair<Handle<>, std::function<void()>>> changes_;
    std::unique_ptr<Node> root_;
    Node* scene_ = nullptr;
};

}  // namespace engine
