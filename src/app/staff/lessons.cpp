/*
 * Answers whether a room is taken up by a lesson, and shows whose course there has ended. It is
 * worked out afresh at each call from the roster's skill data and the pending StudyRequest.
 * isLessonOn asks isStudiedIn first, so that while the hospital is being rearranged no message or
 * window comes up.
 */
#include "app/staff/lessons.h"

#include <algorithm>

#include "app/app.h"
#include "app/staff/staff_roster.h"
#include "app/views/staff_views.h"
#include "app/views/toast_tips.h"
#include "net/interfaces.h"

namespace {

constexpr int wait_for_the_end = 676401;

// What the member learns in that room, or null.
const MemberSkillRecord::Course* courseIn(const std::string& room_id, const std::string& member_id) {
    const MemberSkillRecord* const study = studyOf(member_id);
    return study && study->course->room_id == room_id ? &*study->course : nullptr;
}

}  // namespace

const MemberSkillRecord* studyOf(const std::string& member_id) {
    const auto* const member = StaffRoster::getInstance().find(member_id);
    if (!member) return nullptr;
    for (const auto& [room_type, skill] : member->skill_data) {
        if (skill.course) return &skill;
    }
    return nullptr;
}

bool isStudiedIn(const std::string& room_id) {
    // Nobody is in a hospital that is being rearranged, and everybody finds the way back.
    if (app().isModify) return false;
    // The request counts as well, so that the room is already taken before the server has
    // answered.
    return app().record<StudyRequest>().reqStudy == room_id ||
           std::ranges::any_of(StaffRoster::getInstance().getMembers(), [&](const auto& member) {
               return courseIn(room_id, member.first) != nullptr;
           });
}

bool isLessonOn(const std::string& room_id) {
    const bool is_on = isStudiedIn(room_id);
    // Also comes while there is only a request, as showGraduate finds no course then.
    if (is_on && !showGraduate(room_id)) toast(wait_for_the_end);
    return is_on;
}

bool showGraduate(const std::string& room_id) {
    auto* const staff = Services::get<StaffActions>();
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers()) {
        const auto* const course = courseIn(room_id, id);
        // A course has ended when nothing is left of it. The first such member is shown, and the
        // search stops there.
        if (!staff || !course || course->left() > 0) continue;
        staff->showMemberInfo(id);
        return true;
    }
    return false;
}
