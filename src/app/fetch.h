#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

#include "engine/http.h"
#include "engine/registration.h"

namespace engine {
class Resolver;
}

// Where the game asks for documents; each is the beginning of an address, such as "https://cdn.example".
struct WebHosts {
    // Asked first for updates and for the list of servers.
    std::string cdn;
    // Asked next, and alone for everything else.
    std::string web;
    // The web server and the game server as the player named them. The game's own have no name, and another
    // address at each start.
    std::string chosen = {};
};

// Gets a document from wherever it still can be got: from its first address, else from its second, and when
// the host of that one isn't found by its name, from the address that it had when it was looked up by hand.
// It ends with its owner; a new start ends the one before.
class Fetch {
 public:
    struct Order {
        // May be missing.
        std::string first;
        std::string second;
        // In seconds; the last for an address that was looked up, which answers soon or never.
        double timeout = 20, last_timeout = 10;
        std::size_t size_limit = 4u << 20;
        std::function<void(std::uint64_t received)> progress{};
    };

    Fetch();
    // A test brings its own telephone book.
    explicit Fetch(engine::Resolver& resolver) : resolver_(resolver) {}

    // `done` hears the answer that was ok, or the last one.
    void start(Order order, std::function<void(const engine::HttpResponse&)> done);
    void stop() { asking_.end(); }

 private:
    void askSecond();
    void lookUp(const engine::HttpResponse& failure);
    void ask(engine::HttpRequest request, std::function<void(const engine::HttpResponse&)> otherwise);
    void finish(const engine::HttpResponse& response);

    engine::Resolver& resolver_;
    Order order_;
    std::function<void(const engine::HttpResponse&)> done_;
    engine::Registration asking_;
};
