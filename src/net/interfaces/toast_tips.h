#pragma once

#include <string>

namespace interfaces {

// Short messages that leave by themselves.
class ToastTips {
 public:
    virtual void AddItem(const std::string& text) = 0;

 protected:
    ~ToastTips() = default;
};

}  // namespace interfaces
