#pragma once

namespace interfaces {

// The system's tips.
class ShareBox {
 public:
    // The windows of the game session exist.
    virtual bool isInCity() = 0;

 protected:
    ~ShareBox() = default;
};

}  // namespace interfaces
