/*
 * Loads the guide's panel into a layer, gives it its words and a tap that removes it, starts the
 * person's animation and lets the whole fade in while it grows. Where it stands is left to the
 * caller.
 */
#include "ui/progress/guide_words.h"

#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/widgets/tap.h"

engine::Panel& sayAsGuide(engine::Node& layer, std::string_view text) {
    engine::Panel& words = engine::loadLayout(layer, "ui/guide.layout");
    // And not what stands behind.
    for (engine::Node* part : words.children()) {
        engine::onTap(*part, words, [&words] { words.remove(); });
    }
    engine::widget<engine::Label>(words, "guide_words").setText(text);
    words.arrange();
    engine::spriteFrames().load("newbieguide/guide_npc.plist");
    engine::widget<engine::Sprite>(words, "person")
        .run(repeatForever(animate(engine::framesOf("guide_npc_%04d", 1.0 / 12, 1, 10))));
    // The parts follow the panel's opacity, so starting from 0 hides them as well.
    words.setOpacityPassedOn(true);
    words.setOpacity(0);
    words.setScale(0.8f);
    words.run(together(engine::fadeIn(0.2), engine::scaleTo(0.3, 1).eased(engine::Ease::backOut)));
    return words;
}
