#pragma once

#include <cstddef>
#include <functional>
#include <map>

#include "engine/signal.h"
#include "framework/session.h"

// What a player hears of without having asked, the most useful first.
enum class Greeting {
    absence,       // what the hospital has earned by itself
    welcome_back,  // a gift for whoever was away for long
    present,       // the day's
    tournament,
    race_prizes,  // of the union's race
    union_key,    // for one of its boxes
    announcement,
    union_news,
    applicants,  // somebody would like to join the union
    union_letters,
    quest,
    occasion,  // one has begun, or is over
    activity,
    pass_ends,
    opinion,
    letters,  // their mailbox waves its own flag
};

// Nobody comes back to a heap of windows. Whatever has something to tell leaves it here: soon after the start
// the first one opens by itself, and the others wait behind the bell, a tap for each (ui/hud/reception.h).
//
//     Greetings::getInstance().add(Greeting::absence, [this] { open(); });
//
// What the server tells only once says when it was seen: ServerMessages::whenSeen().
class Greetings : public SessionModule<Greetings> {
 public:
    ~Greetings();

    void add(Greeting greeting, std::function<void()> show, std::function<void()> seen = {});
    // It is over, or the player has found it in another way.
    void drop(Greeting greeting);
    // So many things wait for the player: they hear of them once a day, and again when there are more.
    void count(Greeting greeting, std::size_t number, std::function<void()> show);

    std::size_t waiting() const { return waiting_.size(); }
    bool isWaiting(Greeting greeting) const { return waiting_.contains(greeting); }
    // Something that the player would miss, and not only a question or what has its own flag.
    bool isWorthOpening() const { return !waiting_.empty() && waiting_.begin()->first < Greeting::opinion; }
    // It waits no longer. Only while there is one.
    std::function<void()> takeFirst();
    engine::Signal<> changed;

 private:
    struct Waiting {
        std::function<void()> show, seen;
    };
    // Several of one kind in the order in which they came.
    std::multimap<Greeting, Waiting> waiting_;
    std::map<Greeting, std::size_t> counted_;
};
