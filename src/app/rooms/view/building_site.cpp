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
    setAnchor({0, 0});
    setSize(room);
    auto& site = add<Sprite>(folder + (upgrade ? "upgrade_" : "construction_") +
                             std::to_string(static_cast<int>(room.width)) + ".png");
    site.setAnchor({0, 0});

    spriteFrames().load(folder + (upgrade ? "upgrade_workers" : "construction_worker"));
    const char* const frames = upgrade ? "upgrade_workers_%04d" : "construction_workers_%04d";
    // One on the scaffold, one in front of it; a small site has room for one.
    if (room.width > 200) addWorker(frames, {room.width * 0.66f, room.height * 0.72f + 36}, 1.0 / 5);
    addWorker(frames, {room.width * 0.4f, room.height * 0.3f}, 1.0 / 6);
}

void BuildingSite::addWorker(const char* frames, Point place, double frame_seconds) {
    auto& worker = add<Sprite>(framesOf(frames, 0, 1, 1).frames.front());
    worker.setAnchor({0.5f, 0});
    worker.setPosition(place);
    worker.run(repeatForever(animate(framesOf(frames, frame_seconds, 1, 6))));
}

void BuildingSite::clear(std::function<void()> appear) {
    spriteFrames().load(smoke);
    auto& dust = add<Sprite>("#build_smoke_0001");
    constexpr float workers = 56;  // rise above the ground
    const float height = size().height + workers;
    dust.setPosition({size().width / 2, height / 2});
    dust.setScale(height / dust.size().height);
    dust.run(sequence(animate(framesOf("build_smoke_%04d", 1.0 / 9, 1, 3)),
                      call([this, &dust, appear = std::move(appear)] {
                          for (Node* const child : children()) {
                              if (child != &dust) child->remove();
                          }
                          appear();
                      }),
                      animate(framesOf("build_smoke_%04d", 0.1, 4, 8)), call([this] { remove(); })));
}
