/*
 * Builds the small signs over a room out of sprites, loops and tap handlers. Each function adds
 * its sign as a child of the given room and returns it, so the caller can hide or remove it later.
 * Nothing is remembered here between calls.
 */
#include "app/rooms/view/room_signs.h"

#include <string>
#include <utility>

#include "app/views/in_sight.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/tap.h"

using namespace engine;

namespace {

constexpr int sign_z = 200, level_z = 10000;

// Measured from the middle of the room's picture; a negative height lies below it.
Point above(const Node& room, float height) {
    return {room.size().width / 2, room.size().height / 2 + height};
}

}  // namespace

Node& room_signs::level(Node& room, int level, bool sparkles, Point place) {
    auto& badge = room.add<Sprite>("img/room_level_" + std::to_string(level) + ".png");
    badge.setAnchor({0, 0});
    badge.setPosition(place);
    badge.setZ(level_z);
    // Nobody needs to read a zero: only the arrow to the first level is seen.
    if (level == 0) badge.setOpacity(0);
    if (sparkles) {
        auto& stars = addLoop(badge, "effect/ks_upgrade", 0.1);
        stars.setPosition({badge.size().width / 2, badge.size().height / 2});
        // So that one sees at a glance which rooms could have their next level.
        auto& arrow = badge.add<Sprite>("kit/icon_arrow_up.png");
        arrow.setRoom({20, 20});
        arrow.setPosition({badge.size().width, badge.size().height - 4});
    }
    return badge;
}

Node& room_signs::staffAbsent(Node& room, int staff, std::function<void()> tapped) {
    const std::string name = staff == 1 ? "leave_doctor" : "leave_nurse";
    spriteFrames().load("newbieguide/" + name);
    auto& sign = room.add<Sprite>("#" + name + "_0001");
    sign.setName("staff_absent");
    sign.setAnchor({0.5f, 0});
    // The anchor is the middle of the lower edge, so the rectangle around the sign starts half its
    // width to the left: a sign 80 wide reaches from -40 to 40. The list offers the usual place
    // first, then one moved left, then others higher and lower.
    const Size size = sign.size();
    // The room's own sign hangs behind it, to the right.
    const Point usual = above(room, 20), aside{-size.width / 2, 0};
    InSight::getInstance().keepClear(
        sign, {-size.width / 2, 0, size.width, size.height},
        {usual, usual + aside, above(room, 60), above(room, -20), above(room, 90)});
    sign.setZ(sign_z);
    // Without a handler the sign stays on its first frame and gets neither loop nor tap.
    if (!tapped) return sign;
    // Six frames at 1/24 second take a quarter of a second; five rounds last 1.25 seconds,
    // followed by a rest of three.
    sign.run(repeatForever(sequence(repeat(5, animate(framesOf(name + "_%04d", 1.0 / 24, 1, 6))), wait(3))));
    // The map can be dragged from here too.
    sign.setSwallowsTouches(false);
    onTap(sign, std::move(tapped));
    return sign;
}

Node& room_signs::stopCare(Node& room, Point bed, std::function<void()> stopped) {
    // An empty node at the bed holds heart and button, so that hiding or removing it takes both
    // away.
    auto& sign = room.add<Node>();
    sign.setPosition(bed);
    sign.setZ(sign_z);
    spriteFrames().load("icu_room/icu_effects");
    auto& heart = sign.add<Sprite>("#icu_effects_0001");
    heart.setPosition({0, 30});
    heart.run(repeatForever(sequence(animate(framesOf("icu_effects_%04d", 1.0 / 12)), wait(3))));
    auto& button = sign.add<Sprite>("img/icu_stop.png");
    button.setPosition({0, 62});
    button.setName("stop_care");
    button.setSwallowsTouches(false);
    onTap(button, [&sign, stopped = std::move(stopped)] {
        // Hidden before the callback runs, and not touched afterwards, so the callback may do with
        // the sign what it likes.
        sign.setVisible(false);
        stopped();
    });
    return sign;
}
