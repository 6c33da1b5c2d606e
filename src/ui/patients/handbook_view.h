#pragma once

#include <vector>

#include "ui/windows/dialog_screen.h"

struct PatientRow;

// All diseases on pages, in the order in which a hospital meets them: openWindow(DialogId::handbook), or with
// the id of a disease to open that one at once.
class HandbookView : public DialogScreen {
 public:
    explicit HandbookView(engine::Panel& window);

    void asked(const std::any& extra1, const std::any&) override;

 private:
    void loadPatient();
    void createPageView();
    void goToPage(int disease);

    engine::Panel& window_;
    // One kind of patient for each disease.
    std::vector<const PatientRow*> cards_;
};
