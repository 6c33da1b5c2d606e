#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "server/allowance.h"
#include "server/database.h"
#include "server/web_request.h"

namespace server {

// What the web server answers by itself, where no document lies: the list of the game servers, which
// hospitals an account has on them, notices, whether a player's identity was checked; and it takes reports of
// faults.
class WebPages {
 public:
    // Of a game server. Games know it: only another one has to be named.
    static constexpr std::uint16_t usual_port = 52718;

    struct Settings {
        // The folder for records and reports; without one they live as long as the server.
        std::filesystem::path data;
        Database::Damaged damaged = Database::Damaged::refused;
        // What the app of a phone must be, word for word, to play here.
        std::string app_version = "1.0";
        // The game server to offer; empty for the machine that was asked.
        std::string game_server;
        std::uint16_t game_port = usual_port;
        // Of the hospitals of all accounts; beyond that, the oldest make room. Reports have two files, each
        // of so many bytes, of which the older one makes room.
        std::int64_t most_records = 2'000'000;
        std::uintmax_t longest_reports = 8u << 20;
    };
    explicit WebPages(Settings settings);

    // The text of the page, or nothing where there is none. `date` is in seconds since 1970.
    std::optional<std::string> answer(const WebRequest& request, double date);

 private:
    std::string serverList(const WebRequest& request);
    std::string terms(const WebRequest& request);
    std::string welcome(const WebRequest& request);
    std::string noNotice(const WebRequest& request);
    std::string records(const WebRequest& request);
    std::string submitRecord(const WebRequest& request);
    std::string checkIdentity(const WebRequest& request);
    std::string identity(const WebRequest& request);
    std::string report(const WebRequest& request);

    const Settings settings_;
    Database database_;
    double date_ = 0;
    // A flood may take up everything new for as long as it lasts, but not push out what is there.
    Allowance new_records_{10'000, 5}, reported_bytes_{4 << 20, 2000};
};

}  // namespace server
