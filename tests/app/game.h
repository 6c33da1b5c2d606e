#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <thread>

#include "app/application.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/resolver.h"
#include "engine/unseen.h"
#include "patience.h"
#include "shell/desktop.h"
#include "taps.h"

// A game without a window, on a device of the test's choice.
class GameTest : public testing::Test, protected Taps {
 protected:
    explicit GameTest(DesktopShell::Answers answers = {}, std::string web = {})
        : shell_(std::move(answers)),
          application_(shell_, {.messages = *Protocol::load(GAME_RESOURCES), .web = std::move(web)}) {
        static const auto faults = loadTexts(std::filesystem::path(GAME_RESOURCES) / "data/lang");
    }

    // Lets the game run for so many seconds of its own time.
    void play(double seconds) override {
        for (double left = seconds; left > 0; left -= 0.1) engine_.frame(std::min(left, 0.1));
    }
    // Lets it run, with the clock standing still, until something is so.
    bool until(const std::function<bool()>& reached) {
        for (Patience patience; !reached();) {
            if (patience.ends(engine::resolver().busy())) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine_.frame(0);
        }
        return true;
    }

    engine::Unseen pictures_;
    engine::Engine engine_{{.resources = {GAME_RESOURCES, GAME_ART}, .date = 1'700'000'000}};
    DesktopShell shell_;
    Application application_;
};
