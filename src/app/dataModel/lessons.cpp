/*
 * Looks through the staff for courses, to tell whether a room is taken up by a lesson; isLessonOn
 * also shows the player a toast when it is.
 */
#include "app/dataModel/lessons.h"

#include <algorithm>

#include "app/app.h"
#include "app/dataModel/staff_roster.h"
#include "app/views/toast_tips.h"

namespace {

constexpr int wait_for_the_end = 676401;

}  // namespace

const MemberSkillRecord* studyOf(const std::string& member_id) {
    const auto* const member = StaffRoster::getInstance().find(member_id);
    if (!member) return nullptr;
    for (const auto& [room_type, skill] : member->skill_data) {
        // The first skill with a course decides.
        if (skill.course) return &skill;
    }
    return nullptr;
}

bool isLessonOn(const std::string& room_id) {
    // Nobody is in a hospital that is being rearranged, and everybody finds the way back.
    if (app().isModify) return false;
    const auto learns_here = [&](const auto& member) {
        const MemberSkillRecord* const study = studyOf(member.first);
        return study && study->course->room_id == room_id;
    };
    // A study request for this room counts as well as a course; the roster is searched only if the
    // request doesn't match.
    const bool is_on = app().record<StudyRequest>().reqStudy == room_id ||
                       std::ranges::any_of(StaffRoster::getInstance().getMembers(), learns_here);
    if (is_on) toast(wait_for_the_end);
    return is_on;
}
