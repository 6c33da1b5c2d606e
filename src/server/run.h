#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

namespace server {

// Serves games on this port, in real time, at this address of the machine (engine::SocketServer::listen),
// until the process is told to end (SIGINT, SIGTERM). The next port serves the documents of web.h to this
// machine. `resources` is the folder with the tables and the wire's schema, `neighbours` how many hospitals
// the server leads itself. Throws what the Server throws.
void run(const std::filesystem::path& resources, const std::filesystem::path& data, std::uint16_t port,
         const std::string& address, int neighbours);

// Has the server of this data, now or at its next start, send a letter to all players: docs/server.md tells
// what stands in its document. Waits some seconds for that. Throws a std::invalid_argument when something is
// wrong with the letter, or the server refuses it.
void post(const std::filesystem::path& resources, const std::filesystem::path& data,
          const std::filesystem::path& letter);

}  // namespace server
