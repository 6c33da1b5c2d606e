#pragma once

#include <functional>

namespace interfaces {

// The windows. Most are opened and closed by the event ShowWindow.
class DialogManager {
 public:
    // Closes a window at once, in this frame.
    virtual void closeDirectly(int dialog) = 0;
    // What the player has not asked for: once nothing else lies over the hospital.
    virtual void showWhenFree(std::function<void()> show) = 0;

 protected:
    ~DialogManager() = default;
};

}  // namespace interfaces
