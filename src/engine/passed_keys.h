#pragma once

#include <memory>
#include <vector>

struct DBusConnection;
union SDL_Event;

namespace engine {

// IBus's Korean input takes every key, and passes on what it has no use for, such as Space and Enter. SDL
// doesn't listen for that, so it is heard on the session's bus.
class PassedKeys {
 public:
    PassedKeys();
    // Those since the last time, as SDL would tell them.
    std::vector<SDL_Event> take();

 private:
    std::unique_ptr<DBusConnection, void (*)(DBusConnection*)> bus_;
};

}  // namespace engine
