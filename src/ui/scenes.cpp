/*
 * Pairs the names of scenes with functions that make them; both login names lead to the same
 * class.
 */
#include "ui/scenes.h"

#include "app/scenes/login_scene.h"
#include "ui/session/game_scene.h"

template <class Scene>
engine::NodePtr make() {
    return engine::make<Scene>();
}

std::vector<SceneRow> allScenes() {
    return {
        {"GameScene", make<GameScene>},
        {"LoginScene", make<LoginScene>},
        {"LoginSceneEx", make<LoginScene>},
    };
}
