#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/geometry.h"
#include "engine/node.h"

namespace engine {

// What a player could aim at. A finger that comes down on what has just appeared or moved, or where something
// has just gone, meant what was there before. One that taps on at the same place slips, and hasn't looked;
// one that has gone elsewhere has seen what it aims at.
class Aim {
 public:
    explicit Aim(const Stage& stage) : stage_(stage) {}

    void advance(double seconds) { now_ += seconds; }
    // Sees what has changed since the last look: after each tap, and in each frame before the removed nodes
    // end.
    void look(Node& root);

    // The player sees now what has changed: on a slow machine later than it did.
    void shown();

    bool isTooEarly(Point position) const;
    bool isTooEarly(const Node& node) const;

    // The stage tells of each touch, and of what a tap is about to reach. That may go with the tap, or be
    // covered until an answer comes, which may be sooner than the second of two quick taps: that one then
    // means nothing else.
    void heard(const Touch& touch);
    void taps(const Handle<>& node, Point position) { tap_ = {node, position, now_, false}; }
    // Escape and Enter do what a tap does.
    void pressed() { touchedAt_ = now_; }
    // A mouse that moves is on its way to something.
    void pointed() { pointedAt_ = now_; }
    bool isPointing() const;
    bool isTapping() const { return now_ < tapsUntil_; }
    bool isAtRest() const;

 private:
    // When something happened, and whether a picture has shown it since.
    struct Moment {
        double at = -10;
        bool isSeen = true;
    };
    // What takes touches.
    struct Thing {
        Handle<> node;
        // On the screen, and where its middle has come to rest.
        Rect place;
        Point rests;
        // When it was first seen, with this price; and when it moved.
        Moment came, moved;
        // In the order of drawing, and in that of the look before.
        int order = 0, before = 0;
        int look = 0;
        bool inSight = true, spends = false;
        // It came upon a tap: the player looks out for it.
        bool awaited = false;
    };
    struct Gone {
        Rect place;
        double until;
    };
    struct Tap {
        Handle<> node;
        Point position;
        double at = -1;
        bool hasGone = false;
    };

    using Things = std::unordered_map<const Node*, Thing>;
    void lookAt(Node& node, Rect sight, bool scrolls);
    void see(Node& node, const Rect& sight, bool scrolls);
    void follow(Thing& thing) const;
    void miss();
    void recognize(Node& node, std::vector<Thing>& gone);
    bool isCovered(const Thing& gone) const;
    bool isNews(const Thing& thing, bool isSlip) const;

    const Stage& stage_;
    Things things_;
    std::vector<Node*> appeared_;
    std::vector<Gone> gone_;
    Tap tap_;
    int looks_ = 0, order_ = 0;
    // Where the last finger was lifted.
    std::optional<Point> lifted_;
    double now_ = 0, tapsUntil_ = 0, touchedAt_ = -1, pointedAt_ = -1;
};

}  // namespace engine
