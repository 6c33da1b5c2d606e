#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/node.h"

// A place on which an object can lie: a node of the screen, with the object in its middle.
class UIDragItem {
 public:
    using Source = std::function<engine::NodePtr()>;

    explicit UIDragItem(engine::Node& box, int group = -1) : box_(box), group_(group) {}

    // Null once somebody has removed them.
    engine::Node* dragBox() const { return box_.get(); }
    engine::Node* dragObj() const { return object_.get(); }
    // In place of the one that lies there; null for none.
    void setDragObj(engine::NodePtr object);
    // Makes copies of this place's object, the first one at once. While the object is away, a copy lies
    // there, and whoever makes them travels with it.
    void setDragObjFun(Source source);

    // Wherever the player lets go over this area, the object falls into the box.
    void setReach(engine::Node& area) { reach_ = area; }

    // What a place is for; its meaning is the screen's.
    int getGroup() const { return group_; }

 private:
    friend class UIDrag;

    void put(engine::Node& object);

    engine::Handle<> box_, object_, reach_;
    Source source_;
    int group_;
};

// Lets the player drag objects from place to place: one that comes down on another changes places with it. It
// covers the screen above the places, and takes only touches that pick something up. In a list, a finger that
// moves the way the list scrolls goes on scrolling it.
//
//     auto& drag = window.add<UIDrag>();
//     drag.addDragItem(slot, 1);
//     drag.addDragItem(cell, 1000).setDragObjFun([=] { return makePortrait(member); });
class UIDrag : public engine::Node {
 public:
    UIDrag();

    UIDragItem& addDragItem(engine::Node& box, int group = -1);
    UIDragItem* find(const engine::Node& box) const;
    // Takes every object away, the one in flight too.
    void removeDragAll();

    // Whether an object may be dropped there. What is refused returns.
    std::function<bool(const UIDragItem& from, const UIDragItem& to)> onDragDownBefore;
    // It lies in its new place. The screen may build everything anew.
    std::function<void()> onDragDownAfter;

    bool touched(const engine::Touch& touch) override;
    // Wherever something can be picked up, however its parent stands and moves.
    bool hit(engine::Point local) const override { return placeAt(toScreen(local), true) != nullptr; }

 private:
    using Place = std::shared_ptr<UIDragItem>;

    Place placeAt(engine::Point screen, bool filled) const;
    bool pickUp(const engine::Touch& touch);
    void lift(const engine::Touch& touch);
    void drop(engine::Point screen);
    void settle(UIDragItem& from, UIDragItem& to);
    void returnHome();

    std::vector<Place> places_;
    Place from_;
    engine::Handle<> dragged_;  // once it has left its place
    engine::Point grip_;        // from the object's middle to the finger
};
