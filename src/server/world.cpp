#include "server/world.h"

#include "engine/log.h"
#include "net/frames.h"

namespace server {

void World::send(ConnectionId to, std::string_view message, const Value& fields) {
    const auto packed = messages_.encode(message, fields);
    if (!packed) return;
    if (auto framed = frame(Sender::server, *packed)) {
        outbox_.push_back({to, std::move(*framed)});
    } else {
        engine::logError(std::string(message) + " is too long to be sent");
    }
}

void World::sendToAll(std::string_view message, const Value& fields) {
    send(everybody, message, fields);
}

void World::close(ConnectionId connection) {
    outbox_.push_back({connection, ""});
}

}  // namespace server
