#pragma once

#include <vector>

#include "data/staff.h"
#include "ui/windows/dialog_screen.h"

// The officers whom gems can hire, each of them once: a row of faces, and everything about the chosen one.
class OfficerView final : public DialogScreen {
 public:
    explicit OfficerView(engine::Panel& window);

 private:
    void createIcon();
    void select(const EmployeeRow& officer);
    void showInfo();
    void showSkill();
    void buy();

    engine::Panel& window_;
    std::vector<const EmployeeRow*> officers_;
    const EmployeeRow* chosen_ = nullptr;
};
