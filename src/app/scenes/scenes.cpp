/*
 * Gives out one table of scene names, built on first use.
 */
#include "app/scenes/scenes.h"

const std::vector<SceneRow>& allScenes() {
    static const std::vector<SceneRow> rows = {
        {"GameScene", nullptr},
        {"LoginScene", nullptr},
        {"LoginSceneEx", nullptr},
    };
    return rows;
}
