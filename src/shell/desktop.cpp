#include "shell/desktop.h"

#include <utility>

#include "engine/engine.h"
#include "engine/scheduler.h"

engine::Registration DesktopShell::checkNetWork(std::function<void(bool reachable)> done) {
    return engine::scheduler().once(0, [this, done = std::move(done)] { done(answers.network); });
}
