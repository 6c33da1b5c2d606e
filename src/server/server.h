#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "net/schema.h"

namespace server {

struct Settings {
    // The folder where the players' hospitals are kept; without one they live as long as the server.
    std::filesystem::path data;
    // 0 takes a free one.
    std::uint16_t port = 0;
    // Games on other machines are served too.
    bool everyone = false;
    // What the app of a phone must be, word for word, to play here.
    std::string app_version = "1.0";
    std::uint64_t seed = 1;
};

// The game server. It never waits and has no clock of its own: whoever runs it says what time it is, and a
// test or a fast game can let hours pass in no time.
class Server {
 public:
    // Throws a std::runtime_error that says what is in the way: a port or a folder that is in use.
    Server(const proto& protocol, const Settings& settings);
    ~Server();

    std::uint16_t port() const;
    // Answers what has arrived. `date` is in seconds since 1970.
    void update(double date);
    // Returns as soon as there is something to answer.
    void wait(double seconds) const;

 private:
    struct Running;
    std::unique_ptr<Running> running_;
};

}  // namespace server
