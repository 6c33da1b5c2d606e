#pragma once

#include "ui/windows/dialog_screen.h"

// What a sign over somebody's head means and what helps against it, by the id of the status:
// openWindow(DialogId::guide, 800).
class GuideTipsView : public DialogScreen {
 public:
    explicit GuideTipsView(engine::Panel& window);

    void asked(const std::any& extra1, const std::any&) override;

 private:
    void go() const;

    engine::Panel& window_;
    int sign_ = 0;
};
