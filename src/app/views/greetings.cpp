#include "app/views/greetings.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/records/woken.h"
#include "data/day.h"
#include "engine/engine.h"
#include "engine/store.h"

namespace {

// Of how many things the player has heard: a lost connection is no reason to tell of them again.
struct Heard {
    static constexpr Reset reset = Reset::game;

    std::map<Greeting, std::size_t> numbers = {};
};

// Nor is a new start on the same day.
constexpr std::int64_t most = 1000;

std::string keyOf(Greeting greeting) {
    return app().player_id + "_heard_" + std::to_string(static_cast<int>(greeting));
}

std::int64_t today() {
    return app().server_time / seconds_a_day;
}

// What waits in a new hospital isn't what waited in the one before.
std::size_t heardToday(Greeting greeting) {
    if (app().starts_over) return 0;
    const std::int64_t kept = engine::store().integer(keyOf(greeting));
    return kept / most == today() ? static_cast<std::size_t>(kept % most) : 0;
}

}  // namespace

Greetings::~Greetings() {
    auto& heard = app().record<Heard>().numbers;
    for (const auto& [greeting, number] : counted_) {
        heard[greeting] = isWaiting(greeting) ? 0 : number;
        const auto kept = std::min<std::int64_t>(static_cast<std::int64_t>(heard[greeting]), most - 1);
        engine::store().setInteger(keyOf(greeting), today() * most + kept);
    }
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
    auto& numbers = app().record<Heard>().numbers;
    if (!numbers.contains(greeting)) numbers[greeting] = heardToday(greeting);
    std::size_t& heard = numbers[greeting];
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
