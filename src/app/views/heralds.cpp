#include "app/views/heralds.h"

#include <algorithm>

#include "app/views/attention.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/interfaces/tutorial.h"

Heralds::Heralds() {
    constexpr double look_every = 0.5;
    looking_ = engine::scheduler().every(look_every, [this] {
        if (most() != most_) arrange();
    });
}

void Heralds::show(Herald what, engine::Node& sign, bool asks) {
    std::erase_if(asking_, [&](const Sign& one) { return !one.node || one.node.get() == &sign; });
    if (asks) asking_.insert(std::ranges::upper_bound(asking_, what, {}, &Sign::what), {what, sign});
    sign.setVisible(false);
    arrange();
}

int Heralds::most() {
    const engine::Node* const words = Attention::getInstance().words();
    return interfaces::tutorialRuns() ? 0 : words && words->visible() ? 2 : 3;
}

void Heralds::arrange() {
    int left = most_ = most();
    for (const Sign& one : asking_) {
        if (one.node) one.node->setVisible(left-- > 0);
    }
}
