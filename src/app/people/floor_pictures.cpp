/*
 * Keeps the map's pictures of litter, fires and clouds in step with the hospital. follow makes the
 * same two passes for both kinds: pictures whose thing is gone, has moved or is out of view leave
 * first, then things in view that have none get one. What is shown sits in two vectors indexed by
 * the thing's slot, and makeHazard writes its sign and timer into the same entry that follow
 * fills. Taps go out through touches_; the picture itself leaves once the hospital no longer has
 * the thing.
 */
#include "app/people/floor_pictures.h"

#include <algorithm>
#include <string>

#include "data/map/tiles.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/tap.h"

using namespace engine;
using hospital::Hazard;
using hospital::Litter;

namespace {

constexpr double frame_seconds = 1.0 / 12;
constexpr Size cell{50, 50};
constexpr int flames_z = 1, help_z = 2;
constexpr float sign_height = 52;

// What burns or smells, and what the player does about it.
struct HazardLook {
    const char* sheet;
    const char* frames;
    int count;
    const char* sign;
    float sign_above;
    const char* help_sheet;
    const char* help_frames;
    double help_frame_seconds;
};
constexpr HazardLook fire = {"specialpatient/pyre",
                             "pyre_%04d",
                             9,
                             "specialpatient/firehydrant.png",
                             96,
                             "specialpatient/putoutafire",
                             "putoutafire_%04d",
                             frame_seconds};
constexpr HazardLook cloud = {
    "specialpatient/fart",   "fart_%04d",   16,     "specialpatient/inhale_button.png", 84,
    "specialpatient/inhale", "inhale_%04d", 1.0 / 8};
constexpr int help_frames = 8;

// The sheet is loaded first because the frames are looked up by name. One round lasts count times
// seconds: the fire's 9 frames at 1/12 take 0.75 seconds.
Sprite& playing(Node& parent, const char* sheet, const char* frames, int count, double seconds, bool again) {
    spriteFrames().load(sheet);
    auto& sprite = parent.add<Sprite>();
    sprite.setAnchor({0.5f, 0});
    Action play = animate(framesOf(frames, seconds, 1, count));
    sprite.run(again ? repeatForever(std::move(play)) : std::move(play));
    return sprite;
}

}  // namespace

// Whoever steps on it stands before it.
Node& addLitter(Node& map, const Litter& litter) {
    const std::string picture = litter.t == 0 ? "shit" : "trash_" + std::to_string(litter.t);
    auto& sprite = map.add<Sprite>("model/other/" + picture + ".png");
    sprite.setPosition(middleOf(litter.tile, map.size().width));
    sprite.setZ(Tiles::getZorder(litter.tile) - 5);
    return sprite;
}

void FloorPictures::Shown::leave() {
    if (node) node->remove();
    if (sign) sign->end();
}

// The nodes hang in the map and the signs in the urgent layer, not in this object, so they have to
// be taken down here.
FloorPictures::~FloorPictures() {
    for (auto* const all : {&litter_, &hazards_}) {
        for (Shown& one : *all) one.leave();
    }
}

void FloorPictures::follow(const hospital::Hospital& hospital, const MapView& view) {
    follow(hospital.litter, litter_, view,
           [this](const Litter& litter) -> Node& { return makeLitter(litter); });
    follow(hospital.hazards, hazards_, view,
           [this](const Hazard& hazard) -> Node& { return makeHazard(hazard); });
}

template <class Thing, class Make>
void FloorPictures::follow(const hospital::Slots<Thing>& things, std::vector<Shown>& shown,
                           const MapView& view, Make make) {
    // This pass goes first, so that a slot whose thing has changed is free again for the second
    // pass of the same call.
    for (Shown& one : shown) {
        const Thing* const thing = things.find(one.id);
        if (!one.node) continue;
        const Point place = one.node->position();
        // The place came from the same formula, so the exact comparison holds until the tile or
        // the map's width changes; then the picture is made anew.
        const bool stays = thing && place == middleOf(thing->tile, map_->size().width);
        if (!stays || !view.shows(place)) one.leave();
    }
    for (const Thing& thing : things) {
        const Point place = middleOf(thing.tile, map_->size().width);
        // Has to happen before make: makeHazard indexes hazards_ by this slot, and growing the
        // vector afterwards would leave `one` dangling.
        if (shown.size() <= thing.id.slot) shown.resize(thing.id.slot + 1);
        Shown& one = shown[thing.id.slot];
        if (one.node || !view.shows(place)) continue;
        Node& made = make(thing);
        made.setPosition(place);
        one.id = thing.id;
        one.node = made;
    }
}

Node& FloorPictures::makeLitter(const Litter& litter) {
    Node& piece = addLitter(*map_, litter);
    // The map can be dragged from here too.
    piece.setSwallowsTouches(false);
    // Whether litter answers a tap is settled when its picture is made, while a hazard's sign
    // looks for its callback at the tap.
    if (touches_.swept) onTap(piece, [this, id = litter.id] { touches_.swept(id); });
    return piece;
}

Node& FloorPictures::makeHazard(const Hazard& hazard) {
    const HazardLook& look = hazard.kind == Hazard::Kind::fire ? fire : cloud;
    auto& node = map_->add<Node>();
    node.setSize(cell);
    node.setAnchor({0.5f, 0});
    node.setZ(Tiles::getZorder(hazard.tile) + 1);

    auto& flames = playing(node, look.sheet, look.frames, look.count, frame_seconds, true);
    flames.setPosition({cell.width / 2, -15});
    flames.setZ(flames_z);
    // Without the layer for signs it still burns, but there is nothing to tap.
    if (!urgent_) return node;
    auto& sign =
        urgent_->add<UrgentSign>(look.sign, sign_height, [this, &node, &flames, &look, id = hazard.id] {
            if (!touches_.cleared) return false;
            auto& help =
                playing(node, look.help_sheet, look.help_frames, help_frames, look.help_frame_seconds, false);
            help.setPosition({cell.width / 2 + 30, -15});
            help.setZ(help_z);
            flames.run(scaleTo(look.help_frame_seconds * help_frames, 0.3f));
            // The hospital hears of it when the help has played through: 8 frames at 1/12, about
            // 0.67 seconds, for a fire, and 8 at 1/8, one second, for a cloud. leave() doesn't
            // touch this timer.
            hazards_[id.slot].helped =
                scheduler().once(look.help_frame_seconds * help_frames, [this, id] { touches_.cleared(id); });
            return true;
        });
    sign.stand(middleOf(hazard.tile, map_->size().width) + Point{3, look.sign_above});
    hazards_[hazard.id.slot].sign = sign;
    return node;
}
