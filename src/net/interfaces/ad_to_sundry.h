#pragma once

namespace interfaces {

// The shop for ad tickets.
class adToSundry {
 public:
    // The number of ad tickets changed.
    virtual void update() = 0;

 protected:
    ~adToSundry() = default;
};

}  // namespace interfaces
