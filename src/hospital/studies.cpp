/*
 * Turns a length of study into the moment at which it ends, so that nothing has to count down, and
 * reports a desk lamp only when it changes.
 */
#include "hospital/studies.h"

namespace hospital {

void learn(Hospital& hospital, Id member, int room_type, Step left) {
    const Person* const person = hospital.people.find(member);
    if (!person) return;
    Staff& staff = hospital.staff(member);
    staff.studies = room_type;
    // With 0 left this is the present moment, which isLearning already takes as done.
    staff.learned_at = room_type ? hospital.now + left : never;
    lightDesk(hospital, *person, isLearning(hospital, *person));
}

bool isLearning(const Hospital& hospital, const Person& member) {
    if (member.doing != Doing::studying) return false;
    const Staff& staff = hospital.staff(member.id);
    return staff.studies && staff.learned_at > hospital.now;
}

void lightDesk(Hospital& hospital, const Person& member, bool on) {
    bool& is_lit = hospital.staff(member.id).desk_lit;
    if (is_lit == on) return;
    is_lit = on;
    hospital.tell(DeviceRuns{member.room, member.place, on});
}

}  // namespace hospital
