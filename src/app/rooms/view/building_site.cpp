/*
 * Covers a room with a picture of building work and later takes it away in a cloud of smoke. The
 * constructor sets out the site and its workers, and land drops the whole node into place with a
 * squash and dust. When the smoke of clear is thick enough, the site's contents go, the owner is
 * called back to show the room, and one last worker leaps. The node then removes itself, so an
 * owner that has called clear has nothing left to remove.
 */
#include "app/rooms/view/building_site.h"

#include <string>
#include <utility>

#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"

using namespace engine;

namespace {

const std::string folder = "ui/ui_building/article_service/";
const std::string smoke = folder + "build_smoke";

}  // namespace

BuildingSite::BuildingSite(Kind kind, Size room) {
    const bool upgrade = kind == Kind::upgrade;
    // The anchor is the middle of the bottom edge, so the squash in land keeps the site on the
    // ground.
    setAnchor({0.5f, 0});
    setPosition({room.width / 2, 0});
    setSize(room);
    // The whole width is part of the file name: 240 gives "construction_240.png", so a new room
    // width needs its own picture.
    auto& site = add<Sprite>(folder + (upgrade ? "upgrade_" : "construction_") +
                             std::to_string(static_cast<int>(room.width)) + ".png");
    site.setAnchor({0, 0});

    // Loaded for an upgrade too, since cheer shows a construction worker in either case.
    spriteFrames().load(folder + "construction_worker");
    if (upgrade) spriteFrames().load(folder + "upgrade_workers");
    const char* const frames = upgrade ? "upgrade_workers_%04d" : "construction_workers_%04d";
    // One on the scaffold, one in front of it; a small site has room for one.
    if (room.width > 200) addWorker(frames, {room.width * 0.66f, room.height * 0.72f + 36}, 1.0 / 5);
    addWorker(frames, {room.width * 0.4f, room.height * 0.3f}, 1.0 / 6);
}

Node& BuildingSite::addWorker(const char* frames, Point place, double frame_seconds) {
    // Made from the first frame alone, so that the worker has a picture before its animation runs.
    // The sheet must be loaded by then.
    auto& worker = add<Sprite>(framesOf(frames, 0, 1, 1).frames.front());
    worker.setAnchor({0.5f, 0});
    worker.setPosition(place);
    worker.run(repeatForever(animate(framesOf(frames, frame_seconds, 1, 6))));
    return worker;
}

void BuildingSite::land() {
    constexpr float high = 24;
    constexpr double falls = 0.15, yields = 0.07, springs = 0.1, rests = 0.08;
    const Point ground = position();
    // The lift is immediate and the fall ends where the node stood, so its position must be final
    // before land is called.
    setPosition(ground + Point{0, high});
    run(sequence(moveTo(falls, ground).eased(Ease::in), call([this] {
                     // At its four corners, and twice at the one before the player.
                     const float wide = size().width, deep = size().height;
                     const float out = wide / 8, up = wide / 16;
                     puff({0, deep / 2}, {-out, up / 2});
                     puff({wide, deep / 2}, {out, up / 2});
                     puff({wide / 4, deep / 4}, {-out, 0});
                     puff({3 * wide / 4, deep / 4}, {out, 0});
                     puff({wide / 2, 0}, {-out, 0});
                     puff({wide / 2, 0}, {out, 0});
                 }),
                 scaleTo(yields, 1.03f, 0.92f), scaleTo(springs, 0.99f, 1.04f), scaleTo(rests, 1)));
}

void BuildingSite::puff(Point from, Point way) {
    constexpr double seconds = 0.45;
    spriteFrames().load(smoke);
    auto& dust = add<Sprite>("#build_smoke_0003");
    // A puff grows from half of this scale to 1.3 times it: on a site 320 wide, from 32 to about
    // 83.
    const float scale = size().width / 5 / dust.size().width;
    dust.setPosition(from);
    dust.setScale(scale / 2);
    dust.run(sequence(together(moveBy(seconds, way).eased(Ease::out), scaleTo(seconds, scale * 1.3f),
                               sequence(wait(seconds / 3), fadeOut(2 * seconds / 3))),
                      removeNode()));
}

void BuildingSite::clear(std::function<void()> appear) {
    spriteFrames().load(smoke);
    auto& dust = add<Sprite>("#build_smoke_0001");
    constexpr float workers = 56;  // rise above the ground
    const float height = size().height + workers;
    dust.setPosition({size().width / 2, height / 2});
    dust.setScale(height / dust.size().height);
    dust.setZ(1);
    // Three frames at 1/9 s and then five at 1/15 s: a third of a second before the change and a
    // third after it.
    dust.run(sequence(animate(framesOf("build_smoke_%04d", 1.0 / 9, 1, 3)),
                      call([this, &dust, appear = std::move(appear)] {
                          // The dust is spared because its own action is making this call. The
                          // worker of cheer is added after the loop, or he would go too.
                          for (Node* const child : children()) {
                              if (child != &dust) child->remove();
                          }
                          appear();
                          cheer();
                      }),
                      animate(framesOf("build_smoke_%04d", 1.0 / 15, 4, 8)), removeNode()));
}

// Beside what is done.
void BuildingSite::cheer() {
    // Four leaps of 0.28 s and the fading take 1.37 s, longer than the dust still needs, so
    // removing the whole node does not cut it off.
    constexpr double leaps = 0.14, goes = 0.25;
    constexpr float high = 14;
    Node& worker =
        addWorker("construction_workers_%04d", {size().width * 0.2f, size().height * 0.05f}, 1.0 / 12);
    worker.run(sequence(repeat(4, sequence(moveBy(leaps, {0, high}).eased(Ease::sineOut),
                                           moveBy(leaps, {0, -high}).eased(Ease::sineIn))),
                        fadeOut(goes), call([this] { remove(); })));
}
