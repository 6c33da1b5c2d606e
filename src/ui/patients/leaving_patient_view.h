#pragma once

#include "ui/windows/dialog_screen.h"

// How it went for a patient who is on the way out: openWindow(DialogId::leaving_patients,
// LeavingPatient{...}). Who leaves uncured tells what would have helped.
class LeavingPatientView : public DialogScreen {
 public:
    explicit LeavingPatientView(engine::Panel& window) : window_(window) {}

    void asked(const std::any& extra1, const std::any&) override;

 private:
    engine::Panel& window_;
};
