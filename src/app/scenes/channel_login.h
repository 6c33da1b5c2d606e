#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "shell/shell.h"

// Logs the player in, in the way of the shop that the game came from, and fills in who plays: app().account
// and what belongs to it.
class ChannelLogin {
 public:
    // What the login scene is told.
    struct Screen {
        // The hospitals of this account can be looked for; `name` is empty for a guest.
        std::function<void(const std::string& name)> signed_in;
        // Nobody is logged in: the player may choose how to be.
        std::function<void()> choice;
    };

    explicit ChannelLogin(Screen screen);

    // The first login of this start: whoever played last comes in without being asked.
    void begin();
    void loginGuest();
    void loginChannel(Shell::With app = Shell::With::WeChat);
    void logOut();

 private:
    void beginOfficial();
    void beginStore();
    void beginAggregator();

    void onWeChatLogin(const std::string& text);
    void onStoreSdkLogin(const std::string& text);

    const Screen screen_;
    std::vector<engine::Registration> listening_;
};

// The shop "quicksdk" lets players change their account at any time, also while a hospital is on show: then
// the game reloads with the other one. So it is listened to for as long as the game runs.
class AggregatorAccount {
 public:
    AggregatorAccount();

    // For the login scene: somebody has logged in, or out.
    engine::Signal<bool> changed;

 private:
    void onAggregatorLogin(const std::string& text);
    void onAggregatorSwitch(const std::string& text);
    void onAggregatorLogout();

    std::vector<engine::Registration> listening_;
};

// The name of a shop by its number in the texts of "quicksdk".
std::string shopName(const std::string& code);
