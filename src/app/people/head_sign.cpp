/*
 * Works out what hangs over a head from the state of the hospital, without drawing anything.
 * signsOf goes from the strongest reason to the weakest: being held, being saved, then the needs
 * of a patient or of staff, where an early return makes one sign stand alone and the rest add up
 * in order. SignCycle takes such a list at each call and picks the one sign to show, remembering
 * the last list and when it last switched. progressOf stands apart and turns the times of a
 * person's task into percent.
 */
#include "app/people/head_sign.h"

#include <algorithm>

#include "data/characters.h"
#include "data/life_rules.h"
#include "data/rooms.h"
#include "data/staff.h"
#include "hospital/needs.h"
#include "hospital/outcome.h"

namespace {

using hospital::Doing;
using hospital::Event;
using hospital::Hold;
using hospital::Hospital;
using hospital::Patient;
using hospital::Person;
using hospital::Staff;

// Whether the table of statuses says so of a value.
void addWhen(HeadSigns& signs, int sign, int value) {
    // Both bounds belong to the range, and a sign without a line in the table is never added here.
    const auto* const bounds = StatusRow::get(sign);
    if (bounds && value >= bounds->min_data && value <= bounds->max_data) signs.add(sign);
}

// 0 stands for no sign, which works because the signs are numbered from 1.
int signOf(Hold why) {
    switch (why) {
        case Hold::slipped:
            return sign::slipped;
        case Hold::scared:
            return sign::scared;
        case Hold::death:
            return sign::hunted;
        default:
            return 0;
    }
}

// Who came for a special reason shows that alone.
int signOf(Event event) {
    switch (event) {
        case Event::emergency:
            return sign::emergency;
        case Event::union_quest:
            return sign::union_quest;
        case Event::transferred:
            return sign::transferred;
        default:
            return 0;
    }
}

// There is no room for what it needs next.
bool isForgotten(const Hospital& hospital, const Person& person) {
    constexpr hospital::Step patience = hospital::seconds(5);
    // Counted from the end of its last walk, so somebody who has just arrived doesn't complain
    // yet.
    return person.doing == Doing::free && !person.walker.moving &&
           hospital.now - person.walker.arrives > patience;
}

// It goes on somewhere else: nothing has been decided here.
bool isHandedOver(const Patient& patient) {
    return patient.event == Event::transferred && patient.log_data == LeaveReason::none;
}

bool isDrinking(const Hospital& hospital, const Person& person) {
    const hospital::Device* const device =
        person.doing == Doing::at_device ? hospital.devices.find(person.target) : nullptr;
    return device && device->kind == DeviceKind::drinks;
}

// The order of the returns is the ranking: a cured patient who is leaving still shows that it is
// cured. Below them signs add up to seven at most, within the eight that HeadSigns holds.
void addNeeds(HeadSigns& signs, const Hospital& hospital, const Person& person, bool calls) {
    const Patient& patient = hospital.patient(person.id);
    if (person.doing == Doing::dying) return signs.add(sign::dead);
    if (patient.cured) return signs.add(sign::cured);
    if (person.doing == Doing::leaving) {
        // A mood used up outranks the transfer, as it does below for a patient who came for a
        // special reason.
        return signs.add(patient.needs.mood <= 0 ? sign::furious
                         : isHandedOver(patient) ? sign::transferred
                                                 : sign::untreated);
    }
    if (patient.possessed) return signs.add(sign::possessed);
    if (const int event = signOf(patient.event))
        return signs.add(patient.needs.mood > 0 ? event : sign::furious);
    if (isNearDeath(hospital, patient)) return signs.add(sign::near_death);
    if (isDrinking(hospital, person)) signs.add(sign::drinks);
    addWhen(signs, sign::cold, patient.needs.warmth);
    addWhen(signs, sign::thirsty, patient.needs.drink);
    addWhen(signs, sign::angry, patient.needs.mood);
    addWhen(signs, sign::furious, patient.needs.mood);
    if (calls) signs.add(sign::phone);
    if (patient.needs_toilet) signs.add(sign::toilet);
    // Has to stay last: it shows only when nothing above had anything to say.
    if (signs.empty() && isForgotten(hospital, person)) signs.add(sign::waiting);
}

void addNeeds(HeadSigns& signs, const Staff& staff, const Hospital& hospital, const Person& person) {
    if (person.doing == Doing::leaving) return signs.add(sign::dismissed);
    if (staff.no_work_until > hospital.now) return signs.add(sign::suspended);
    addWhen(signs, sign::sleepy, staff.hp);
    addWhen(signs, sign::tired, staff.hp);
    // Staff without a kind don't count as officers, so they can show that they resign.
    const bool officer = staff.kind && staff.kind->isOfficer();
    if (!officer && (staff.wants_raise || staff.morale <= unhappy_morale)) signs.add(sign::resigns);
    addWhen(signs, sign::staff_angry, staff.morale);
}

}  // namespace

HeadSigns signsOf(const Hospital& hospital, const Person& person, bool calls) {
    HeadSigns signs;
    if (person.isHeld()) {
        // Somebody held for another reason, such as a coffin, gets an empty list: the usual needs
        // stay hidden too.
        if (const int held = signOf(person.held.why)) signs.add(held);
        return signs;
    }
    const hospital::Room* const room = hospital.rooms.find(person.room);
    // One who is being saved needs no other help.
    if (room && room->type == care_room && person.doing == Doing::in_care) return signs;
    if (person.isPatient())
        addNeeds(signs, hospital, person, calls);
    else
        addNeeds(signs, hospital.staff(person.id), hospital, person);
    return signs;
}

bool isUrgent(int sign) {
    constexpr int urgent[] = {sign::near_death, sign::phone, sign::possessed, sign::emergency};
    return std::ranges::count(urgent, sign) > 0;
}

HeadSigns urgentOf(const HeadSigns& signs) {
    HeadSigns found;
    for (const int one : signs) {
        if (isUrgent(one)) found.add(one);
    }
    return found;
}

const int* SignCycle::newestOf(const HeadSigns& signs) const {
    // Of several new signs the last one wins: after {800}, the list {800, 801, 805} gives 805. If
    // signs have only gone, it falls back to the first.
    const int* newest = signs.begin();
    for (const int* sign = signs.begin(); sign != signs.end(); ++sign) {
        if (std::ranges::find(signs_, *sign) == signs_.end()) newest = sign;
    }
    return newest;
}

int SignCycle::next(const HeadSigns& signs, hospital::Step now) {
    if (signs != signs_) {
        // newestOf compares with signs_, so it has to run before the new list replaces the old
        // one. The index is set anew as well, since the old one may lie beyond a shorter list.
        shown_ = newestOf(signs) - signs.begin();
        signs_ = signs;
        since_ = now;
    } else if (now - since_ >= hospital::seconds(5)) {
        // Goes round: with three signs the index runs 0, 1, 2 and 0 again.
        shown_ = signs_.begin() + shown_ + 1 == signs_.end() ? 0 : shown_ + 1;
        since_ = now;
    }
    return signs_.empty() ? 0 : signs_.begin()[shown_];
}

std::optional<float> progressOf(const Hospital& hospital, const Person& person) {
    if (person.held.why == Hold::coffin) {
        constexpr auto whole = static_cast<float>(hospital::seconds(hospital::coffin_seconds));
        // Counts from the time left, against the full length of a coffin: with a quarter of it
        // left the bar is at 75.
        return std::clamp(100 - 100 * static_cast<float>(person.held.until - hospital.now) / whole, 0.f,
                          100.f);
    }
    const bool counts = person.doing == Doing::in_care || person.doing == Doing::cleaning;
    // No bar without an end, and none for a span of zero or less, which would otherwise be divided
    // by.
    if (!counts || person.until == hospital::never || person.until <= person.since) return std::nullopt;
    const auto whole = static_cast<float>(person.until - person.since);
    // From step 100 to 300, step 150 gives 25 percent; past the end it stays at 100.
    return std::clamp(100 * static_cast<float>(hospital.now - person.since) / whole, 0.f, 100.f);
}
