#pragma once

#include <string>
#include <vector>

#include "data/staff.h"
#include "engine/registration.h"
#include "engine/widgets/veil.h"

// The gear that only one kind of staff can wear: what it adds now and one level higher, and the way there.
// Without a member it is shown as it is at the top. It stands over the window that opens it.
class ExclusiveView final : public engine::Veil {
 public:
    explicit ExclusiveView(const EmployeeRow& kind, std::string member = "");

 private:
    int level() const;
    void refresh();
    void showCrystals(int price);
    void showAttribute(const char* row, int attribute, int per_level);
    void activate();
    void upgrade();
    void tellMissing(int crystals);
    // The server has answered: the gear has risen, or it hasn't.
    void answered();
    void flash();

    const EmployeeRow& kind_;
    const std::string member_;
    const ExclusiveGearRow& gear_;
    engine::Panel& window_;
    int shown_level_ = 0;
    std::vector<engine::Registration> listening_;
};
