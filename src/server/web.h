#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/socket.h"
#include "server/web_pages.h"
#include "server/web_request.h"

namespace server {

// The web server that a game asks before it connects: documents that lie in a folder (updates, notices, a
// list of servers), and the pages of web_pages.h. It speaks plain HTTP: for players on other machines, a
// server in front of it adds the certificate. Like the game server it never waits, and is told what time it
// is.
class Web {
 public:
    struct Settings {
        std::filesystem::path documents;
        // 0 takes a free one.
        std::uint16_t port = 0;
        WebPages::Settings pages{};
    };

    // Throws a std::runtime_error that says what is in the way.
    explicit Web(Settings settings);

    std::uint16_t port() const { return sockets_.port(); }
    // `date` is in seconds since 1970.
    void update(double date);
    // For one without a frame loop: returns as soon as somebody asks.
    void wait(double seconds) const;

 private:
    using Id = engine::SocketServer::Id;
    struct Visitor {
        WebRequestReader reader;
        // When it came, or last fetched something.
        double since = 0;
        // What is still to be sent of a document.
        std::ifstream document;
        std::uintmax_t left = 0;
    };

    void makePlace();
    void hear(Id id, std::string_view bytes);
    void answer(Id id, const WebRequest& request);
    bool sendDocument(Id id, const std::string& name);
    void sendPage(Id id, int status, std::string_view text);
    void sendHead(Id id, int status, std::uintmax_t size);
    // As much of its document as it takes now.
    void feed(Id id, Visitor& visitor);

    const Settings settings_;
    WebPages pages_;
    engine::SocketServer sockets_;
    std::unordered_map<Id, Visitor> visitors_;
    double now_ = 0;
};

}  // namespace server
