#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/update/update.h"
#include "engine/node.h"
#include "framework/session.h"

namespace engine {
class Panel;
}

// What the player sees while the game looks for newer content: mostly nothing but the morning, for a moment.
class UpdateScene : public engine::Node {
 public:
    // `ended` puts another scene in its place.
    UpdateScene(Shell& shell, WebHosts hosts, std::function<void(const Update& update)> ended);

 protected:
    void entered() override;

 private:
    void showProgress(int percent);
    void showNotice(const std::string& json);
    void end();

    Shell& shell_;
    const std::function<void(const Update&)> ended_;
    // For the notices and the robot, which are made for game sessions.
    std::optional<GameSession> session_;
    Update update_;
    engine::Panel* controls_;
    bool updating_ = false;
};
