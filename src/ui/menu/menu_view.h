#pragma once

#include <optional>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "ui/windows/tabs.h"

namespace engine {
class Panel;
}

// The menu that slides in from the left edge: who plays, and the ways to what has no button of its own around
// the map. Whenever a window opens, and when the player taps the map, it closes.
class MenuView : public SessionModule<MenuView> {
 public:
    // Once in a game session, when the hospital has settled.
    void begin();

    void showMenu(bool open, double seconds = 0.15);
    bool isOpen() const { return open_; }
    // The tab at the edge that opens it, or null.
    engine::Node* tabAtEdge() const;
    void hideShowBtn(bool visible);

 private:
    void listen();
    void toggle();
    void showMenuByType(int tab);
    void showTab();
    // The sign over it: whose hospital it is.
    void showSign();

    engine::Handle<engine::Panel> menu_;
    std::optional<Tabs> tabs_;
    int tab_ = 1;
    // Of the hospital, when its entries were made.
    int level_ = 0;
    bool open_ = false, wanted_ = true;
    std::vector<engine::Registration> listening_;
};
