#pragma once

#include <map>
#include <vector>

#include "app/contests/emergency_outlook.h"
#include "app/views/second_tap.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// Three emergencies to choose from: openWindow(DialogId::emergency). One that was taken on before costs
// something the next time, and so do three others.
class EmergencyChallengeView final : public DialogScreen {
 public:
    explicit EmergencyChallengeView(engine::Panel& window);

 private:
    void onUseGem(const Value& message);
    void show();
    void showTickets();
    void lookAhead();
    void showOutlook(engine::Panel& card, int kind) const;
    void accept(int place);
    void refresh();

    engine::Panel& window_;
    SecondTap second_tap_;
    std::map<int, EmergencyOutlook::Expected> expected_;  // by the kind of patients
    std::vector<engine::Registration> listening_;
};
