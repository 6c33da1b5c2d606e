#pragma once

#include <string>

#include "engine/node.h"
#include "engine/widgets/veil.h"
#include "net/interfaces/server_entry.h"

namespace engine {
class Button;
class List;
}  // namespace engine

// The window in which a player chooses a game server, over the login scene. A tap on one chooses it at once.
class ServerList : public engine::Veil {
 public:
    // In place of one that is open.
    static void open(engine::Node& scene);

    ServerList();

 private:
    void addServer(engine::List& list, const interfaces::ServerEntry& server, const std::string& chosen);
    void choose(engine::Node& row, const interfaces::ServerEntry& server);

    engine::Handle<> chosen_;
};
