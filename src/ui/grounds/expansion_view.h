#pragma once

#include <map>

#include "app/views/second_tap.h"
#include "data/expansions.h"
#include "engine/registration.h"
#include "engine/widgets/button.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The expansion store: scenes for the whole hospital, special visitors, a pet and boxes. What the server
// answers, ExpansionMgr carries out.
class ExpansionView final : public DialogScreen {
 public:
    explicit ExpansionView(engine::Panel& window);

    // The tab to open, from 1.
    void asked(const std::any& extra1, const std::any& extra2) override;
    void showType(int tab);

 private:
    engine::NodePtr makeCard(const char* pattern, const ExpansionRow& expansion);

    void buy(const ExpansionRow& expansion);
    // For the points of an event that are missing.
    void offerGems(const ExpansionRow& expansion, int missing);

    engine::Panel& window_;
    Tabs tabs_;
    int tab_ = 1;
    // For each thing on the shelves.
    std::map<int, SecondTap> second_taps_;
};
