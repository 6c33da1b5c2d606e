#pragma once

#include "ui/windows/dialog_screen.h"

// How it went for a patient who is on the way out: openWindow(DialogId::LEAVEPATIENT, LeavingPatient{...}).
// Who leaves uncured tells what would have helped.
class LeavePatientView : public DialogScreen {
 public:
    explicit LeavePatientView(engine::Panel& window) : window_(window) {}

    void asked(const std::any& extra1, const std::any&) override;

 private:
    engine::Panel& window_;
};
