/*
 * Lets the player drag objects between boxes, each held by a place. A touch runs through pickUp(),
 * lift() once it is more than a tap, and then drop() or returnHome(); drop() ends in settle(),
 * which swaps the two objects if the target is taken. `from_` is the place where the touch began
 * and `dragged_` the lifted object, which is a child of this node meanwhile. Both are empty
 * between drags.
 */
#include "app/controls/ui_drag.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/stage.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll.h"

using engine::Node;
using engine::Point;
using engine::Touch;

namespace {

constexpr int above_its_box = 1;
constexpr float lifted = 150;

Point middleOf(const Node& node) {
    return {node.size().width / 2, node.size().height / 2};
}

// Whether the player sees the node under this point: lists hide what is scrolled away.
bool seenAt(const Node& node, Point screen) {
    if (!node.shown() || !node.hit(node.toLocal(screen))) return false;
    for (const Node* above = node.parent(); above; above = above->parent()) {
        // A clipping ancestor cuts off what lies outside it, so the point has to be inside each of
        // them.
        if (above->clipping() && !above->hit(above->toLocal(screen))) return false;
    }
    return true;
}

const engine::ScrollArea* listAround(const Node& node) {
    for (const Node* above = node.parent(); above; above = above->parent()) {
        if (const auto* list = dynamic_cast<const engine::ScrollArea*>(above)) return list;
    }
    return nullptr;
}

// A finger that goes slantwise wants the object, and so does one that pulls the list beyond its end.
bool scrollsThatWay(const engine::ScrollArea& list, Point way) {
    const float x = std::abs(way.x), y = std::abs(way.y);
    const Point now = list.scrolled(), end = list.reach();
    // A way counts as straight when one direction is more than twice the other: {30, 10} is
    // sideways, and the list takes it if it still has room there. {30, 20} is neither, so the
    // object is lifted.
    if (x > 2 * y) return way.x > 0 ? now.x > 0 : now.x < end.x;
    return y > 2 * x && (way.y > 0 ? now.y < end.y : now.y > 0);
}

}  // namespace

// --- One place

void UIDragItem::put(Node& object) {
    // Also undoes what lifting changed, such as the opacity. The object must already be a child of
    // the box, as its position is counted from there.
    object_ = object;
    object.setAnchor({0.5f, 0.5f});
    object.setPosition(middleOf(*box_));
    object.setOpacity(255);
    if (auto* panel = dynamic_cast<engine::Panel*>(box_.get())) panel->setSpot(object, {});
}

void UIDragItem::setDragObj(engine::NodePtr object) {
    if (Node* present = dragObj()) present->remove();
    if (object && dragBox()) put(box_->adopt(std::move(object), above_its_box));
}

void UIDragItem::setDragObjFun(Source source) {
    // Kept beyond the first object, so that lift() can fill the place again.
    source_ = std::move(source);
    setDragObj(source_ ? source_() : nullptr);
}

// --- All of them

UIDrag::UIDrag() {
    setAnchor({0, 0});
    setTouchEnabled(true);
}

UIDragItem& UIDrag::addDragItem(Node& box, int group) {
    return *places_.emplace_back(std::make_shared<UIDragItem>(box, group));
}

UIDragItem* UIDrag::find(const Node& box) const {
    const auto found = std::find_if(places_.begin(), places_.end(),
                                    [&](const Place& place) { return place->dragBox() == &box; });
    return found == places_.end() ? nullptr : found->get();
}

void UIDrag::removeDragAll() {
    for (const Place& place : places_) place->setDragObj(nullptr);
    places_.clear();
    from_ = nullptr;
    // An object in mid-drag is a child of this node and goes here too.
    removeChildren();
}

UIDrag::Place UIDrag::placeAt(Point screen, bool filled) const {
    for (const Place& place : places_) {
        // The place where the drag began is left out, so an object let go over its own box finds
        // no target and returns home.
        if (place == from_ || !place->dragBox()) continue;
        // For a drop, a place may offer another area than its box; picking up goes by the box and
        // needs an object in it.
        const Node& area = !filled && place->reach_ ? *place->reach_ : *place->dragBox();
        if (!seenAt(area, screen)) continue;
        if (!filled || place->dragObj()) return place;
    }
    return nullptr;
}

bool UIDrag::touched(const Touch& touch) {
    if (touch.began()) return pickUp(touch);
    // Nothing was picked up, or it has gone meanwhile.
    if (from_ && !dragged_ && !from_->dragObj()) from_ = nullptr;
    if (!from_) return true;
    if (touch.moved()) {
        if (!dragged_ && !touch.tap) lift(touch);
        if (dragged_) dragged_->setPosition(toLocal(touch.position) - grip_);
    } else if (touch.ended()) {
        drop(touch.position);
    } else {
        returnHome();
    }
    return true;
}

bool UIDrag::pickUp(const Touch& touch) {
    // One finger drags at a time.
    if (from_) return false;
    from_ = placeAt(touch.position, true);
    if (!from_) return false;
    const Node& object = *from_->dragObj();
    // How far the finger is from the object's middle, so that the object doesn't jump when lifted.
    // A finger at {105, 80} on a middle of {100, 100} gives {5, -20}; at {205, 80} the object then
    // stands at {200, 100}.
    grip_ = toLocal(touch.position) - toLocal(object.toScreen(middleOf(object)));
    // In a list the touch has to pass through, since it may turn out to be a scroll.
    setSwallowsTouches(!listAround(*from_->dragBox()));
    return true;
}

void UIDrag::lift(const Touch& touch) {
    const auto* list = listAround(*from_->dragBox());
    if (list && scrollsThatWay(*list, touch.position - touch.start)) {
        // The list gets this touch; with no place set, the rest of it is ignored here.
        from_ = nullptr;
        return;
    }
    stage()->takeOver(touch.finger, *this);
    // The place must let go of the object before it is refilled, because setDragObj() removes
    // whatever the place still holds.
    dragged_ = std::exchange(from_->object_, {});
    dragged_->moveInto(*this, 0);
    dragged_->setOpacity(lifted);
    if (from_->source_) from_->setDragObj(from_->source_());
}

void UIDrag::drop(Point screen) {
    // Shared copies keep both places alive if a callback calls removeDragAll(). That clears
    // `from_`, which is why it is checked again after onDragDownBefore.
    const Place from = from_, to = dragged_ ? placeAt(screen, false) : nullptr;
    // A taken target needs the box of the origin, as its object has to move there.
    const bool fits =
        to && (!to->dragObj() || from->dragBox()) && (!onDragDownBefore || onDragDownBefore(*from, *to));
    if (!fits || !from_ || !dragged_) return returnHome();
    settle(*from, *to);
    if (const auto after = onDragDownAfter) after();
}

void UIDrag::settle(UIDragItem& from, UIDragItem& to) {
    // Removes the refill that the source made during lifting.
    from.setDragObj(nullptr);
    if (Node* other = to.dragObj()) {
        // The other object leaves first, because to.put() overwrites the only handle to it in that
        // place.
        other->moveInto(*from.dragBox(), above_its_box);
        from.put(*other);
    }
    Node& object = *std::exchange(dragged_, {});
    object.moveInto(*to.dragBox(), above_its_box);
    to.put(object);
    // A source goes with its object: two objects trade theirs, and an empty target gets a copy.
    from.dragObj() ? std::swap(from.source_, to.source_) : void(to.source_ = from.source_);
    from_ = nullptr;
}

void UIDrag::returnHome() {
    const Place home = std::exchange(from_, nullptr);
    const auto object = std::exchange(dragged_, {});
    // A touch that ended before lifting has no object in hand, and the place still holds its own.
    if (!home || !object) return;
    // A refill would be in the way of the object that comes back.
    home->setDragObj(nullptr);
    if (!home->dragBox()) return object->remove();
    object->moveInto(*home->dragBox(), above_its_box);
    home->put(*object);
}
