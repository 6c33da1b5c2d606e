// Whom one sees on the map, and where. Whatever floats over it makes way for their faces, and a tap through
// glass reaches them.
#pragma once

#include <span>
#include <vector>

#include "app/records.h"
#include "engine/geometry.h"
#include "engine/node.h"

class InSight {
 public:
    static constexpr Reset reset = Reset::session;
    static InSight& getInstance();

    // All places are points of the map. Where there is none, everything stands where it likes.
    engine::Node* map() const { return map_.get(); }

    // --- Whoever draws the people tells in each frame who is there. Who walks is soon gone again: only who
    // stands has a face to make way for. Before anything finds its place, the `signs` have theirs, whatever
    // they cover: they ask for a tap, or one knows a room by them.
    void begin(engine::Node& map, std::vector<engine::Rect> signs);
    void add(const engine::Rect& body) { bodies_.push_back(body); }
    void addFace(engine::Point middle) { faces_next_.push_back(middle); }

    // --- Whatever floats asks in each frame. It is as large as `box`, counted from its own place, and has
    // the first of the `places` where it covers neither a face nor what has asked before. That place it keeps
    // (`kept`) until it is taken: nothing jumps about. -1 where there is none.
    int stand(int kept, const engine::Rect& box, std::span<const engine::Point> places);
    // What rises or shines for some seconds asks once, and keeps its place for so long.
    int stand(const engine::Rect& box, std::span<const engine::Point> places, double seconds);
    // What stays looks for its place by itself: one of these, which are its parent's points.
    void keepClear(engine::Node& what, const engine::Rect& box, std::vector<engine::Point> places);

    bool isSomebodyAt(engine::Point place) const;
    // All have gone, and nobody tells any more.
    void clear() { bodies_.clear(), faces_.clear(), faces_next_.clear(); }

 private:
    bool isFree(const engine::Rect& place, float slack) const;

    struct Lasting {
        engine::Rect place;
        double until;
    };

    struct Staying {
        engine::Handle<> node;
        engine::Rect box;
        std::vector<engine::Point> places;
        int kept;
    };

    engine::Handle<> map_;
    std::vector<engine::Rect> bodies_, taken_;
    // In the order of their x; and those of this frame, who are not all there yet.
    std::vector<engine::Point> faces_, faces_next_;
    std::vector<Lasting> lasting_;
    std::vector<Staying> staying_;
};
