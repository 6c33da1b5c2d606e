#pragma once

#include <string>

#include "app/application.h"
#include "data/lang.h"
#include "data/table.h"
#include "engine/engine.h"
#include "figure.h"
#include "shell/desktop.h"

// The game without a server: nothing happens in it but what a benchmark does.
struct LoneGame {
    LoneGame() {
        for (const auto& wrong : loadTables(GAME_RESOURCES "/data")) fault(wrong);
        loadTexts(GAME_RESOURCES "/data/lang");
    }

    engine::Engine engine{{.resources = {GAME_RESOURCES, GAME_ART}}};
    DesktopShell shell{{}};
    Application application{shell, {.messages = *Protocol::load(GAME_RESOURCES)}};
};
