#include "app/views/open_while.h"

#include <utility>

#include "app/views/toast_tips.h"
#include "engine/engine.h"
#include "engine/node.h"
#include "engine/stage.h"

void openWhile(engine::Node& box, std::function<bool()> holds) {
    constexpr double looks_again = 0.25;
    const auto go = [&box] {
        constexpr int has_changed = 691501;
        box.remove();
        toast(has_changed);
    };
    box.every(looks_again, [&box, go, holds = std::move(holds)] {
        if (!holds()) engine::stage().onceUntouched(box, go);
    });
}
