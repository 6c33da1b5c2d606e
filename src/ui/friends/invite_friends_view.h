#pragma once

#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "shell/shell.h"
#include "ui/windows/dialog_screen.h"

// Invites friends from the social network to the game.
class InviteFriendsView : public DialogScreen {
 public:
    explicit InviteFriendsView(engine::Panel& window);

 private:
    void showFriends();
    std::vector<Shell::Friend> chosen() const;

    engine::Panel& window_;
    engine::Registration came_;
};
