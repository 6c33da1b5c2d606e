#pragma once

namespace engine {
class Node;
}

namespace interfaces {

// The hospitals of the account that is logged in.
class accountList {
 public:
    virtual void requestInfo() = 0;
    virtual void onOpen(engine::Node& layer) = 0;
    virtual void Clean() = 0;

 protected:
    ~accountList() = default;
};

}  // namespace interfaces
