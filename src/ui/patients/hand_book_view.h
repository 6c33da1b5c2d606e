#pragma once

#include <vector>

#include "ui/windows/dialog_screen.h"

struct vexa_table_patient;

// All diseases on pages, in the order in which a hospital meets them: openWindow(DialogId::HANDBOOK), or with
// the id of a disease to open that one at once.
class HandBookView : public DialogScreen {
 public:
    explicit HandBookView(engine::Panel& window);

    void asked(const std::any& extra1, const std::any&) override;

 private:
    void loadPatient();
    void createPageView();
    void goToPage(int disease);
    // One disease, above the others.
    void showDetail(const vexa_table_patient& patient);

    engine::Panel& window_;
    // One kind of patient for each disease.
    std::vector<const vexa_table_patient*> cards_;
};
