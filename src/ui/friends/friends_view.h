#pragma once

#include <optional>
#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// Who has been in the hospital, and friends from the social network: a tap visits them, and whoever comes
// back finds the next one beside them.
class FriendsView : public DialogScreen {
 public:
    explicit FriendsView(engine::Panel& window);
    void closing() override;

 private:
    enum class Page { guests = 1, friends };

    void show(Page page);
    void showGuests();
    void showFriends();
    // What there is to say when nobody is there; 0 for nothing.
    void finish(int nobody);
    // As far as neither guests nor words hide it.
    void showStreet();

    engine::Panel& window_;
    Tabs tabs_;
    struct Memory {
        Page page = Page::guests;
        engine::Point scrolled{};
    };
    Memory& last_ = remembered<Memory>();
    // Where the row is to begin, once there is one.
    std::optional<engine::Point> begins_ = last_.scrolled;
    bool knows_guests_ = false;
    std::vector<engine::Registration> listening_;
};
