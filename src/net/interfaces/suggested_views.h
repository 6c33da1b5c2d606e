#pragma once

namespace interfaces {

// The screen of the offer that runs at the moment.
class suggestedviews {
 public:
    virtual void onOpen() = 0;

 protected:
    ~suggestedviews() = default;
};

}  // namespace interfaces
