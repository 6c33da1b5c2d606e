#pragma once

#include <any>
#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// Who has been in the hospital, and friends from the social network: a tap visits them.
class FriendsView : public DialogScreen {
 public:
    explicit FriendsView(engine::Panel& window);

 private:
    enum class Page { guests = 1, friends };

    void show(Page page);
    void showGuests();
    void showFriends();
    // What there is to say when nobody is there; 0 for nothing.
    void finish(int nobody);

    engine::Panel& window_;
    Tabs tabs_;
    Page page_ = Page::guests;
    bool knows_guests_ = false;
    std::vector<engine::Registration> listening_;
};
