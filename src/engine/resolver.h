#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/registration.h"

namespace engine {

// Finds the addresses of host names without holding up the game.
class Resolver {
 public:
    // In the order in which they should be tried; an IPv6 address has colons. Empty when the name is unknown.
    using Addresses = std::vector<std::string>;

    // A test brings its own telephone book.
    explicit Resolver(std::function<Addresses(const std::string& host)> lookUp = systemAddresses);
    ~Resolver();

    // The answer comes inside a later update(); it never comes once the registration has ended.
    Registration resolve(const std::string& host, std::function<void(const Addresses&)> done);

    // Once a frame.
    void update();
    // As for Http: a turned clock should wait.
    bool busy() const;

    // Asks the system, and waits for its answer.
    static Addresses systemAddresses(const std::string& host);

 private:
    struct Questions;
    std::shared_ptr<Questions> questions_;
};

}  // namespace engine
