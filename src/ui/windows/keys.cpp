/*
 * Switches a key on or off in one go, so that touch, grey picture and opacity agree; "words" may
 * be missing.
 */
#include "ui/windows/keys.h"

#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"

void enableKey(engine::Button& key, bool enabled) {
    constexpr float pale = 130;
    key.setEnabled(enabled);
    engine::widget<engine::Sprite>(key, "icon").setGray(!enabled);
    for (const char* const part : {"icon", "words"}) {
        if (engine::Node* const node = key.find(part)) node->setOpacity(enabled ? 255 : pale);
    }
}
