#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// The first page of the books: name, level, medal, and ten figures. It follows the hospital.
class HospitalInfoPage final : public DialogScreen {
 public:
    explicit HospitalInfoPage(engine::Panel& page);

 private:
    void showHospital();
    void showFigures();
    void showBill();

    engine::Panel& page_;
    engine::Registration changed_, bill_told_;
    int billed_at_ = 0;  // the level for which the bill was asked
};
