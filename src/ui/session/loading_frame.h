#pragma once

#include <cstdint>
#include <string>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "framework/value.h"

namespace engine {
class Panel;
}

// What the player reads when the server refuses a login. Whoever runs it may have written why.
std::string whyRefused(const Value& answer);
// The number of the player who has logged in, or nothing. The device remembers much under it, for good.
std::string whoLoggedIn(const Value& answer);

// From the connection to the running hospital: logs the player in, then carries out the loading, a step a
// frame, behind a screen that shows how far it is. What the steps do stands in loading_steps.cpp.
class LoadingFrame : public SessionModule<LoadingFrame> {
 public:
    // The loading screen, and whoever hears the server's answer to the login.
    void begin(engine::Node& layer);
    // The server takes this game: phones log in with the account that the login screen found.
    void networkConnected();
    // The login was accepted, with this answer.
    void startProcess(const Value& login);

    // The hospital runs.
    bool isOver() const { return step_ >= last_step; }

 private:
    static constexpr int last_step = 100;

    void onLogin(const Value& answer);
    void refuse(const Value& answer);
    void onUpdate();
    void finish();
    void showProgress();
    void expectAnswer();

    engine::Handle<> layer_;
    engine::Handle<engine::Panel> screen_;
    int step_ = 1;
    // How often the player has founded this hospital.
    std::int64_t begun_ = 0;
    engine::Registration answer_, ticking_, patience_;
};
