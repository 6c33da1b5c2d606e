#include "app/views/greetings.h"

#include <utility>

void Greetings::add(Greeting greeting, std::function<void()> show) {
    waiting_.emplace(greeting, std::move(show));
    changed();
}

void Greetings::drop(Greeting greeting) {
    if (waiting_.erase(greeting)) changed();
}

void Greetings::count(Greeting greeting, std::size_t number, std::function<void()> show) {
    const std::size_t before = std::exchange(counted_[greeting], number);
    if (!number) return drop(greeting);
    if (number > before && !isWaiting(greeting)) add(greeting, std::move(show));
}

std::function<void()> Greetings::takeFirst() {
    return std::move(waiting_.extract(waiting_.begin()).mapped());
}
