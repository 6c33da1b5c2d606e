#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/diagnostics.h"
#include "app/fetch.h"
#include "app/identity.h"
#include "app/local_database.h"
#include "app/notices/notice_mgr.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "net/schema.h"

// A scene by the name under which the application enters it. One that is still to come has no maker.
struct SceneRow {
    std::string name;
    engine::NodePtr (*make)();
};

// The one object that lives as long as the game runs. It enters the scenes, and puts a new game session in
// the place of the old one.
class Application {
 public:
    struct Settings {
        // The messages that game and server exchange.
        Protocol messages;
        // Where reports go, such as "https://reports.example"; without it, nobody is told.
        std::string web{};
        // The same as the player named it, if they did (WebHosts::chosen).
        std::string chosen_web{};
        // Where the list of servers is asked for first.
        std::string cdn{};
        std::vector<SceneRow> scenes{};
        // The one game server whose notices are its own.
        std::string main_server = "play.sunny-hospital.example";
        // Where a platform's shop tries out a build when the list of servers doesn't say.
        std::string review_server = "review.sunny-hospital.example";
        // Where players write to. Without it they are told that whoever runs their server can help.
        std::string support{};
    };

    Application(Shell& shell, Settings settings);
    ~Application();
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;

    // Enters the first scene: which one depends on the device and the shop.
    void run(const std::string& language);
    void enterScene(const std::string& name);

    // Ends the game session and begins the next one, half a second from now. There is no other way from one
    // to the next: nothing of the old one is left, and the hospital loads anew. Asked for twice, it happens
    // once.
    void replaceScene();
    bool reloading() const { return static_cast<bool>(reload_); }

    Shell& shell() { return shell_; }
    const Settings& settings() const { return settings_; }
    const std::string& support() const { return settings_.support; }
    const Protocol& messages() const { return settings_.messages; }
    WebHosts hosts() const { return {settings_.cdn, settings_.web}; }

    MyApp state;
    Diagnostics diagnostics;
    LocalDatabase database;
    NoticeMgr notices;

 private:
    std::string firstScene();
    void listenToBackground();
    void listenToShop();
    void beginSession();
    void endSession();

    Shell& shell_;
    const Settings settings_;
    IdentityCheck identity_;
    std::optional<GameSession> session_;
    engine::Registration reload_;
    std::optional<double> onBackgroundBegin_;
    std::vector<engine::Registration> listening_;
};

Application& application();
