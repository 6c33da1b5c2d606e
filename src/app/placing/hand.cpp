/*
 * Answers for all who let the player place something, without keeping any state of its own about
 * what is held. Owners join a list, and each question is put to them at the moment it is asked;
 * orders such as putBack() go to all of them, in the order in which they joined. isFree() is the
 * question that also answers the player.
 */
#include "app/placing/hand.h"

#include <algorithm>

#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/node.h"
#include "engine/stage.h"

// The usual text, for owners that don't bring their own.
int Hand::Owner::request() const {
    constexpr int put_down = 600207;
    return put_down;
}

engine::Registration Hand::join(Owner& owner) {
    owners_.push_back(&owner);
    // The list holds bare pointers, so the registration has to end before the owner does.
    return engine::Registration([this, &owner] { std::erase(owners_, &owner); });
}

bool Hand::isEmpty() const {
    return std::ranges::none_of(owners_, &Owner::isPlacing);
}

bool Hand::isFree() const {
    if (isEmpty()) return true;
    askForIt();
    showHeld();
    return false;
}

void Hand::askForIt() const {
    const auto placing = std::ranges::find_if(owners_, &Owner::isPlacing);
    // With nothing being placed there is nothing to say.
    if (placing == owners_.end()) return;
    // Below the thing, which the map brings into view.
    const engine::Size screen = engine::stage().size();
    ToastTips::getInstance().addItem(getlang((*placing)->request()), engine::Point{screen.width / 2, 70});
}

bool Hand::isSomebodyWaiting() const {
    const hospital::Hospital* const own = OnShow::getInstance().own();
    const engine::Node* const map = MapMgr::getInstance().getMap();
    if (!own || !map) return false;
    const engine::Size screen = engine::stage().size();
    for (const hospital::Person& person : own->people) {
        // Only people of the player's own hospital count, and only if their tile is on the screen
        // now.
        if (person.doing != hospital::Doing::in_hand) continue;
        const engine::Point at = map->toScreen(TileMgr::getInstance().tileToPixel(person.walker.tile));
        if (engine::Rect{0, 0, screen.width, screen.height}.contains(at)) return true;
    }
    return false;
}

void Hand::showHeld() const {
    for (const Owner* const owner : owners_) {
        const engine::Node* const thing = owner->held();
        // An owner may be placing and yet hold nothing, as when only the server's answer is
        // awaited.
        if (!thing) continue;
        MapMgr::getInstance().moveToFocus(thing->position());
        return MapMgr::getInstance().bringIntoView(*thing);
    }
}

void Hand::hidePanels() const {
    // Nobody may join or leave from within such a call, as that would change the list under the
    // loop.
    for (Owner* const owner : owners_) owner->hidePanel();
}

void Hand::endRow() const {
    for (Owner* const owner : owners_) owner->endRow();
}

void Hand::putBack() const {
    for (Owner* const owner : owners_) owner->putBack();
}

void Hand::holdNew(const engine::Touch& touch) const {
    for (Owner* const owner : owners_) owner->holdNew(touch);
}
