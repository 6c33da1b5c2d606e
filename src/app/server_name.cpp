/*
 * Splits a server's name into host and port, with the usual port when it names none.
 */
#include "app/server_name.h"

#include <charconv>

std::optional<ServerName> readServerName(std::string name, std::uint16_t usual_port) {
    ServerName server{.host = {}, .port = usual_port};
    // Only brackets tell an IPv6 address from its port.
    const auto colon = name.rfind(':');
    // "::1" has two colons and no bracket before the last, so all of it is the host.
    const bool has_port =
        colon != std::string::npos && (name.find(':') == colon || (colon > 0 && name[colon - 1] == ']'));
    if (has_port) {
        const char *first = name.data() + colon + 1, *last = name.data() + name.size();
        const auto read = std::from_chars(first, last, server.port);
        // "host:", "host:80x" and "host:70000" all end here.
        if (read.ec != std::errc() || read.ptr != last || server.port == 0) return std::nullopt;
        name.resize(colon);
    }
    if (name.starts_with('[') && name.ends_with(']')) name = name.substr(1, name.size() - 2);
    server.host = std::move(name);
    return server;
}
