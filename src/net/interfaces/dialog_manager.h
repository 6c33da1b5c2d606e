#pragma once

namespace interfaces {

// The windows. Most are opened and closed by the event ShowWindow.
class DialogManager {
 public:
    // Closes a window at once, in this frame.
    virtual void closeDirectly(int dialog) = 0;

 protected:
    ~DialogManager() = default;
};

}  // namespace interfaces
