#include "app/scenes/background.h"

#include <algorithm>
#include <string>

#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"

using namespace engine;

void coverScreen(Node& picture, float width) {
    const auto fit = [&picture, width] { picture.setScale(std::max(1.0f, stage().size().width / width)); };
    fit();
    picture.own(engine::engine().resized.listen(fit));
}

Node& addMorning(Node& scene) {
    auto& picture = scene.add<Node>();
    float width = 0;
    for (int i = 0; i < 4; ++i) {
        auto& quarter = picture.add<Sprite>("loginserver/login_server_bg_" + std::to_string(i + 1) + ".png");
        quarter.setAnchor({i % 2 == 0 ? 1.0f : 0.0f, i < 2 ? 0.0f : 1.0f});
        width = quarter.size().width * 2;
    }
    coverScreen(picture, width);
    // From the upper edge down: the name stands there.
    const auto hang = [&picture] {
        const Size screen = stage().size();
        picture.setPosition({screen.width / 2, screen.height * (1 - picture.scaleY() / 2)});
    };
    hang();
    picture.own(engine::engine().resized.listen(hang));
    scene.setTouchEnabled(true);
    return picture;
}
