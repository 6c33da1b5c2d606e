#pragma once

#include <vector>

#include "engine/engine.h"
#include "engine/registration.h"
#include "engine/touch.h"
#include "engine/widgets/scroll.h"
#include "ui/rooms/build_card.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// Takes a new room of this type in hand. Where it treats nobody yet, the player hears what it needs.
void buildRoom(int type);

// The build menu: a row of cards in five tabs. A tap on a card, or a card pulled up out of the row, takes the
// thing in hand; whatever is missing for it is asked for first.
class BuildMenu final : public DialogScreen {
 public:
    explicit BuildMenu(engine::Panel& window);

    // Which tab to show: a number, from 1; and the room there that the player was sent for, if any.
    void asked(const std::any& tab, const std::any& room_type) override;

    // The card of a room in the tab that is open, or null; and the tab where it is.
    engine::Node* card(int room_type) const;
    engine::Node& tabOf(int room_type) const;

 private:
    BuildTab firstTab();
    void fitScreen();
    void choose(BuildTab tab);
    void chooseSort(int sort);
    void fill(const std::vector<int>& ids);
    void countNew();
    void showBest();
    void pick(int place);
    void pickUp(int place, const engine::Touch& touch);

    engine::Panel& window_;
    Tabs tabs_, sorts_;
    engine::UIPageView& strip_;
    struct Memory {
        BuildTab tab = BuildTab::diagnosis;
        // The level that opened what the player was last led to.
        int led_at = 0;
    };
    Memory& last_ = remembered<Memory>();
    // What lies at each place of the strip.
    std::vector<int> ids_;
    engine::Registration new_types_, found_;
};
