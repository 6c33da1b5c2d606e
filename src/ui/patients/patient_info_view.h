#pragma once

#include <string>
#include <vector>

#include "app/views/patient_views.h"
#include "app/views/second_tap.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "ui/patients/disease_facts.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/explanation.h"

// A patient whom the player has tapped: openWindow(DialogId::patient, patient_id). It follows what
// happens to the patient, and closes when that has left.
class PatientInfoView : public DialogScreen {
 public:
    explicit PatientInfoView(engine::Panel& window);

    void asked(const std::any& extra1, const std::any&) override;
    void closing() override;

 private:
    void bindButtons();
    void askToTransfer();
    void refresh();
    void showWho(const PatientInfo& patient);
    void showState(const PatientInfo& patient);
    void showWay(const PatientInfo& patient);
    void showRemedy(const PatientInfo& patient, const std::vector<CureStep>& steps);
    void showTraits(const PatientInfo& patient);
    void speak(int disease);

    engine::Panel& window_;
    std::string id_;
    PatientInfo shown_;
    SecondTap send_out_;
    // What the patient says, and what one of its traits or a room on its way means.
    engine::Handle<> speech_;
    Explanation explanation_;
    engine::Registration leaving_;
};
