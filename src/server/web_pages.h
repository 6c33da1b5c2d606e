#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "server/database.h"
#include "server/web_request.h"

namespace server {

// What the web server answers by itself, where no document lies: the list of the game servers, which
// hospitals an account has on them, whether a player's identity was checked; and it takes reports of faults.
class WebPages {
 public:
    struct Settings {
        // The folder for records and reports; without one they live as long as the server.
        std::filesystem::path data;
        Database::Damaged damaged = Database::Damaged::refused;
        // What the app of a phone must be, word for word, to play here.
        std::string app_version = "1.0";
        // The game server to offer; empty for the machine that was asked.
        std::string game_server;
    };
    explicit WebPages(Settings settings);

    // The text of the page, or nothing where there is none.
    std::optional<std::string> answer(const WebRequest& request);

 private:
    std::string serverList(const WebRequest& request);
    std::string terms(const WebRequest& request);
    std::string records(const WebRequest& request);
    std::string submitRecord(const WebRequest& request);
    std::string checkIdentity(const WebRequest& request);
    std::string identity(const WebRequest& request);
    std::string report(const WebRequest& request);

    const Settings settings_;
    Database database_;
};

}  // namespace server
