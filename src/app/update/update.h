#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/fetch.h"
#include "app/update/content.h"
#include "app/update/manifests.h"
#include "engine/registration.h"

class Shell;

// Looks at every start whether there is newer content than this device has, and brings it. Whatever happens,
// it ends, and the game goes on with what is whole.
class Update {
 public:
    // What the player is told meanwhile.
    struct Screen {
        // A notice that belongs to this update, as the web server sends it.
        std::function<void(const std::string& json)> notice;
        std::function<void(int percent)> progress;
        // Nobody can be reached: ask the player, then retry().
        std::function<void()> offline;
        std::function<void()> ended;
    };

    // The number of whoever played last is stored under this name: testers are known by it.
    static constexpr const char* player_key = "player_number";
    // And the last good list of servers under this one.
    static constexpr const char* servers_key = "server_list";

    Update(Shell& shell, WebHosts hosts, Screen screen);

    void start();
    void retry();

    // What the installed content puts in front of the packaged files, the most important last.
    std::vector<std::filesystem::path> content() const { return content_.folders(); }
    // What it is called, or nothing before the first update.
    std::string version() const { return content_.installed().updateVersion.value_or(""); }
    // The platform's own shop is looking at this build.
    bool inReview() const { return in_review_; }

 private:
    void wipeAfterAppUpdate();
    void wipeFromElsewhere();

    void requestVersion(bool from_cdn);
    void decide(const std::string& json);
    void requestNotice(bool again);
    bool isSafe(const std::string& address) const;
    void requestProjectManifest(const VersionManifest& version);
    void compare(const std::string& json);

    void requestNextFile();
    void updateFiles(std::size_t next);
    void showProgress(std::uint64_t received);
    void endProcess(const std::string& reason);

    Shell& shell_;
    const WebHosts hosts_;
    const Screen screen_;
    const std::string platform_, app_version_, player_;
    bool in_review_ = false;

    UpdateContent content_;
    ProjectManifest newest_;
    std::string newest_json_;
    std::vector<ManifestAsset> needed_;
    std::size_t file_ = 0;
    double bytes_done_ = 0, bytes_all_ = 0;

    int tries_ = 0;
    Fetch fetch_, notice_;
    engine::Registration waiting_;
};
