#pragma once

#include <vector>

#include "engine/node.h"
#include "engine/registration.h"

// One game session on the screen: the map, the layers above it, and the connection to the game server. The
// login and the loading follow by themselves (loading_frame.h).
class GameScene final : public engine::Node {
 public:
    GameScene();

 private:
    void buildLayers();
    void connect();

    std::vector<engine::Registration> listening_;
};
