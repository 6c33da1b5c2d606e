#include "ui/scenes.h"

std::vector<SceneRow> allScenes() {
    return {
        {"GameScene", nullptr},
        {"LoginScene", nullptr},
        {"LoginSceneEx", nullptr},
    };
}
