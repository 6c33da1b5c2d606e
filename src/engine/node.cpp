/*
 * Keeps a tree of nodes in which parents own their children, and places, animates and draws it. A
 * node that comes under a parent on the stage enters with everything below it; one that is
 * detached leaves, which ends its actions and drops its registrations. When its owner then lets go
 * of it, `Retire` passes it to the stage's grave, so that code still running in it doesn't lose
 * its node. Children are put in z order only when somebody draws them or asks for the list, and
 * transforms are worked out anew each time.
 */
#include "engine/node.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/running_actions.h"
#include "engine/scheduler.h"
#include "engine/stage.h"

namespace engine {

// `enter` sets `grave_` and `leave` doesn't clear it, so a node just taken off the stage still
// finds it. Without a living grave, `owned` destroys the node at the end of this function.
void Retire::operator()(Node* node) const {
    auto owned = std::unique_ptr<Node>(node);
    if (auto grave = node->grave_.lock()) grave->push_back(std::move(owned));
}

Node::Node() = default;

// `release` gets each child past `Retire`, which could put it in the grave instead of destroying
// it with its parent.
Node::~Node() {
    // What lies below goes with it at once: the frame is over, or it never was on the stage.
    for (auto& child : children_) delete child.release();
}

// Made when first asked for, and the same one until `letGo`; after that the next call makes
// another.
const std::shared_ptr<Node*>& Node::life() {
    if (!life_) life_ = std::make_shared<Node*>(this);
    return life_;
}

// --- The tree

Node& Node::adopt(NodePtr child, int z) {
    Node& added = *child;
    added.parent_ = this;
    added.z_ = z;
    // Equal z needs no sorting, since the newest belongs last among its equals: 3 after 5 marks
    // the list, 5 after 5 doesn't.
    if (!children_.empty() && children_.back()->z_ > z) unsorted_ = true;
    children_.push_back(std::move(child));
    if (stage_) added.enter(*stage_);
    return added;
}

// Needs a parent. It changes only the tree: the node still counts as on the stage until the caller
// sees to `leave`.
NodePtr Node::takeOut() {
    auto& siblings = parent_->children_;
    const auto place = std::ranges::find(siblings, this, &NodePtr::get);
    NodePtr self = std::move(*place);
    siblings.erase(place);
    parent_ = nullptr;
    return self;
}

NodePtr Node::detach() {
    if (!parent_) return nullptr;
    NodePtr self = takeOut();
    if (stage_) leave();
    return self;
}

void Node::removeChildren() {
    while (!children_.empty()) children_.back()->remove();
}

void Node::moveInto(Node& parent, int z) {
    // The node needs a parent here. Between different stages it leaves and enters; within one it
    // only changes places, so its actions and timers go on and neither `left` nor `entered` is
    // called.
    if (stage_ != parent.stage_) {
        parent.adopt(detach(), z);
        return;
    }
    NodePtr self = takeOut();
    parent_ = &parent;
    z_ = z;
    parent.unsorted_ = true;
    parent.children_.push_back(std::move(self));
}

std::vector<Node*> Node::children() const {
    sortChildren();
    std::vector<Node*> all;
    all.reserve(children_.size());
    for (const auto& child : children_) all.push_back(child.get());
    return all;
}

// Depth first, without the node itself: a child comes before what is below it, and that before the
// next child. The first match wins.
Node* Node::find(int tag) const {
    for (const auto& child : children_) {
        if (child->tag_ == tag) return child.get();
        if (Node* found = child->find(tag)) return found;
    }
    return nullptr;
}

Node* Node::find(std::string_view name) const {
    for (const auto& child : children_) {
        if (child->name_ == name) return child.get();
        if (Node* found = child->find(name)) return found;
    }
    return nullptr;
}

bool Node::isBelow(const Node& ancestor) const {
    for (const Node* node = parent_; node; node = node->parent_) {
        if (node == &ancestor) return true;
    }
    return false;
}

void Node::setZ(int z) {
    if (z_ == z) return;
    z_ = z;
    if (parent_) parent_->unsorted_ = true;
}

void Node::sortChildren() const {
    if (!unsorted_) return;
    unsorted_ = false;
    // A stable sort keeps children of equal z in the order in which they were added.
    std::stable_sort(children_.begin(), children_.end(),
                     [](const auto& a, const auto& b) { return a->z_ < b->z_; });
}

void Node::enter(Stage& stage) {
    stage_ = &stage;
    grave_ = stage.grave_;
    if (actions_) {
        actions_->node = this;
        stage.acting_.push_back(actions_);
    }
    // An index stays usable when an `entered` adds children and the vector moves; an iterator
    // would not.
    for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->enter(stage);
    entered();
}

void Node::leave() {
    // Goes backwards and checks the size again, because a `left` may take further children out of
    // the list.
    for (std::size_t i = children_.size(); i-- > 0;) {
        if (i < children_.size()) children_[i]->leave();
    }
    stopActions();
    // The stage's `acting_` may still share these actions, so they must forget the node before it
    // lets go of them.
    if (actions_) actions_->node = nullptr;
    actions_ = nullptr;
    registrations_.clear();
    stage_ = nullptr;
    left();
}

// The player has seen it go: what comes in its place is new, however alike it looks.
void Node::letGo() {
    life_.reset();
    for (const auto& child : children_) child->letGo();
}

void Node::rescaleTree() {
    rescaled();
    for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->rescaleTree();
}

// --- Where it stands

Transform Node::localTransform() const {
    const float ax = anchor_.x * size_.width, ay = anchor_.y * size_.height;
    const float sx = flippedX_ ? -scaleX_ : scaleX_, sy = flippedY_ ? -scaleY_ : scaleY_;
    Transform t{sx, 0, 0, sy, position_.x, position_.y};
    if (rotation_ != 0) {
        // Degrees, with the sign turned round: at 90 the node's x axis points towards smaller y.
        const float angle = -rotation_ * 3.14159265f / 180, c = std::cos(angle), s = std::sin(angle);
        t.a = c * sx, t.b = s * sx, t.c = -s * sy, t.d = c * sy;
    }
    // A mirrored picture turns about its own middle, so that it stays where it stands.
    const float px = flippedX_ ? size_.width - ax : ax, py = flippedY_ ? size_.height - ay : ay;
    // Moves the anchor onto `position_`. A width of 100, an anchor of 0.2 and x = 300 give 280 to
    // 380; flipped, `px` is 80 and `tx` 380, which covers the same stretch.
    t.tx -= t.a * px + t.c * py;
    t.ty -= t.b * px + t.d * py;
    // Here `position_` means the corner of the unscaled, unturned node, while scaling and turning
    // still go about the anchor.
    if (placedByCorner_) t.tx += ax, t.ty += ay;
    return t;
}

Transform Node::screenTransform() const {
    Transform t = localTransform();
    for (const Node* node = parent_; node; node = node->parent_) t = node->localTransform() * t;
    return t;
}

// In the parent's coordinates. All four corners count, since turning or flipping may make any of
// them the lowest: 100 by 20 turned by 90 becomes 20 by 100.
Rect Node::frame() const {
    const Transform t = localTransform();
    const Point corners[] = {t({0, 0}), t({size_.width, 0}), t({0, size_.height}),
                             t({size_.width, size_.height})};
    Point low = corners[0], high = corners[0];
    for (Point p : corners) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Node::shown() const {
    for (const Node* node = this; node; node = node->parent_) {
        if (!node->visible_) return false;
    }
    return stage_ != nullptr;
}

// --- Touch

void Node::onTouch(std::function<bool(const Touch&)> handler) {
    touchHandler_ = std::move(handler);
    touchEnabled_ = true;
}

bool Node::touched(const Touch& touch) {
    // The handler may replace itself, or remove its node.
    if (auto handler = touchHandler_) return handler(touch);
    return true;
}

bool Node::hit(Point local) const {
    return Rect{0, 0, size_.width, size_.height}.contains(local);
}

// --- What it does

void Node::run(Action action, int tag) {
    if (!actions_) {
        actions_ = std::make_shared<RunningActions>();
        actions_->node = this;
        if (stage_) stage_->acting_.push_back(actions_);
    }
    // Stops the earlier action of this tag before the new one is in the list, or that would be
    // stopped too. Tag 0 replaces nothing.
    if (tag != 0) actions_->stop(tag);
    using Entry = RunningActions::Entry;
    actions_->entries.push_back(std::unique_ptr<Entry>(new Entry{std::move(action), tag, {*this}}));
}

void Node::stop(int tag) {
    if (actions_) actions_->stop(tag);
}

void Node::stopActions() {
    if (actions_) actions_->stopAll();
}

bool Node::running(int tag) const {
    return actions_ && actions_->running(tag);
}

// Held until `leave` clears the list, so a node that returns to the stage has to register again.
void Node::own(Registration registration) {
    registrations_.push_back(std::move(registration));
}

void Node::every(double seconds, std::function<void()> callback) {
    own(scheduler().every(seconds, std::move(callback)));
}

void Node::once(double seconds, std::function<void()> callback) {
    own(scheduler().once(seconds, std::move(callback)));
}

void Node::everyFrame(std::function<void(double)> callback) {
    own(scheduler().everyFrame(std::move(callback)));
}

// --- Drawing

void Node::draw(Canvas&, const Transform&, float) const {}

void Node::drawTree(Canvas& canvas, const Transform& above) const {
    const float opacity = std::clamp(opacity_ / 255, 0.f, 1.f);
    // With children, the node fades as one group and draws itself at 1; otherwise its own opacity
    // would count twice, and 0.5 would look like 0.25.
    const bool fades = opacityPassedOn_ && opacity < 1 && !children_.empty();
    if (!visible_ || (fades && opacity == 0)) return;
    sortChildren();
    Transform world = above * localTransform();
    if (drawnScale_ != 1) {
        // Shrinks about the middle: at 0.9 a width of 100 covers 5 to 95.
        const float rest = (1 - drawnScale_) / 2;
        world = world * Transform{drawnScale_, 0, 0, drawnScale_, rest * size_.width, rest * size_.height};
    }
    const bool lit = light_ != Color{};
    if (lit) canvas.pushLight(light_);
    if (fades) canvas.beginFade(opacity);
    auto child = children_.begin();
    // Children below zero lie behind the node's own drawing and outside its clip. The loop after
    // it goes on from the same place, which works only because the list is sorted.
    for (; child != children_.end() && (*child)->z_ < 0; ++child) (*child)->drawTree(canvas, world);
    draw(canvas, world, fades ? 1 : opacity);
    if (clipping_) canvas.pushClip(world, {0, 0, size_.width, size_.height});
    for (; child != children_.end(); ++child) (*child)->drawTree(canvas, world);
    if (clipping_) canvas.popClip();
    if (fades) canvas.endFade();
    if (lit) canvas.popLight();
}

}  // namespace engine
