#pragma once

#include <cstdint>

#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// What is better for everybody at the moment, and for how long: the activity that was asked for, or the
// newest.
class ActivesView final : public DialogScreen {
 public:
    explicit ActivesView(engine::Panel& window);
    void asked(const std::any& activity, const std::any&) override;

 private:
    void show(int activity);
    void showTime();

    engine::Panel& window_;
    std::int64_t ends_ = 0;
};
