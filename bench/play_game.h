#pragma once

#include <cstdint>
#include <filesystem>

#include "app/app.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/unseen.h"
#include "engine/widgets/button.h"
#include "start.h"

// The whole game with its own server on a folder, without a window and as fast as it goes, until `done` says
// so. It is asked in each frame once the hospital stands.
//
//     playGame(options, date, seed, 3600, [&] { return player.play(), isOver(); });
template <class Done>
void playGame(const Options& options, std::int64_t date, int seed, double seconds, Done done) {
    const engine::Unseen pictures;
    const float scale = static_cast<float>(options.height) / 640;
    engine::Engine engine({.size = {static_cast<float>(options.width) / scale, 640},
                           .resources = {GAME_RESOURCES, GAME_ART},
                           .data = options.data,
                           .date = date,
                           .seed = static_cast<std::uint64_t>(seed)});
    loadTexts(GAME_RESOURCES "/data/lang");
    selectLanguage(options.language);
    Game game(options);
    const auto click = [](const char* widget) {
        engine::Node* const node = engine::stage().scene().find(widget);
        if (!node || !node->shown()) return false;
        dynamic_cast<engine::Button&>(*node).click();
        return true;
    };
    bool started = false, ended = false;
    engine::RunSettings run;
    run.headless = true;
    run.seconds = seconds;
    // Nobody sees it: the hospital's own steps stay as small as ever.
    run.step = 1.0 / 15;
    run.waits = [&] { return game.busy(); };
    run.beside = [&] {
        game.update();
        if (ended) return;
        click("guest");
        started = started || click("play");
        if (!started || !app().login || !app().inMainScene || !done()) return;
        ended = true;
        engine::engine().quit();
    };
    engine::run(engine, run);
}
