#pragma once

#include <array>
#include <vector>

#include "app/views/second_tap.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// Three emergencies to choose from: openWindow(DialogId::EMERGENCY). One that was taken on before costs
// something the next time, and so do three others.
class EmergencyChallengeView final : public DialogScreen {
 public:
    explicit EmergencyChallengeView(engine::Panel& window);

 private:
    struct Batch {
        int kind = 0;
        int taken = 0;  // how often
    };

    void get_urgent_help_resp(const Value& message);
    void use_gem_resp(const Value& message);
    void deal(const std::vector<int>& kinds);
    void show();
    void showTickets();
    void accept(int place);
    void refresh();

    engine::Panel& window_;
    std::array<Batch, 3> batches_;
    SecondTap second_tap_;
    engine::Registration listening_;
};
