#include "app/views/heralds.h"

#include <algorithm>

void Heralds::show(Herald what, engine::Node& sign, bool asks) {
    constexpr int at_once = 3;
    std::erase_if(asking_, [&](const Sign& one) { return !one.node || one.node.get() == &sign; });
    if (asks) asking_.insert(std::ranges::upper_bound(asking_, what, {}, &Sign::what), {what, sign});
    sign.setVisible(false);
    int place = 0;
    for (const Sign& one : asking_) one.node->setVisible(place++ < at_once);
}
