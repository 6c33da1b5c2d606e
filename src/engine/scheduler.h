#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/registration.h"

namespace engine {

// Calls back every frame, every so many seconds, or once after some. The first call comes one interval after
// the start, and a timer fires at most once a frame. A callback may end itself or start others. A timer that
// is not due costs nothing.
class Scheduler {
 public:
    Scheduler();
    ~Scheduler();

    Registration everyFrame(std::function<void(double seconds)> callback);
    Registration every(double seconds, std::function<void()> callback);
    Registration once(double seconds, std::function<void()> callback);

    // Moves the time on by one frame and calls whoever is due.
    void advance(double seconds);

    // How many callbacks are registered: a test sees here whether something was left behind.
    std::size_t count() const;

 private:
    struct Tasks;
    std::shared_ptr<Tasks> tasks_;
};

}  // namespace engine
