#pragma once

#include <string>
#include <vector>

#include "app/facilities/safes.h"
#include "engine/registration.h"
#include "ui/windows/card_price.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The pages of the window; the window opens at the one that it is asked for.
enum class SafeTab { info = 1, upgrade, record };

// The window of the donation box, and that of the experience cabinet: what is in it, what the next level
// brings and takes, and who else has taken something.
class SafeView final : public DialogScreen {
 public:
    SafeView(engine::Panel& window, Safe safe);

    void asked(const std::any& tab, const std::any& extra2) override;

 private:
    void open(SafeTab tab);
    void show();
    void showInfo();
    void showUpgrade();
    void showRecords(const std::vector<Safes::CollectionRecord>& records);
    void act();

    engine::Panel& window_;
    const Safe safe_;
    SafeTab tab_ = SafeTab::info;
    Tabs tabs_;
    CardPrice cards_;
    std::vector<engine::Registration> listening_;
};
