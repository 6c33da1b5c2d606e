#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/registration.h"
#include "engine/resolver.h"
#include "engine/socket.h"

// A connection to a host, from its name to the end. It works once a frame and keeps to the engine's clock.
class SocketTCP {
 public:
    struct Events {
        std::function<void()> connected;
        // False for whoever has heard enough for this frame: in the next one they go on, and nothing new has
        // come.
        std::function<bool(std::string_view bytes)> received;
        // Told once: the host has no address, nobody answered in time, or the connection broke.
        std::function<void()> closed;
    };

    explicit SocketTCP(Events events) : events_(std::move(events)) {}

    // In place of any connection before. Tries every address of the host, until one answers.
    void connect(const std::string& host, std::uint16_t port);
    bool isConnected() const { return connected_; }
    void send(std::string_view bytes) { socket_.send(bytes); }
    // At once, and without an event.
    void close();

 private:
    void tryNextAddress();
    void poll();
    void lose();

    Events events_;
    engine::Socket socket_;
    bool connected_ = false;
    // There was more than one frame can take.
    bool has_more_ = false;
    engine::Resolver::Addresses addresses_;
    std::size_t next_address_ = 0;
    std::uint16_t port_ = 0;
    double give_up_at_ = 0;
    engine::Registration resolving_, polling_;
};
