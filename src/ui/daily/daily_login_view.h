#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/widgets/button.h"
#include "ui/windows/dialog_screen.h"

// The calendar: thirty presents, those that wait shining, and when the next one comes.
class DailyLoginView final : public DialogScreen {
 public:
    explicit DailyLoginView(engine::Panel& window);

 private:
    void show();
    void showNext();
    void countDown();
    engine::NodePtr makeDay(int day) const;
    void take(int day) const;
    void tapped(int day) const;

    engine::Panel& window_;
    engine::Registration changed_;
};
