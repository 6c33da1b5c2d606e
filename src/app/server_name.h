#pragma once

#include <cstdint>
#include <optional>
#include <string>

// Where a game server is: "host", "host:port", "address" or "[address]:port".
struct ServerName {
    std::string host;
    std::uint16_t port;
};

// Nothing when what stands behind the colon is no port.
std::optional<ServerName> readServerName(std::string name, std::uint16_t usual_port);
