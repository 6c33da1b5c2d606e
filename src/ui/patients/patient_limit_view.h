#pragma once

#include <memory>

#include "engine/registration.h"
#include "ui/patients/more_patients_panel.h"
#include "ui/windows/dialog_screen.h"

// How many patients may still come today, and how the day has gone: openWindow(DialogId::patient_limit). From
// here the player gets more.
class PatientLimitView final : public DialogScreen {
 public:
    explicit PatientLimitView(engine::Panel& window);

 private:
    void refreshUi();
    void countDown();

    engine::Panel& window_;
    std::unique_ptr<MorePatientsPanel> offers_;
    engine::Registration listening_;
};
