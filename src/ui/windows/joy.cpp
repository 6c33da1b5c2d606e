#include "ui/windows/joy.h"

#include <tuple>

#include "engine/sprite.h"
#include "engine/widgets/veil.h"

void addJoy(engine::Veil& veil) {
    for (const auto& [picture, height, scale] :
         {std::tuple{"joy/rays.png", 190.f, 2.2f}, {"joy/confetti.png", 0.f, 2.4f}}) {
        auto& sprite = veil.add<engine::Sprite>(picture);
        veil.setSpot(sprite, {.offset = {0, height}});
        sprite.setScale(scale);
    }
}
