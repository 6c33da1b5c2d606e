#pragma once

#include <string>

#include "app/scenes/channel_login.h"
#include "engine/node.h"
#include "net/interfaces/login_scene.h"

namespace engine {
class Panel;
}

// The first thing that a player sees: the hospital in the morning, a way to log in, the server, and a button
// to start. It shows what ChannelLogin and LoginData find out.
class LoginScene : public engine::Node, public interfaces::LoginScene {
 public:
    LoginScene();

    void startAnimation() override;
    void stopAnimation();
    void ToastTips(const std::string& text) override;
    void updateInfo(const interfaces::ServerEntry& server) override;
    void checkVersionFailed() override;

 protected:
    void entered() override;

 private:
    void bindButtons();
    void choose();
    void signedIn(const std::string& name);
    void showControls();
    void start();

    engine::Panel* controls_;
    ChannelLogin login_;
    engine::Handle<> robot_;
    bool signed_in_ = false;
    // The player wants to play, and no server is chosen yet.
    bool hurried_ = false;
};
