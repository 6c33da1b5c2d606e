/*
 * Learns from the steps of care that are done who works in which room, and holds what newcomers
 * would bring until they work or are placed. begin() sets up both listeners; whatever was gathered
 * before a hospital opens is dropped then.
 */
#include "app/progress/usual_staff.h"

#include <variant>

#include "app/life/on_show.h"

namespace {

bool helpsOut(hospital::Id member) {
    const auto* const hospital = OnShow::getInstance().hospital();
    // The order matters: staff() is asked only about somebody whom find() has found.
    return hospital && hospital->people.find(member) && hospital->staff(member).helps_from;
}

}  // namespace

void UsualStaff::begin() {
    opened_ = OnShow::getInstance().opened.listen([this] {
        regulars_ = {};
        new_.clear();
    });
    happened_ = OnShow::getInstance().happened.listen([this](const auto& happenings) {
        for (const hospital::Happening& one : happenings) {
            const auto* const step = std::get_if<hospital::StepDone>(&one);
            // Somebody helping out doesn't count, or they would pass for a regular of that room.
            if (step && !helpsOut(step->staff)) {
                regulars_.worked(step->staff, step->room);
                new_.erase(step->staff);
            }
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
