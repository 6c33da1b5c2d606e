#include "app/views/greetings.h"

#include <algorithm>
#include <map>
#include <utility>

#include "app/app.h"
#include "app/records/woken.h"

namespace {

// Of how many things the player has heard: a lost connection is no reason to tell of them again.
struct Heard {
    static constexpr Reset reset = Reset::game;

    std::map<Greeting, std::size_t> numbers = {};
};

}  // namespace

Greetings::~Greetings() {
    auto& heard = app().record<Heard>().numbers;
    for (const auto& [greeting, number] : counted_) heard[greeting] = isWaiting(greeting) ? 0 : number;
    if (app().record<Woken>().asleep) heard.clear();
}

void Greetings::add(Greeting greeting, std::function<void()> show, std::function<void()> seen) {
    waiting_.emplace(greeting, Waiting{std::move(show), std::move(seen)});
    changed();
}

void Greetings::drop(Greeting greeting) {
    const auto [first, last] = waiting_.equal_range(greeting);
    if (first == last) return;
    for (auto one = first; one != last; ++one) {
        if (one->second.seen) one->second.seen();
    }
    waiting_.erase(first, last);
    changed();
}

void Greetings::count(Greeting greeting, std::size_t number, std::function<void()> show) {
    std::size_t& heard = app().record<Heard>().numbers[greeting];
    const std::size_t before = std::exchange(counted_[greeting], number);
    // Some may have gone while the connection was lost. At first, none are known.
    if (number || before) heard = std::min(heard, number);
    if (!number) return drop(greeting);
    if (number > std::max(before, heard) && !isWaiting(greeting)) add(greeting, std::move(show));
}

std::function<void()> Greetings::takeFirst() {
    const Waiting first = std::move(waiting_.extract(waiting_.begin()).mapped());
    if (first.seen) first.seen();
    return first.show;
}
