#include "app/progress/usual_staff.h"

#include <variant>

#include "app/life/on_show.h"

void UsualStaff::begin() {
    opened_ = OnShow::getInstance().opened.listen([this] { regulars_ = {}; });
    happened_ = OnShow::getInstance().happened.listen([this](const auto& happenings) {
        for (const hospital::Happening& one : happenings) {
            if (const auto* const step = std::get_if<hospital::StepDone>(&one))
                regulars_.worked(step->staff, step->room);
        }
    });
}
