#pragma once

#include "engine/registration.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// A dormitory from inside: its rooms, who sleeps there and what that has brought, and room for more:
// openWindow(DialogId::dormitory, dormitory).
class DormView final : public DialogScreen {
 public:
    explicit DormView(engine::Panel& window);

    void asked(const std::any& extra1, const std::any&) override;

 private:
    void choose(int dormitory);
    void showContent();
    engine::NodePtr makeRoom(int room) const;
    void showSleeper(engine::Panel& bed, int number) const;
    void buy();

    engine::Panel& window_;
    Tabs tabs_;
    int dormitory_ = 0;
    engine::Registration listening_;
};
