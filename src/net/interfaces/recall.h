#pragma once

namespace interfaces {

// The present for a player who comes back after a long time.
class recalldata {
 public:
    virtual void init() = 0;

 protected:
    ~recalldata() = default;
};

// The window that hands it over.
class recallview {
 public:
    virtual void onOpen(int item, int count, int kind) = 0;

 protected:
    ~recallview() = default;
};

}  // namespace interfaces
