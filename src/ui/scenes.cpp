#include "ui/scenes.h"

#include "ui/session/game_scene.h"

std::vector<SceneRow> allScenes() {
    return {
        {"GameScene", []() -> engine::NodePtr { return engine::make<GameScene>(); }},
        {"LoginScene", nullptr},
        {"LoginSceneEx", nullptr},
    };
}
