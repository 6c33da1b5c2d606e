#pragma once

namespace interfaces {

// The buttons around the map, by their ids.
class MenuManager {
 public:
    virtual bool getBtnVisible(int button) = 0;
    virtual void setBtnVisible(int button, bool visible) = 0;
    virtual void visibleAll(bool visible) = 0;
    // The mark for new chat messages.
    virtual void setVisibleIconMsg(bool visible) = 0;

 protected:
    ~MenuManager() = default;
};

}  // namespace interfaces
