#pragma once

namespace engine {
class Node;
}

namespace interfaces {

// The window in which a player chooses a server.
class ServerList {
 public:
    virtual void OnOpen(engine::Node& scene) = 0;

 protected:
    ~ServerList() = default;
};

}  // namespace interfaces
