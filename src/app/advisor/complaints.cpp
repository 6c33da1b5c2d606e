/*
 * Turns the state of a hospital and the happenings in it into messages for the player.
 * Advisor::look calls obstaclesIn and conditionsIn once a second: the first finds what holds
 * patients up right now, the second takes stock of general conditions at fixed intervals.
 * Happenings go through wordsAbout, and a patient who left in a bad mood goes on to remedyFor,
 * which names what would have kept them. isStillAskedFor later tests a message against the
 * hospital as it has become, so its conditions have to fit those under which the message was made.
 * Nothing is remembered between calls; how long something lasts and when it was last said is kept
 * by Advisor.
 */
#include "app/advisor/complaints.h"

#include <algorithm>
#include <functional>
#include <map>
#include <utility>

#include "app/advisor/talk.h"
#include "app/progress/usual_staff.h"
#include "data/care_rules.h"
#include "data/characters.h"
#include "data/devices.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "data/workplaces.h"
#include "hospital/care.h"
#include "hospital/sources.h"
#include "hospital/staffing.h"

using namespace hospital;

namespace {

// The limit itself counts differently in conditionsIn: a patient's need at exactly 20 is already
// too low, while staff with exactly 20 are still well enough.
constexpr int low = 20;  // of a hundred: energy, morale, warmth and water
constexpr int excrement = 0;

// A talk without a row in the table gets one shared empty row, so callers can read its limits
// without testing for null. It is static because a reference to it is handed out.
const AdviceRow& row(int talk) {
    static const AdviceRow none{};
    const auto* const found = AdviceRow::get(talk);
    return found ? *found : none;
}

// Both ends belong to the range.
bool isWithin(int number, int talk) {
    return number >= row(talk).min_data && number <= row(talk).max_data;
}

// There is no number of them beyond which nobody would mind any more.
bool isEnoughFor(int talk, int number) {
    return number >= row(talk).min_data;
}

// Whoever is already going is left out before the test runs, so every number made here leaves them
// out too: a cleaner on the way out no longer counts as a cleaner, and a leaving employee has
// already made room for a new one.
template <class Test>
int countPeople(const Hospital& hospital, Test test) {
    int count = 0;
    for (const Person& person : hospital.people) count += !person.isGoing() && test(person);
    return count;
}

// The state of the room plays no part: one that is closed for an upgrade counts as well, so nobody
// is told to build a second one meanwhile.
bool hasRoom(const Hospital& hospital, int type) {
    bool found = false;
    for (const Room& room : hospital.rooms) found = found || room.type == type;
    return found;
}

// One that is being upgraded will help soon.
bool isAnyClosed(const Hospital& hospital, int room_type) {
    bool found = false;
    for (const Room& room : hospital.rooms) found = found || (room.type == room_type && !room.isAvailable());
    return found;
}

// Nobody is told to buy what the shop doesn't have yet.
bool isOnSale(const Hospital& hospital, DeviceKind kind) {
    constexpr int devices = 4;
    // A kind can have several rows; one that is unlocked at the present level is enough.
    return std::ranges::any_of(DeviceRow::all(), [&](const DeviceRow& row) {
        return row.tp == devices && row.kind() == kind && row.unlock_lv <= hospital.conditions.level;
    });
}

// Nobody is told to build what can't be built yet, stands already or is about to open.
bool couldBuild(const Hospital& hospital, int room_type, const OnTheWay& on_the_way) {
    const auto* const type = RoomTypeRow::get(room_type);
    // A room that lies in storage isn't ruled out here. Callers look at on_the_way.stored
    // themselves, because such a room calls for other words.
    return type && hospital.conditions.level >= type->unlock_lv && !hasRoom(hospital, room_type) &&
           !on_the_way.rooms.contains(room_type);
}

// Nobody is told to hire where no more may work.
bool couldHire(const Hospital& hospital) {
    // A level without a row sets no limit. Otherwise the limit itself is full: with max_staff at
    // 10, a tenth employee may be hired but no eleventh.
    const auto* const limits = PatientFlowRow::of(hospital.conditions.level);
    return !limits ||
           countPeople(hospital, [](const Person& person) { return person.isStaff(); }) < limits->max_staff;
}

// Nobody is told to hire for a room while somebody has nothing to do who could work there.
bool lacksStaff(const Hospital& hospital, const Room& room) {
    // One member is enough for a room to count as staffed, and a room without a profession needs
    // nobody.
    return room.isAvailable() && room.profession && room.memberIds.empty() &&
           !anyoneHasTimeFor(hospital, room);
}

bool anyLacksStaff(const Hospital& hospital, int room_type) {
    for (const Room& room : hospital.rooms) {
        if (room.type == room_type && lacksStaff(hospital, room)) return true;
    }
    return false;
}

// Nobody has ever worked in one of them, and nobody has time to begin.
bool isAnyUnstaffed(const Hospital& hospital, int room_type) {
    const auto& regulars = UsualStaff::getInstance().regulars();
    for (const Room& room : hospital.rooms) {
        // A room with a regular is passed over even while nobody is in it. That makes this
        // stricter than anyLacksStaff, which looks only at the present moment.
        if (room.type == room_type && !regulars.in(hospital, room) && lacksStaff(hospital, room)) return true;
    }
    return false;
}

// It could be treated, but finds no place before the room.
bool waitsOutsideOfLines(const Hospital& hospital, const Person& person) {
    // The test for a patient has to stay first, since the later ones look up the patient's record
    // by this id. Sleepers are left out: they wait for no place.
    return person.isPatient() && person.doing == Doing::free && !person.room &&
           person.held.why != Hold::asleep && neededRoom(hospital.patient(person.id)) &&
           lackOf(hospital, person) == Lack::nothing;
}

// More patients would only make it longer.
bool isAnyLineLong(const Hospital& hospital) {
    // Two patients in one line already make it long here. That is far less than longestLine asks
    // for, because this only decides whether the hospital could take more patients.
    constexpr std::size_t short_line = 1;
    for (const Room& room : hospital.rooms) {
        if (room.patients_in_line.size() > short_line) return true;
    }
    return isEnoughFor(talk::long_line, countPeople(hospital, [&](const Person& person) {
                           return waitsOutsideOfLines(hospital, person);
                       }));
}

// Whoever has never let more patients in doesn't know that it can be done. But idle staff is no help where a
// line forms before somebody else's room.
bool hasTimeForMore(const Hospital& hospital) {
    if (isAnyLineLong(hospital)) return false;
    const int staff = countPeople(hospital, [](const Person& person) { return person.isStaff(); });
    const int idle = countPeople(hospital, [](const Person& person) {
        return person.isStaff() && (person.doing == Doing::free || person.doing == Doing::at_post);
    });
    const Conditions& now = hospital.conditions;
    // The test of staff comes before the division and keeps it from dividing by zero. The share is
    // a whole percentage, rounded down: 3 idle out of 8 give 37, which is compared with min_data.
    return now.flow >= 1 && now.takesAnybody() && now.quota && !isFull(hospital) && staff &&
           isEnoughFor(talk::quiet, idle * 100 / staff);
}

// The house is empty, and stays so.
bool isEmptyForGood(const Hospital& hospital) {
    return !hospital.patientCount() && !hospital.conditions.guided;
}

// Whoever sleeps at the head of a line keeps all others waiting: another room is no help against that.
bool isHeldUp(const Hospital& hospital, int room_type) {
    // Only the head of each line is looked at, and one sleeper there is enough to hold back the
    // advice for all rooms of this type.
    for (const Room& room : hospital.rooms) {
        if (room.type != room_type || room.patients_in_line.empty()) continue;
        const Person* const first = hospital.people.find(room.patients_in_line.front());
        if (first && first->held.why == Hold::asleep) return true;
    }
    return false;
}

// Everybody who waits for one type of room, added up over all rooms of that type.
struct Crowd {
    int rooms = 0, in_line = 0, without_place = 0;
    int all() const { return in_line + without_place; }
};

// The type of room with the longest lines, or before which too many stand about, although somebody works in
// each of them; or 0.
std::pair<int, Crowd> longestLine(const Hospital& hospital, const OnTheWay& on_the_way) {
    // Patients for each room of the type, on average, before the lines count as long. Two rooms
    // with 3 and 4 in line and nobody outside make 7, less than 2 * 4, so no other room is asked
    // for. The limit from the table applies if it is higher, and it is enough by itself when that
    // many stand outside the lines.
    constexpr int long_line_of_one = 4;
    std::map<int, Crowd> crowds;
    for (const Room& room : hospital.rooms) {
        Crowd& crowd = crowds[room.type];
        ++crowd.rooms;
        crowd.in_line += static_cast<int>(room.patients_in_line.size());
    }
    for (const Person& person : hospital.people) {
        if (waitsOutsideOfLines(hospital, person))
            ++crowds[neededRoom(hospital.patient(person.id))].without_place;
    }
    // Starts with type 0 and an empty crowd, which is also the answer when no type qualifies. As
    // the map is sorted by type and only a larger crowd replaces the one found, the lowest type
    // wins a tie.
    std::pair<int, Crowd> found;
    for (const auto& [type, crowd] : crowds) {
        const int many = row(talk::long_line).min_data;
        const bool is_crowded =
            crowd.without_place >= many || crowd.all() >= std::max(many, long_line_of_one * crowd.rooms);
        // The second loop can add a type of which no room stands; crowd.rooms keeps it out, since
        // a missing room is not a matter of long lines.
        const bool needs_another = crowd.rooms && is_crowded && !on_the_way.rooms.contains(type) &&
                                   !isAnyClosed(hospital, type) && !anyStandsEmpty(hospital, type) &&
                                   !isHeldUp(hospital, type);
        if (needs_another && crowd.all() > found.second.all()) found = {type, crowd};
    }
    return found;
}

// Whoever has this disease can't be treated before something is found out, and nobody looks for it yet.
bool wantsResearch(const Hospital& hospital, int disease, const OnTheWay& on_the_way) {
    // Every step up to and including the treatment is tested, not just the next room of one
    // patient as in lackOf. A step for which getTargetRoom gives 0 is skipped.
    for (int step = 1; step <= treatment_step; ++step) {
        const int type = getTargetRoom(disease, step);
        if (type && isDiseaseLocked(type, disease, hospital.conditions.researchOf(type)) &&
            !on_the_way.research.contains(type))
            return true;
    }
    return false;
}

}  // namespace

// Counts more than waitsOutsideOfLines does: those asleep and those whose disease still needs
// research are included, and so is everybody in the lines of these rooms.
int waitingFor(const Hospital& hospital, int room_type) {
    int waiting = countPeople(hospital, [&](const Person& person) {
        return person.isPatient() && person.doing == Doing::free && !person.room &&
               neededRoom(hospital.patient(person.id)) == room_type;
    });
    for (const Room& room : hospital.rooms) {
        if (room.type == room_type) waiting += static_cast<int>(room.patients_in_line.size());
    }
    return waiting;
}

Lack lackOf(const Hospital& hospital, const Person& patient, const OnTheWay& on_the_way) {
    if (!patient.isPatient() || patient.isGoing()) return Lack::nothing;
    const Patient& record = hospital.patient(patient.id);
    // Until it has looked for its next room, it lacks nothing.
    if (record.patience_until == never) return Lack::nothing;
    const int type = neededRoom(record);
    // It's through with all of them.
    if (!type) return Lack::nothing;
    // Research comes first: without it, a new room would treat nobody.
    const bool locked = isDiseaseLocked(type, record.m, hospital.conditions.researchOf(type));
    // Once the research is under way, the test goes on to the room, so a patient with a locked
    // disease can still be found to lack the room itself.
    if (locked && !on_the_way.research.contains(type)) return Lack::research;
    return hasRoom(hospital, type) || on_the_way.rooms.contains(type) ? Lack::nothing : Lack::room;
}

std::vector<TalkEvent> obstaclesIn(const Hospital& hospital, const OnTheWay& on_the_way) {
    std::vector<TalkEvent> found;
    // An entry equal to one already found raises its number instead of being listed twice.
    // TalkEvent's own equality decides what is the same, so a change to it changes what is added
    // up here.
    const auto add = [&found](int talk, std::optional<int> subject, int many) {
        const TalkEvent one{talk, subject, many};
        const auto same = std::ranges::find(found, one);
        same == found.end() ? found.push_back(one) : void(same->many += many);
    };
    // Whoever has the room in storage is told to put it up, not to build one.
    const auto addRoom = [&](int type, int many) {
        add(on_the_way.stored.contains(type) ? talk::stored_room : talk::no_room, type, many);
    };
    for (const Person& person : hospital.people) {
        const Lack lack = lackOf(hospital, person, on_the_way);
        if (lack == Lack::room) addRoom(neededRoom(hospital.patient(person.id)), 1);
        // The subject is the disease here, whereas the other obstacles name a type of room.
        // wantsResearch and the words for this message rely on that.
        if (lack == Lack::research) add(talk::no_research, hospital.patient(person.id).m, 1);
    }
    if (const auto [type, crowd] = longestLine(hospital, on_the_way); type)
        add(on_the_way.stored.contains(type) ? talk::stored_room : talk::long_line, type, crowd.all());
    // Without a desk nobody comes who could miss it.
    if (isEmptyForGood(hospital) && !hospital.conditions.patients_may_come &&
        !on_the_way.rooms.contains(desk_room))
        addRoom(desk_room, 1);
    const int tired = countPeople(
        hospital, [&](const Person& person) { return person.isStaff() && isTired(hospital, person); });
    if (tired && couldBuild(hospital, rest_room, on_the_way))
        on_the_way.stored.contains(rest_room) ? add(talk::stored_room, rest_room, tired)
                                              : add(talk::no_lounge, {}, tired);
    const int in_need = countPeople(hospital, [&](const Person& person) {
        return person.isPatient() && hospital.patient(person.id).needs_toilet;
    });
    // Only a toilet in storage is reported here. The wish to build one comes from wordsAbout, when
    // somebody couldn't wait.
    if (in_need && on_the_way.stored.contains(toilet_room) && couldBuild(hospital, toilet_room, on_the_way))
        add(talk::stored_room, toilet_room, in_need);
    const int cleaners =
        countPeople(hospital, [](const Person& person) { return person.kind == Kind::cleaner; });
    // Worked out once, as it holds for cleaners, doctors and nurses alike: at the limit of staff,
    // none of them is asked for.
    const bool could_hire = couldHire(hospital);
    const int litter = static_cast<int>(hospital.litter.size());
    if (could_hire && !cleaners && litter >= row(talk::no_cleaner).min_data)
        add(talk::no_cleaner, {}, litter);
    for (const Room& room : hospital.rooms) {
        constexpr int for_doctors = 1, for_nurses = 2;
        const int in_line = static_cast<int>(room.patients_in_line.size());
        // An unstaffed room is no obstacle while nobody stands in its line.
        if (!could_hire || !in_line || !lacksStaff(hospital, room)) continue;
        if (room.profession == for_doctors) add(talk::no_doctor, room.type, in_line);
        if (room.profession == for_nurses) add(talk::no_nurse, room.type, in_line);
    }
    // Advisor::look keeps only the first entry of each topic, so the one that affects most people
    // has to come first. Equal numbers stay in the order in which they were found.
    std::ranges::stable_sort(found, std::greater<>(), &TalkEvent::many);
    return found;
}

std::vector<TalkEvent> conditionsIn(const Hospital& hospital, int second) {
    std::vector<TalkEvent> found;
    // With a time of 60 the condition is looked at in seconds 60, 120 and so on. A time of 0 or
    // less switches it off, and is tested first because the remainder of a division by 0 is
    // undefined. Second 0 suits every time above 0, which isStillAskedFor makes use of.
    const auto isTime = [second](int talk) { return row(talk).time > 0 && second % row(talk).time == 0; };
    const auto patientsWhoLack = [&](int Needs::*need) {
        return countPeople(hospital, [&](const Person& person) {
            return person.isPatient() && hospital.patient(person.id).needs.*need <= low;
        });
    };
    const auto staffBelow = [&](int Staff::*value) {
        return countPeople(hospital, [&](const Person& person) {
            return person.isStaff() && hospital.staff(person.id).*value < low;
        });
    };
    const int patients = hospital.patientCount();
    // The time of bare serves for both messages about plants; that of green isn't read.
    if (isTime(talk::bare) && patients) {
        const int plants = hospital.conditions.plants;
        if (isWithin(plants, talk::green)) found.push_back({talk::green});
        if (isWithin(plants, talk::bare)) found.push_back({talk::bare});
    }
    if (isTime(talk::dirty) && couldHire(hospital) &&
        isEnoughFor(talk::dirty, static_cast<int>(hospital.litter.size())))
        found.push_back({talk::dirty});
    if (isTime(talk::unhappy_staff) && isEnoughFor(talk::unhappy_staff, staffBelow(&Staff::morale)))
        found.push_back({talk::unhappy_staff});
    if (isTime(talk::tired_staff) && isEnoughFor(talk::tired_staff, staffBelow(&Staff::hp)))
        found.push_back({talk::tired_staff});
    // The limits in the table apply to the number of heaters, not of patients: a single freezing
    // patient is enough.
    if (isTime(talk::cold) && isOnSale(hospital, DeviceKind::heater) &&
        isWithin(hospital.conditions.heaters, talk::cold) && patientsWhoLack(&Needs::warmth))
        found.push_back({talk::cold});
    // A percentage of the patients, rounded down: 3 thirsty out of 12 give 25. The test of
    // patients has to stay before the division.
    if (isTime(talk::thirsty) && patients && isOnSale(hospital, DeviceKind::drinks) &&
        patientsWhoLack(&Needs::drink) * 100 / patients >= row(talk::thirsty).min_data)
        found.push_back({talk::thirsty});
    if (isTime(talk::quiet) && !hospital.conditions.guided && hasTimeForMore(hospital))
        found.push_back({talk::quiet});
    if (isTime(talk::closed) && isEmptyForGood(hospital) && hospital.conditions.flow < 0)
        found.push_back({talk::closed});
    return found;
}

// Where a message has no subject, 0 stands for it; the cases that read the subject expect a type
// of room or, for no_research, a disease.
bool isStillAskedFor(const TalkEvent& wish, const Hospital& hospital, const OnTheWay& on_the_way) {
    const int subject = wish.subject.value_or(0);
    switch (wish.type) {
        case talk::no_toilet:
            return couldBuild(hospital, toilet_room, on_the_way) && !on_the_way.stored.contains(toilet_room);
        case talk::no_lounge:
            return couldBuild(hospital, rest_room, on_the_way);
        case talk::no_room:
            return !hasRoom(hospital, subject) && !on_the_way.rooms.contains(subject);
        case talk::stored_room:
            return on_the_way.stored.contains(subject);
        case talk::no_research:
            return wantsResearch(hospital, subject, on_the_way);
        case talk::no_doctor:
        case talk::no_nurse:
            return anyLacksStaff(hospital, subject);
        case talk::new_room_lacks_staff:
            return isAnyUnstaffed(hospital, servesAs(subject));
        case talk::no_cleaner:
            // One cleaner settles it, however much litter still lies about.
            return !countPeople(hospital, [](const Person& person) { return person.kind == Kind::cleaner; });
        case talk::long_line:
            // It has to be the longest line still: if another type overtakes it, the message
            // lapses although its own line may be as long as before.
            return longestLine(hospital, on_the_way).first == subject;
        case talk::quiet:
            // A line has grown meanwhile, or a contest has begun, which brings its own patients.
            return !hospital.conditions.isTakenUp() && !isAnyLineLong(hospital);
        case talk::closed:
            // At this second it is time for it.
            return std::ranges::count(conditionsIn(hospital, 0), wish) > 0;
        // What isn't listed can't be settled by a look at the hospital; in Advisor such a message
        // goes when it is told or has grown old.
        default:
            return true;
    }
}

std::optional<TalkEvent> wordsAbout(const Happening& happening, const Hospital& hospital,
                                    const OnTheWay& on_the_way) {
    if (const auto* const left = std::get_if<Left>(&happening)) {
        if (left->saved) return std::nullopt;
        // Only a death carries a subject, the disease, by which Advisor finds its name.
        if (left->ending == dead) return TalkEvent{talk::died, left->m};
        const LeaveCause cause = causeOf(left->why);
        // Whoever has waited for a room that isn't there needs no better doctor.
        if (left->ending != untreated || cause == LeaveCause::waited) return std::nullopt;
        return TalkEvent{cause == LeaveCause::bad_mood ? talk::lost_patience : talk::not_cured};
    }
    if (const auto* const litter = std::get_if<LitterWanted>(&happening)) {
        // Asks for a toilet once for the whole happening, however many pieces there are, and only
        // where one can be built and none lies in storage.
        if (std::ranges::count(litter->pieces, excrement, &LitterWanted::Piece::t) &&
            isStillAskedFor({talk::no_toilet}, hospital, on_the_way))
            return TalkEvent{talk::no_toilet};
    }
    return std::nullopt;
}

// Advisor::mind adds up the remedies by type and passes on every fourth. Without a remedy, Advisor
// counts the lost patience itself instead, so an empty answer doesn't lose the happening.
std::optional<TalkEvent> remedyFor(const Hospital& hospital, LeaveReason reason) {
    switch (reason) {
        case LeaveReason::litter:
            return couldHire(hospital) ? std::optional(TalkEvent{talk::dirty}) : std::nullopt;
        case LeaveReason::plants:
            // Advisor::add changes this to plants_are_dry if any plant there is worn.
            return TalkEvent{talk::bare};
        case LeaveReason::thirst:
            return isOnSale(hospital, DeviceKind::drinks) ? std::optional(TalkEvent{talk::thirsty})
                                                          : std::nullopt;
        case LeaveReason::cold:
            return isOnSale(hospital, DeviceKind::heater) ? std::optional(TalkEvent{talk::cold})
                                                          : std::nullopt;
        default:
            return std::nullopt;
    }
}
