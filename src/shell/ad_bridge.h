#pragma once

#include <optional>

#include "engine/signal.h"

// What shows films that pay: the house, or the device, whose Shell is then one of these, too. The numbers are
// those by which a device's own code is called, and calls back.
class AdBridge {
 public:
    virtual ~AdBridge() = default;

    // Some shops want to know before the login that there will be films.
    virtual void initAd() {}

    enum class Command { begin = 0, show = 1, is_ready = 2, load = 3, release = 5 };
    // Nothing where it fails. `film` is for `show` alone: which of the game's two kinds it is. Then, and for
    // is_ready, 0 means yes; for load, 1 that there is one, and 0 or 2 that one is on its way.
    virtual std::optional<int> callFromGameSide(Command command, int film = -1) = 0;

    enum class Event {
        ready = 1,
        effective = 2,  // it was watched for long enough
        finished = 3,
        closed = 4,
        clicked = 5,
        will_show = 6,
        failed = 7,
        exposed = 8,
        released = 9,
    };
    engine::Signal<Event> callback;
};
