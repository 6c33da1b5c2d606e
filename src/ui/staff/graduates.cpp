/*
 * Looks once a second for staff whose course has run out and has each of them announced. told_
 * holds the ids already announced; an id leaves it as soon as no finished course is found, so the
 * member's next course is announced again.
 */
#include "ui/staff/graduates.h"

#include "app/app.h"
#include "app/people/study_book.h"
#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "app/views/attention.h"
#include "data/lang.h"
#include "engine/scheduler.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/news_plate.h"

namespace {

bool hasFinished(const std::string& member) {
    const MemberSkillRecord* const study = studyOf(member);
    return study && study->course->left() <= 0;
}

// During a visit, nobody knows.
bool mayHaveFinished(const std::string& member) {
    // A member who isn't in the roster counts as possibly finished, so the notice isn't dropped
    // just because the roster can't answer.
    return !StaffRoster::getInstance().find(member) || hasFinished(member);
}

engine::Node* tellOfGraduate(const std::string& member) {
    constexpr int course_over = 609136;
    const RosterMember* const who = StaffRoster::getInstance().find(member);
    // The notice may be made later than it was asked for, so the member is looked up again.
    if (!who) return nullptr;
    return tellOfNew(portraitOf(*who), who->name(), getlang(course_over),
                     [member] { StudyBook::tapped(member); });
}

}  // namespace

Graduates::Graduates() {
    looking_ = engine::scheduler().every(1, [this] { look(); });
}

void Graduates::look() {
    // Outside the own city told_ stays untouched, so coming home doesn't announce the same course
    // twice.
    if (!app().isMyCity) return;
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers()) {
        if (!hasFinished(id)) {
            told_.erase(id);
        } else if (told_.insert(id).second) {
            // insert reports true only for a new id; without that, each look would ask for the
            // same notice again. Both functions copy the id, since they are called after the loop
            // has moved on.
            Attention::getInstance().tellWhile([id = id] { return mayHaveFinished(id); }, News::function,
                                               [id = id] { return tellOfGraduate(id); });
        }
    }
}
