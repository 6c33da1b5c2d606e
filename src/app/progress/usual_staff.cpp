#include "app/progress/usual_staff.h"

#include <variant>

#include "app/life/on_show.h"

namespace {

bool helpsOut(hospital::Id member) {
    const auto* const hospital = OnShow::getInstance().hospital();
    return hospital && hospital->people.find(member) && hospital->staff(member).helps_from;
}

}  // namespace

void UsualStaff::begin() {
    opened_ = OnShow::getInstance().opened.listen([this] {
        const auto* const hospital = OnShow::getInstance().hospital();
        regulars_ = {};
        new_.clear();
        since_ = hospital ? hospital->now : 0;
        cured_ = 0;
    });
    happened_ = OnShow::getInstance().happened.listen([this](const auto& happenings) {
        for (const hospital::Happening& one : happenings) {
            const auto* const step = std::get_if<hospital::StepDone>(&one);
            if (step && !helpsOut(step->staff)) {
                regulars_.worked(step->staff, step->room);
                new_.erase(step->staff);
            }
            if (const auto* const left = std::get_if<hospital::Left>(&one))
                cured_ += left->ending == hospital::cured;
        }
    });
}

void UsualStaff::moved(hospital::Id member, hospital::Id room) {
    regulars_.moved(member, room);
    new_.erase(member);
}

const UsualStaff::Worth* UsualStaff::worthOfNew(hospital::Id member) const {
    const auto worth = new_.find(member);
    return worth == new_.end() ? nullptr : &worth->second;
}

double UsualStaff::curesAnHour() const {
    constexpr double others_cure = 400, soon_known = 0.25;
    const auto* const hospital = OnShow::getInstance().hospital();
    const double hours =
        hospital ? static_cast<double>(hospital->now - since_) / static_cast<double>(hospital::seconds(3600))
                 : 0;
    return (cured_ + others_cure * soon_known) / (hours + soon_known);
}
