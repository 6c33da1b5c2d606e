/*
 * Moves what stands in the way of a new room, and can undo it. whoMoves() gathers from the owners
 * what may move and lets a search choose; begin() carries that out and keeps the former places in
 * before_. From then on the hand is watched, and once it is empty, whatever is still in before_
 * goes back. tellServer() passes on the new places, and agreed() strikes out an entry, which makes
 * that move final.
 */
#include "app/placing/making_way.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "app/placing/hand.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/map/placement.h"
#include "data/map/tiles.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/stage.h"

engine::Registration MakingWay::join(Owner& owner) {
    owners_.push_back(&owner);
    return engine::Registration([this, &owner] { std::erase(owners_, &owner); });
}

std::vector<MakingWay::Move> MakingWay::whoMoves(const Search& search) const {
    // Both lists are filled side by side: the search sees only the first, and the index it returns
    // finds owner and id in the second.
    std::vector<StandingRoom> standing;
    std::vector<Stand> before;
    for (Owner* const owner : owners_) {
        for (const auto& [id, stands] : owner->whoCanMove()) {
            standing.push_back(stands);
            before.push_back({owner, id, stands.footprint.start, stands.door});
        }
    }
    std::vector<Move> moves;
    for (const MakesWay& move : search(standing)) {
        const Stand& stands = before[move.room];
        moves.push_back({stands, {stands.owner, stands.id, move.start, move.door, move.is_stored}});
    }
    for (const Owner* const owner : owners_) {
        std::vector<std::string> stored;
        for (const auto& [from, to] : moves) {
            if (to.is_stored && to.owner == owner) stored.push_back(to.id);
        }
        // Each owner is asked once about everything of its own that would be stored, as single
        // things might fit where all together don't. One refusal calls off the whole plan, and
        // nothing has moved yet.
        if (!owner->canStore(stored)) return {};
    }
    return moves;
}

std::vector<MakingWay::Move> MakingWay::whoMoves(int room_type, Tile size) const {
    return whoMoves([&](std::span<const StandingRoom> standing) {
        return whoMakesWay(Tiles::getInstance(), standing, room_type, size);
    });
}

bool MakingWay::clear(int room_type, std::span<const TileRect> places) {
    return begin(whoMoves([&](std::span<const StandingRoom> standing) {
        return furnitureOn(Tiles::getInstance(), standing, room_type, places);
    }));
}

bool MakingWay::begin(const std::vector<Move>& moves) {
    // No moves can mean that nothing was in the way, that no solution was found or that storing
    // was refused; the caller can't tell these apart.
    if (moves.empty()) return false;
    for (const Move& move : moves) {
        // Added to what is already there: a thing moved from A to B and then to C has entries for
        // A and B, and going back in reverse order ends at A.
        before_.push_back(move.before);
        slide(move.after);
    }
    watching_ = engine::scheduler().everyFrame([this](double) {
        if (Hand::getInstance().isEmpty()) goBack();
    });
    constexpr int moved_up = 677108, into_storage = 677109;
    // One stored thing is enough for the text about the storage, even if others only moved.
    const bool is_any_stored =
        std::ranges::any_of(moves, [](const Move& move) { return move.after.is_stored; });
    constexpr float below_buttons = 70;
    ToastTips::getInstance().addItem(getlang(is_any_stored ? into_storage : moved_up),
                                     engine::Point{engine::stage().size().width / 2, below_buttons});
    return true;
}

void MakingWay::slide(const Stand& there) {
    constexpr int sliding = 1;
    constexpr double slide_seconds = 0.6;
    engine::Node* const view = there.owner->picture(there.id);
    // Without a picture there is nothing to move.
    if (!view) return;
    if (there.is_stored) return there.owner->takeAway(there.id);
    const engine::Point from = view->position();
    // The owner has it in its new place at once, which also yields the target position. Only then
    // is the picture set back to slide there for 0.6 seconds.
    there.owner->standAt(there.id, there.start, there.door);
    const engine::Point to = view->position();
    view->setPosition(from);
    view->run(engine::moveTo(slide_seconds, to).eased(engine::Ease::backOut), sliding);
}

void MakingWay::sendFurnitureBack() {
    for (Owner* const owner : owners_) {
        for (const auto& [id, stands] : owner->whoCanMove()) {
            const auto before = std::ranges::find_if(
                before_, [&](const Stand& one) { return one.owner == owner && one.id == id; });
            // Stays where it is: what never moved, what isn't furniture, and what would find its
            // old place blocked.
            if (before == before_.end() || !stands.isFurniture() ||
                isBlocked(Tiles::getInstance(), {before->start, stands.footprint.size}))
                continue;
            // Slid before it is erased, because the entry itself is what slide() reads.
            slide(*before);
            before_.erase(before);
        }
    }
}

void MakingWay::tellServer() {
    // Comes first, so that furniture which returns to its old place is no longer in the list and
    // isn't reported.
    sendFurnitureBack();
    for (const Stand& before : before_) {
        // The entries stay until agreed() is called for them, so a move that isn't confirmed can
        // still be undone.
        if (before.owner->picture(before.id)) before.owner->tellPlace(before.id);
    }
}

void MakingWay::agreed(const Owner& owner, const std::string& id) {
    // Owner and id together name a thing; another owner may use the same id.
    std::erase_if(before_, [&](const Stand& before) { return before.owner == &owner && before.id == id; });
}

// The last one first: it may stand where another was.
void MakingWay::goBack() {
    watching_.end();
    // The list is emptied before anything slides, so the loop runs over its own copy and a later
    // call finds nothing left to undo.
    for (const Stand& before : std::exchange(before_, {}) | std::views::reverse) slide(before);
}
