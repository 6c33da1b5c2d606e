#pragma once

#include <string>
#include <vector>

#include "app/things/belongings.h"
#include "app/views/second_tap.h"
#include "engine/registration.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

namespace engine {
class PageView;
}

// What the player has, on three tabs: what each thing is for, and what can be done with it. Of many pages,
// only those around the one on show are filled.
class Bag final : public DialogScreen {
 public:
    explicit Bag(engine::Panel& window);
    // With an item, the bag opens where that lies.
    void asked(const std::any& item, const std::any& extra2) override;

 private:
    void showTab(int tab);
    void refresh();
    void turned(int page);
    void fill(int page);
    void select(int place);
    void showChosen();
    void mark(int place, bool chosen);
    void showDetails(const BagItem& item);

    void sell();
    void use();

    engine::Panel& window_;
    engine::PageView& pages_;
    Tabs tabs_;
    int tab_ = 1;
    std::vector<BagItem> items_;
    static constexpr int none = -1;
    int chosen_ = none;
    SecondTap second_tap_;
    std::vector<engine::Registration> listening_;
    engine::Registration refreshing_, filling_;
};
