#include "app/scenes/background.h"

#include <algorithm>
#include <string>

#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"

using namespace engine;

namespace {

// A screen that is wider than the picture shows it larger.
void fitScreen(Node& picture, float width) {
    const Size screen = stage().size();
    picture.setPosition({screen.width / 2, screen.height / 2});
    picture.setScale(std::max(1.0f, screen.width / width));
}

}  // namespace

Node& addMorning(Node& scene) {
    auto& picture = scene.add<Node>();
    float width = 0;
    for (int i = 0; i < 4; ++i) {
        auto& quarter = picture.add<Sprite>("loginserver/login_server_bg_" + std::to_string(i + 1) + ".png");
        quarter.setAnchor({i % 2 == 0 ? 1.0f : 0.0f, i < 2 ? 0.0f : 1.0f});
        width = quarter.size().width * 2;
    }
    fitScreen(picture, width);
    picture.own(engine::engine().resized.listen([&picture, width] { fitScreen(picture, width); }));
    scene.setTouchEnabled(true);
    return picture;
}
