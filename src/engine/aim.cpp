/*
 * Judges whether a touch comes too early to be meant for what now lies under it. look() walks the
 * tree in drawing order and renews a record for each visible node that takes touches; miss() then
 * drops the records not renewed, matches them with look-alike newcomers and may block the places
 * of the others for a moment. shown() restarts the time of changes once they have been drawn, and
 * isTooEarly() compares those times with the clock that advance() moves on. look() must run before
 * removed nodes are freed, because miss() still reads them.
 */
#include "engine/aim.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <typeinfo>
#include <utility>

#include "engine/afterimage.h"
#include "engine/engine.h"
#include "engine/ground.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"

namespace engine {

namespace {

// In seconds: how long a change counts as news, by how well the player was prepared for it.
// longestTap limits how long isTapping() can hold after a touch began.
constexpr double untilNoticed = 0.35, untilSeen = 0.5, untilRead = 0.95, untilFollowed = 0.25, longestTap = 3;
// Points on the screen that are closer than this count as the same place.
constexpr float beside = 30;

Point middle(const Rect& place) {
    return {place.x + place.width / 2, place.y + place.height / 2};
}

bool spends(const Node& node) {
    const auto* const button = dynamic_cast<const Button*>(&node);
    return button && button->spends();
}

// A list is often filled anew with what stood there before; figures may have changed meanwhile.
bool saysTheSame(const std::string& one, const std::string& other) {
    // Bytes from 0x80 on belong to letters outside ASCII in UTF-8. So "12/30" and "13/30" say the
    // same, while "Buy 3" and "Buy 4" don't. The parameter is unsigned because isalpha() isn't
    // defined for negative values.
    const auto isLetter = [](unsigned char c) { return std::isalpha(c) || c >= 0x80; };
    return one == other || (std::ranges::none_of(one, isLetter) && std::ranges::none_of(other, isLetter));
}

bool looksLike(const Node& one, const Node& other) {
    // The static_casts further down rely on this comparison of types.
    if (typeid(one) != typeid(other) || one.name() != other.name() || one.visible() != other.visible())
        return false;
    // Hidden nodes match without a look at their contents, since nobody could tell the difference.
    if (!one.visible()) return true;
    if (const auto* const label = dynamic_cast<const Label*>(&one);
        label && !saysTheSame(label->text(), static_cast<const Label&>(other).text()))
        return false;
    if (const auto* const sprite = dynamic_cast<const Sprite*>(&one);
        sprite && sprite->image() != static_cast<const Sprite&>(other).image())
        return false;
    return std::ranges::equal(one.children(), other.children(),
                              [](const Node* a, const Node* b) { return looksLike(*a, *b); });
}

// Whether it stands for what has gone, with all that went with that.
bool isMadeAnew(const Node* now, const Node* gone) {
    // What is still on the stage was only hidden or stopped taking touches, so nothing can stand
    // for it.
    if (gone->stage()) return false;
    // Climbs on both sides in step up to the root of the removed tree. A button of a removed row
    // thus matches only if the whole row around the new one looks alike.
    for (; gone->parent(); gone = gone->parent()) {
        now = now->parent();
        if (!now) return false;
    }
    return looksLike(*now, *gone);
}

}  // namespace

// --- Looking

void Aim::look(Node& root) {
    ++looks_;
    order_ = 0;
    appeared_.clear();
    std::erase_if(gone_, [this](const Gone& one) { return one.until <= now_; });
    lookAt(root, {0, 0, root.size().width, root.size().height}, false);
    miss();
    // Comes after miss(), because recognize() may have passed the tap on to a node made anew. Once
    // set, hasGone stays until the next tap.
    if (tap_.hasGone || now_ - tap_.at >= untilSeen) return;
    const Node* const front = stage_.touchable(tap_.position);
    tap_.hasGone = !front || !tap_.node || (front != tap_.node.get() && !front->isBelow(*tap_.node));
}

// In the order of drawing.
void Aim::lookAt(Node& node, Rect sight, bool scrolls) {
    // What lies in a hidden node isn't renewed either, so miss() treats it as gone.
    if (!node.visible_) return;
    const bool isGround = typeid(node) == typeid(Ground);
    // A mere cover shows nothing that one could aim at.
    const bool isCover = !node.touchHandler_ && typeid(node) == typeid(Node);
    if (node.touchEnabled_ && !isGround && !isCover) see(node, sight, scrolls);
    if (node.clipping_) {
        sight = onScreen(node);
        const auto* const area = dynamic_cast<const ScrollArea*>(&node);
        // Holds for everything further inside: there a change of place is scrolling, and see()
        // doesn't count it as a move.
        scrolls |= area && area->scrolls();
    }
    // The numbers that see() gives out follow this order, and isCovered() depends on them.
    node.sortChildren();
    for (const auto& child : node.children_) {
        // People walk about on the ground.
        if (!isGround || dynamic_cast<const OverGround*>(child.get())) lookAt(*child, sight, scrolls);
    }
}

void Aim::see(Node& node, const Rect& sight, bool scrolls) {
    Thing& thing = things_[&node];
    const bool isNew = !thing.node;
    thing.node = node;
    thing.place = onScreen(node);
    thing.inSight = sight.contains(middle(thing.place));
    thing.look = looks_;
    // A new thing keeps 0 in `before`, as the numbers start at 1.
    thing.before = std::exchange(thing.order, ++order_);
    // Its price may come later than the button: what was free the last time isn't now.
    const bool hasNewPrice = !std::exchange(thing.spends, spends(node)) && thing.spends;
    // Nobody has seen anything else before the first look.
    if ((isNew || hasNewPrice) && thing.inSight && looks_ > 1) {
        // Counts from now for the time being; shown() sets it again when the picture is out.
        thing.came = {now_, false};
        thing.awaited = now_ - touchedAt_ < untilSeen;
    }
    if (isNew) appeared_.push_back(&node);
    if (isNew || scrolls) {
        thing.rests = middle(thing.place);
    } else {
        follow(thing);
    }
}

void Aim::follow(Thing& thing) const {
    const Point now = middle(thing.place);
    // `rests` stays as it is below the limit, so slow drifting adds up: at 10 units a look, the
    // third look finds 30 and notes a move.
    if (distance(thing.rests, now) < beside) return;
    thing.rests = now;
    thing.moved = {now_, false};
}

// What has gone still stands in memory until the look is over.
void Aim::miss() {
    std::vector<Thing> gone;
    std::erase_if(things_, [&](const auto& one) {
        if (one.second.look == looks_) return false;
        if (one.second.inSight) gone.push_back(one.second);
        return true;
    });
    // Comes first, since a match clears inSight and so keeps the old place from being blocked
    // below.
    for (Node* const node : appeared_) recognize(*node, gone);
    // After a recent touch the player probably caused the change; then tap_.hasGone deals with a
    // second tap.
    if (!isAtRest()) return;
    // Whoever was about to tap what goes by itself doesn't mean what lay below it.
    const Size screen = stage_.size();
    for (const Thing& thing : gone) {
        // Something as large as the screen would block every tap for half a second.
        const bool isVeil = thing.place.width >= screen.width && thing.place.height >= screen.height;
        if (thing.inSight && !isVeil && !isCovered(thing)) gone_.push_back({thing.place, now_ + untilSeen});
    }
}

// What was only made anew hasn't appeared, but it may have moved.
void Aim::recognize(Node& node, std::vector<Thing>& gone) {
    Thing &thing = things_.at(&node), *was = nullptr;
    if (!thing.inSight) return;
    const auto isNearer = [&](const Thing& one) {
        return !was || distance(one.rests, thing.rests) < distance(was->rests, thing.rests);
    };
    // The nearest match wins, so that equal buttons in a refilled list keep to their own places.
    for (Thing& one : gone) {
        const Node* const removed = one.node.inMemory();
        if (one.inSight && removed && isNearer(one) && isMadeAnew(&node, removed)) was = &one;
    }
    if (!was) return;
    // With the old times a rebuilt button can be tapped at once. follow() then compares against
    // the old place and notes a move if it is 30 units or more away.
    thing.rests = was->rests;
    thing.came = was->came;
    thing.moved = was->moved;
    thing.awaited = was->awaited;
    follow(thing);
    if (tap_.node.inMemory() == was->node.inMemory()) tap_.node = node;
    // Each gone thing is matched only once.
    was->inSight = false;
}

// By what is still there.
bool Aim::isCovered(const Thing& gone) const {
    return std::ranges::any_of(things_, [&gone, at = middle(gone.place)](const auto& one) {
        const Thing& thing = one.second;
        // Both numbers come from the look before, the last one that saw the gone thing. A newcomer
        // has 0 there and never counts as a cover.
        return thing.before > gone.order && thing.inSight && thing.place.contains(at);
    });
}

// --- Tapping

void Aim::heard(const Touch& touch) {
    if (touch.ended()) {
        touchedAt_ = now_;
        lifted_ = touch.position;
    }
    if (touch.began())
        tapsUntil_ = now_ + longestTap;
    else if (!touch.moved() || !touch.tap)
        tapsUntil_ = 0;
}

void Aim::shown() {
    for (auto& [node, thing] : things_) {
        for (Moment* const moment : {&thing.came, &thing.moved}) {
            // If a change at 1.0 is only drawn at 1.2, its time runs from 1.2. A moment already
            // seen isn't set again.
            if (!moment->isSeen) *moment = {now_, true};
        }
    }
}

bool Aim::isNews(const Thing& thing, bool isSlip) const {
    const double unread = thing.spends ? untilRead : untilSeen;
    // Without a price, an awaited thing is news for 0.35 s to a finger from elsewhere and for 0.5
    // s to one that slips. Things from the first look keep the time -10 and are never news.
    return now_ - thing.came.at < (isSlip || !thing.awaited ? unread : untilNoticed) ||
           now_ - thing.moved.at < untilFollowed;
}

// While the engine is paused, no time passes.
bool Aim::isTooEarly(Point position) const {
    if (engine().paused()) return false;
    if (std::ranges::any_of(gone_, [&](const Gone& one) { return one.place.contains(position); }))
        return true;
    const Node* const front = stage_.touchable(position);
    if (!front) return false;
    const auto thing = things_.find(front);
    const bool isKnown = thing != things_.end();
    if (isKnown && isNews(thing->second, lifted_ && distance(position, *lifted_) < beside)) return true;
    // If a tap at 1.0 closed something, a second one there at 1.3 means nothing to what lay below.
    // What came or moved since that tap has been judged by isNews() already.
    const bool isSecondTap = now_ - tap_.at < untilSeen && distance(position, tap_.position) < beside;
    return isSecondTap && tap_.hasGone &&
           !(isKnown && std::max(thing->second.came.at, thing->second.moved.at) >= tap_.at);
}

bool Aim::isTooEarly(const Node& node) const {
    if (engine().paused()) return false;
    const auto thing = things_.find(&node);
    // Without a position there is no telling a slip from a fresh aim, so the longer time holds. A
    // node without a record goes by its nearest ancestor that has one.
    if (thing != things_.end()) return isNews(thing->second, true);
    return node.parent() && isTooEarly(*node.parent());
}

bool Aim::isPointing() const {
    return now_ - pointedAt_ < untilSeen;
}

// Nor does anybody drag.
bool Aim::isAtRest() const {
    // touchedAt_ starts at -1, so before the first touch this holds at once.
    return !stage_.isTouched() && now_ - touchedAt_ >= untilSeen;
}

}  // namespace engine
