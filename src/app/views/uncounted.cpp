/*
 * Keeps a list of amounts that are still on their way, each with the time at which it counts
 * anyway. Old ones are dropped only when of() is asked.
 */
#include "app/views/uncounted.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/engine.h"

void Uncounted::add(int item, long long amount, double seconds) {
    if (amount > 0 && seconds > 0) loads_.push_back({item, amount, engine::clock().now() + seconds});
}

bool Uncounted::take(int item, long long amount) {
    // Asking of() first drops what has expired, so that can't be taken any more.
    if (!of(item)) return false;
    const auto load = std::ranges::find_if(
        loads_, [=](const Load& one) { return one.item == item && one.amount == amount; });
    if (load == loads_.end()) return false;
    // Of two equal loads only one goes.
    loads_.erase(load);
    return true;
}

void Uncounted::forget(int item) {
    std::erase_if(loads_, [item](const Load& load) { return load.item == item; });
}

long long Uncounted::of(int item) {
    std::erase_if(loads_, [now = engine::clock().now()](const Load& load) { return load.until <= now; });
    long long sum = 0;
    for (const Load& load : loads_) sum += load.item == item ? load.amount : 0;
    return sum;
}
