#pragma once

namespace engine {
class Node;
}

// While this scene is on show, a phone's back key asks whether to leave the game.
void listenToBackKey(engine::Node& scene);
