#include "app/views/greetings.h"

#include <utility>

void Greetings::add(Greeting greeting, std::function<void()> show) {
    waiting_.emplace(greeting, std::move(show));
    changed();
}

void Greetings::drop(Greeting greeting) {
    if (waiting_.erase(greeting)) changed();
}

std::function<void()> Greetings::takeFirst() {
    return std::move(waiting_.extract(waiting_.begin()).mapped());
}
