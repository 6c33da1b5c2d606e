#include "engine/stage.h"

#include <algorithm>
#include <utility>

#include "engine/aim.h"
#include "engine/engine.h"
#include "engine/ground.h"
#include "engine/running_actions.h"
#include "engine/widgets/button.h"
#include "engine/widgets/neighbours.h"
#include "engine/widgets/shake_head.h"

namespace engine {

// How far a finger may move and still tap, in points.
constexpr float tapDistance = 10;
// How far one of two fingers has moved when they play together. Quick thumbs that tap in turn slip less.
constexpr float playDistance = 30;
// No two fingers of a hand stand closer: a thumb that lands there belongs to the same tap.
constexpr float oneTap = 40;

namespace {

bool standsOnGround(const Node& node) {
    const Node* const above = node.parent();
    return above && (dynamic_cast<const Ground*>(above) || standsOnGround(*above));
}

bool hasGone(const std::vector<Handle<>>& held) {
    return std::ranges::any_of(held, [](const auto& node) { return !node || !node->shown(); });
}

}  // namespace

Stage::Stage(Size size)
    : grave_(std::make_shared<std::vector<std::unique_ptr<Node>>>()),
      aim_(std::make_unique<Aim>(*this)),
      presses_(engine().pressed.listen([this] { aim_->pressed(); })),
      root_(new Node) {
    root_->setAnchor({0, 0});
    root_->setSize(size);
    root_->enter(*this);
    setScene(make<Node>());
}

Stage::~Stage() {
    root_->leave();
    root_.reset();
    emptyGrave();
}

void Stage::resize(Size size) {
    root_->setSize(size);
}

void Stage::setScene(NodePtr scene) {
    cancelTouches();
    if (scene_) scene_->remove();
    scene->setAnchor({0, 0});
    scene->setSize(size());
    scene_ = &root_->adopt(std::move(scene));
}

// --- Touch

void Stage::collectHits(Node& node, Point screen, std::vector<Handle<>>& hits) const {
    if (!node.visible_) return;
    node.sortChildren();
    const Point local = node.toLocal(screen);
    const bool inside = node.hit(local);
    auto& children = node.children_;
    std::size_t next = children.size();
    if (inside || !node.clipping_) {
        for (; next > 0 && children[next - 1]->z() >= 0; --next)
            collectHits(*children[next - 1], screen, hits);
    } else {
        while (next > 0 && children[next - 1]->z() >= 0) --next;
    }
    if (inside && node.touchEnabled_) hits.push_back(node);
    for (; next > 0; --next) collectHits(*children[next - 1], screen, hits);
}

Node* Stage::touchable(Point position) const {
    std::vector<Handle<>> hits;
    collectHits(*root_, position, hits);
    return hits.empty() ? nullptr : hits.front().get();
}

void Stage::touch(int finger, Touch::Phase phase, Point position) {
    if (phase == Touch::Phase::began) return press(finger, position);
    const auto found = fingers_.find(finger);
    if (found == fingers_.end()) return aim_->pointed();
    Touch& last = found->second.last;
    last.phase = phase;
    last.previous = std::exchange(last.position, position);
    last.tap = last.tap && distance(last.start, position) <= tapDistance;
    const Touch touch = last;
    aim_->heard(touch);
    // Of two that play together, as to enlarge the map, the one that rests doesn't tap either.
    if (touch.moved() && distance(touch.start, position) > playDistance) {
        for (auto& [other, down] : fingers_) down.last.tap = false;
    }
    const Claims claims = found->second.claimed;
    if (!touch.moved()) fingers_.erase(found);
    touch.ended() ? lift(touch, claims) : tell(touch, claims);
}

void Stage::press(int finger, Point position) {
    const auto isBeside = [&](const auto& one) {
        return one.first != finger && distance(one.second.last.position, position) < oneTap;
    };
    if (std::ranges::any_of(fingers_, isBeside)) return;
    if (aim_->isTooEarly(position)) {
        // It has felt the finger, at least.
        if (auto* const button = dynamic_cast<Button*>(touchable(position))) knockOn(*button);
        return;
    }
    const Touch touch{Touch::Phase::began, finger, position, position, position, true};
    fingers_[finger] = {touch, {}};
    aim_->heard(touch);
    touchBegan(touch);
    Claims claims = claim(touch);
    // A handler may have cancelled every touch, by changing the scene.
    if (const auto still = fingers_.find(finger); still != fingers_.end())
        still->second.claimed = std::move(claims);
}

// From front to back. Of what stands on the ground, only the first has it.
Stage::Claims Stage::claim(const Touch& touch) {
    Claims hits, claimed;
    collectHits(*root_, touch.position, hits);
    // It may go with the touch, and keeps it from all others all the same.
    const Node* swallowedBy = nullptr;
    bool groundTaken = false;
    for (const auto& hit : hits) {
        if (!hit) continue;
        if (swallowedBy && !(hit->watchesTouches() && swallowedBy->isBelow(*hit))) continue;
        Node& node = *hit;
        const bool onGround = standsOnGround(node);
        if ((onGround && groundTaken) || !node.touched(touch)) continue;
        groundTaken |= onGround;
        claimed.emplace_back(node);
        if (node.swallowsTouches()) swallowedBy = &node;
    }
    return claimed;
}

void Stage::tell(const Touch& touch, const Claims& claims) {
    for (const auto& node : claims) {
        if (!node) continue;
        node->touched(touch);
        // It may have taken the finger for itself.
        const auto now = fingers_.find(touch.finger);
        if (touch.moved() && now != fingers_.end() && now->second.claimed.size() != claims.size()) return;
    }
}

void Stage::lift(const Touch& touch, const Claims& claims) {
    Node* const front = touch.tap ? touchable(touch.position) : nullptr;
    const auto before = underFingers();
    // On the map, what stands beside the first thing may be tapped at once. Buttons there swallow touches.
    if (front && (front->swallowsTouches() || !standsOnGround(*front))) aim_->taps(*front, touch.position);
    tell(touch, claims);
    aim_->look(*root_);
    cancelWhatChanged(before);
}

std::map<int, Handle<>> Stage::underFingers() const {
    std::map<int, Handle<>> reached;
    for (const auto& [finger, down] : fingers_) {
        // Somebody may have walked away under a finger that moves the map: it goes on.
        if (hasGone(down.claimed)) continue;
        if (Node* const front = touchable(down.last.position)) reached.emplace(finger, *front);
    }
    return reached;
}

// Of two thumbs that tap together, the first may have taken away what the other rests on, or opened a window
// over it: the other then means nothing any more.
void Stage::cancelWhatChanged(const std::map<int, Handle<>>& before) {
    for (const auto& [finger, was] : before) {
        const auto down = fingers_.find(finger);
        if (down == fingers_.end() || down->second.claimed.empty()) continue;
        const Claims& held = down->second.claimed;
        const Point at = down->second.last.position;
        const bool gone = hasGone(held);
        const Node* const front = touchable(at);
        // People and cars walk about on the map.
        const bool covered =
            !gone && front && front != was.get() && !standsOnGround(*front) && !front->isBelow(*held.front());
        if (gone || covered) touch(finger, Touch::Phase::cancelled, at);
    }
}

void Stage::takeOver(int finger, Node& node) {
    const auto found = fingers_.find(finger);
    if (found == fingers_.end()) return;
    const auto others = std::exchange(found->second.claimed, {node});
    Touch touch = found->second.last;
    touch.phase = Touch::Phase::cancelled;
    for (const auto& other : others) {
        if (other && other.get() != &node) other->touched(touch);
    }
}

void Stage::cancelTouches() {
    while (!fingers_.empty()) {
        const auto& [finger, down] = *fingers_.begin();
        touch(finger, Touch::Phase::cancelled, down.last.position);
    }
}

void Stage::shown() {
    aim_->shown();
}

bool Stage::isTooEarly(Point position) const {
    return aim_->isTooEarly(position);
}

bool Stage::isTooEarly(const Node& node) const {
    return aim_->isTooEarly(node);
}

bool Stage::isTapping() const {
    return aim_->isTapping();
}

bool Stage::isAtRest() const {
    return aim_->isAtRest() && !aim_->isPointing();
}

void Stage::onceUntouched(Node& node, std::function<void()> change) {
    changes_.emplace_back(node, std::move(change));
}

// --- Frames

void Stage::advanceActions(double seconds) {
    aim_->advance(seconds);
    const auto count = acting_.size();
    for (std::size_t i = 0; i < count; ++i) {
        RunningActions& running = *acting_[i];
        if (running.node) running.advance(seconds);
        if (running.node && running.entries.empty()) {
            running.node->actions_ = nullptr;
            running.node = nullptr;
        }
    }
    std::erase_if(acting_, [](const auto& running) { return !running->node; });
    if (isTouched()) return;
    for (const auto& [node, change] : std::exchange(changes_, {})) {
        if (node) change();
    }
    arrangeNeighbours();
}

void Stage::draw(Canvas& canvas) const {
    root_->drawTree(canvas, {});
}

void Stage::bury() {
    aim_->look(*root_);
    emptyGrave();
}

void Stage::emptyGrave() {
    // A node that goes may let others go.
    while (!grave_->empty()) {
        const auto dead = std::exchange(*grave_, {});
        static_cast<void>(dead);
    }
}

}  // namespace engine
