/*
 * Plays a picture's entrance as one chain of actions, and keeps a looping sparkle on a node. The
 * fireworks' chain uncovers the picture and starts its flight, whose end clears up and calls back.
 * The sparkle is found again by its name, so nothing is remembered here.
 */
#include "ui/hud/new_function.h"

#include <utility>

#include "app/sound/sound_manager.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"

using namespace engine;

namespace {

constexpr const char* sparkle_name = "sparkle";
constexpr double firework_frame = 0.125, sparkle_frame = 1.0 / 12;

Sprite& addSprite(Node& parent, const std::string& image) {
    auto& sprite = parent.add<Sprite>(image);
    sprite.setPosition({parent.size().width / 2, parent.size().height / 2});
    return sprite;
}

}  // namespace

// Returns at once; `landed` comes about 3 seconds later: 8 frames of 0.125 s, then 2 s of flight.
Node& presentNewFunction(Node& layer, const std::string& picture, Point target,
                         std::function<void()> landed) {
    SoundManager::getInstance().playSound(SoundId::medal);
    spriteFrames().load("level_up/fireworks.plist");
    auto& presented = layer.add<Node>();
    presented.setAnchor({0, 0});
    presented.setSize(stage().size());

    Sprite& icon = addSprite(presented, picture);
    icon.setVisible(false);
    addSparkle(icon);
    Sprite& fireworks = addSprite(presented, "#fireworks_0001");
    fireworks.run(sequence(
        animate(framesOf("fireworks_%04d", firework_frame, 1, 4)), call([&icon] { icon.setVisible(true); }),
        animate(framesOf("fireworks_%04d", firework_frame, 5, 8)),
        call([&presented, &icon, target, landed = std::move(landed)] {
            // The flight runs on the icon, because the fireworks remove themselves right after
            // starting it.
            icon.run(sequence(moveTo(2, target).eased(Ease::exponentialOut), call([&presented, landed] {
                                  presented.remove();
                                  landed();
                              })));
        }),
        removeNode()));
    // Good only until the landing, which removes this node.
    return presented;
}

Node& addSparkle(Node& button) {
    if (Node* const there = button.find(sparkle_name)) return *there;
    Sprite& sparkle = addLoop(button, "quest/new_system", sparkle_frame);
    sparkle.setPosition({button.size().width / 2, button.size().height / 2});
    // Without this name a second call would add another sparkle, and removeSparkle would find
    // none.
    sparkle.setName(sparkle_name);
    return sparkle;
}

void removeSparkle(Node& button) {
    if (Node* sparkle = button.find(sparkle_name)) sparkle->remove();
}
