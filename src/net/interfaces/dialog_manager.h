#pragma once

namespace interfaces {

// The windows. Most are opened and closed by the event g_c_2_c_show_dialog.
class DialogManager {
 public:
    // Closes a window at once, in this frame.
    virtual void closeDirectly(int dialog) = 0;

 protected:
    ~DialogManager() = default;
};

}  // namespace interfaces
