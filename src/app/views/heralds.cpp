#include "app/views/heralds.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/interfaces/tutorial.h"

Heralds::Heralds() {
    constexpr double look_every = 0.5;
    looking_ = engine::scheduler().every(look_every, [this] {
        if (interfaces::tutorialRuns() != is_lesson_) arrange();
    });
}

void Heralds::show(Herald what, engine::Node& sign, bool asks) {
    std::erase_if(asking_, [&](const Sign& one) { return !one.node || one.node.get() == &sign; });
    if (asks) asking_.insert(std::ranges::upper_bound(asking_, what, {}, &Sign::what), {what, sign});
    sign.setVisible(false);
    arrange();
}

void Heralds::arrange() {
    is_lesson_ = interfaces::tutorialRuns();
    int left = is_lesson_ ? 0 : 3;
    for (const Sign& one : asking_) {
        if (one.node) one.node->setVisible(left-- > 0);
    }
}
