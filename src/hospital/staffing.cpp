#include "hospital/staffing.h"

#include <algorithm>
#include <functional>

#include "hospital/lines.h"
#include "hospital/places.h"
#include "hospital/planner.h"

namespace hospital {

bool isTired(const Hospital& hospital, const Person& member) {
    const int energy = hospital.staff(member.id).hp, least = hospital.conditions.resetHp;
    // Nobody begins only to give up on the way.
    return isIdle(member) ? energy <= least : energy < least;
}

bool isWilling(const Hospital& hospital, const Person& member) {
    return !isTired(hospital, member) && !hospital.staff(member.id).wants_raise;
}

bool isIdle(const Person& person) {
    return person.doing == Doing::free && !person.isHeld();
}

bool isOnWayToWork(const Hospital& hospital, const Person& member) {
    const Room* const room = member.doing == Doing::to_room ? hospital.rooms.find(member.target) : nullptr;
    return room && !isRestful(room->type) && !member.isHeld();
}

bool mayWorkIn(const Hospital& hospital, const Person& member, const Room& room) {
    if (static_cast<int>(member.kind) != room.profession) return false;
    return !hospital.conditions.links ||
           (room.linked ? room.linked == member.id : !hospital.staff(member.id).linked);
}

namespace {

bool expectsNobody(const Hospital& hospital, const Room& room) {
    return room.patientIds.empty() && !loadOf(hospital, room);
}

// Nobody leaves for a moment between two patients.
bool isQuiet(const Hospital& hospital, const Room& room) {
    constexpr Step a_while = seconds(20);
    return expectsNobody(hospital, room) && hospital.now - room.needed_at >= a_while;
}

bool isAwayForHours(const Person& member) {
    return member.doing == Doing::studying || member.doing == Doing::in_bed;
}

// Strolls about, rests, or is in the player's hand.
bool hasNoWork(const Hospital& hospital, const Person& member) {
    const Room* const room = hospital.rooms.find(member.room);
    return (!room || isRestful(room->type)) && !isAwayForHours(member) && !isOnWayToWork(hospital, member) &&
           member.doing != Doing::to_bed && member.doing != Doing::leaving;
}

// Where somebody has to be before the first patient comes.
bool isOnGuard(const Hospital& hospital, const Person& member) {
    const Room* const room = member.doing == Doing::at_post ? hospital.rooms.find(member.room) : nullptr;
    return room && (room->type == desk_room || room->type == care_room);
}

// Whether all others who could work there are away for hours, on strike, at a desk or in intensive care.
bool isOnlyOneFor(const Hospital& hospital, const Person& member, const Room& empty) {
    for (const Person& other : hospital.people) {
        if (mayWorkIn(hospital, other, empty) && other.id != member.id && !isAwayForHours(other) &&
            !hospital.staff(other.id).wants_raise && !isOnGuard(hospital, other))
            return false;
    }
    return true;
}

// Without somebody at the desk nobody is treated: while its nurse rests, another one comes between two
// patients, whoever waits where she was, and stays. Only when there is nobody else, the nurse leaves it for
// other rooms, or nobody would get any farther; and comes back when nobody waits there.
bool mayLeaveFor(const Hospital& hospital, const Person& member, const Room& room, const Room& empty) {
    const bool is_only_one = isOnlyOneFor(hospital, member, empty);
    if (room.type == desk_room) return is_only_one && room.patientIds.empty() && !hospital.conditions.guided;
    return empty.type == desk_room && !is_only_one ? room.patientIds.empty() : expectsNobody(hospital, room);
}

// What there is to do in the rooms of a kind, whatever happens in one of them.
struct Demand {
    bool is_met = false;     // somebody works there, or will soon
    bool is_coming = false;  // somebody is on the way
    std::size_t longest_line = 0;
};
Demand demandFor(const Hospital& hospital, int room_type, Id but = {}) {
    Demand demand;
    for (const Room& room : hospital.rooms) {
        if (room.type != room_type || room.id == but) continue;
        const bool is_at_work = !room.memberIds.empty() && !expectsNobody(hospital, room);
        demand.is_coming = demand.is_coming || getOnWayNum(hospital, room.id, false);
        demand.is_met = demand.is_met || is_at_work || demand.is_coming;
        demand.longest_line = std::max(demand.longest_line, room.patients_in_line.size());
    }
    return demand;
}

// Whoever has left this room to help out comes back between two patients, as others see to those who wait
// where it is. Where several are treated at once, there may be no such moment.
bool isAboutToReturn(const Hospital& hospital, const Room& own) {
    if (expectsNobody(hospital, own)) return false;
    for (const Person& member : hospital.people) {
        if (!member.isStaff() || hospital.staff(member.id).helps_from != own.id) continue;
        const Room* const here = member.spot == Spot::inside ? hospital.rooms.find(member.room) : nullptr;
        return here && here->room_pos.size() == 1 && isWilling(hospital, member) && !member.isHeld() &&
               demandFor(hospital, here->type, here->id).is_met;
    }
    return false;
}

// Who could work in a room that nobody staffs, but stands at a post to which nobody comes. While all of its
// kind stand still, one patient is enough for that; else it takes a line to which nobody is on the way yet,
// and a post that has been quiet for a while. No desk is left while the player is asked to hire somebody else
// for that work, and intensive care last: nobody lines up there to call somebody back.
Person* whoIsNeededMore(Hospital& hospital, const Room& empty) {
    constexpr std::size_t worth_the_way = 3;
    const bool links = hospital.conditions.links;
    const Demand demand = demandFor(hospital, empty.type);
    const bool is_wanted = demand.is_met ? demand.longest_line >= worth_the_way && !demand.is_coming
                                         : !empty.patients_in_line.empty();
    const bool is_staffed = !empty.memberIds.empty() || getOnWayNum(hospital, empty.id, false);
    if (is_staffed || !is_wanted || (links && empty.linked) || isAboutToReturn(hospital, empty))
        return nullptr;
    Person *idle = nullptr, *in_care = nullptr;
    for (Person& member : hospital.people) {
        if (static_cast<int>(member.kind) != empty.profession || member.isHeld() ||
            !isWilling(hospital, member) || (links && hospital.staff(member.id).linked))
            continue;
        // Somebody comes by itself, or is just being placed.
        if (member.doing == Doing::free || member.doing == Doing::to_exit || member.doing == Doing::in_hand)
            return nullptr;
        const Room* const room = member.doing == Doing::at_post ? hospital.rooms.find(member.room) : nullptr;
        if (!room) continue;
        const bool may_leave = demand.is_met ? isQuiet(hospital, *room) && !isOnGuard(hospital, member)
                                             : mayLeaveFor(hospital, member, *room, empty);
        if (may_leave) (room->type == care_room ? in_care : idle) = &member;
    }
    return idle ? idle : in_care;
}

// The rooms where most wait get the next who is free.
void callStaffToWaitingPatients(Hospital& hospital) {
    auto& rooms = hospital.work[Hospital::staff_for_rooms].entries;
    std::erase_if(rooms, [&](Id id) { return !hospital.rooms.find(id); });
    std::ranges::stable_sort(rooms, std::greater(),
                             [&](Id id) { return hospital.rooms.find(id)->patients_in_line.size(); });
    for (const Id id : rooms) {
        Person* const member = whoIsNeededMore(hospital, *hospital.rooms.find(id));
        if (!member) continue;
        // Where nobody else does that work, it stays until it is needed more elsewhere.
        Id& own = hospital.staff(member->id).helps_from;
        if (!demandFor(hospital, hospital.rooms.find(id)->type).is_met)
            own = {};
        else if (!own)
            own = member->room;
        member->tasks.push_back({Task::What::work, id});
        return removeFromRoom(hospital, *member);
    }
}

// Whoever helps out goes back, between two patients, when some come to its own room and others work in the
// kind where it is; or when it has had nothing to do there for a while. Nobody leaves a desk for that. Once
// everybody is to stay in their own room, it goes at once.
void sendHelpersBack(Hospital& hospital) {
    for (Person& member : hospital.people) {
        if (!member.isStaff() || member.doing != Doing::at_post || member.isHeld()) continue;
        Id& own_id = hospital.staff(member.id).helps_from;
        if (!own_id) continue;
        const Room* const own = hospital.rooms.find(own_id);
        const Room* const here = hospital.rooms.find(member.room);
        if (!own || !here || !own->memberIds.empty() || getOnWayNum(hospital, own_id, false)) {
            // Somebody else works there now.
            own_id = {};
            continue;
        }
        if (!own->isAvailable() || !here->patientIds.empty()) continue;
        const bool is_called =
            !expectsNobody(hospital, *own) && demandFor(hospital, here->type, here->id).is_met;
        if (!hospital.conditions.links && !is_called &&
            (here->type == desk_room || !isQuiet(hospital, *here)))
            continue;
        member.tasks.push_back({Task::What::work, own->id});
        return removeFromRoom(hospital, member, Leaves::relieved);
    }
}

// Back from a rest, somebody takes over its own room, between two patients. As many rooms are staffed as
// before: where it was still needed, the other one takes its place.
void relieveStandIns(Hospital& hospital) {
    if (hospital.conditions.links) return;
    for (Person& member : hospital.people) {
        if (!member.isStaff() || !isWilling(hospital, member)) continue;
        const Staff& staff = hospital.staff(member.id);
        const Room* const room = hospital.rooms.find(staff.linked);
        if (!room || staff.helps_from || room->id == member.room || !room->isAvailable() ||
            !room->patientIds.empty() || hospital.now < staff.no_work_until)
            continue;
        const bool is_idle = isIdle(member), is_empty = room->memberIds.empty();
        const Room* const here =
            member.doing == Doing::at_post && !member.isHeld() ? hospital.rooms.find(member.room) : nullptr;
        const bool is_needed = here && (here->type == desk_room || !isQuiet(hospital, *here));
        if (!is_idle && (!here || !here->patientIds.empty() || (is_needed && is_empty))) continue;
        // Whoever is free is sent to an empty room like everybody else.
        if (is_empty && (is_idle || getOnWayNum(hospital, room->id, false))) continue;
        if (!is_empty) {
            Person* const stand_in = hospital.people.find(room->memberIds.front());
            if (!stand_in || stand_in->isHeld() || stand_in->doing != Doing::at_post) continue;
            if (is_needed) stand_in->tasks.push_back({Task::What::work, here->id});
            removeFromRoom(hospital, *stand_in, Leaves::relieved);
        }
        if (is_idle) return goToWork(hospital, member, *room);
        member.tasks.push_back({Task::What::work, room->id});
        return removeFromRoom(hospital, member, Leaves::relieved);
    }
}

// While patients wait, a rest is a long time; at the desk, which everybody has to pass, even a short one.
bool restsWhileTheyWait(const Hospital& hospital, const Person& member, const Room& room) {
    const Step a_moment = seconds(room.type == desk_room ? 5 : 15);
    if (room.patients_in_line.empty()) return false;
    const Room* const lounge =
        hospital.rooms.find(member.doing == Doing::to_room ? member.target : member.room);
    return lounge && lounge->type == rest_room &&
           (member.doing != Doing::resting || member.until - hospital.now > a_moment);
}

// Nobody misses its own member of staff, who works elsewhere meanwhile, or is on the way there.
bool isLeftByHelper(const Hospital& hospital, const Room& room) {
    if (!room.patients_in_line.empty()) return false;
    for (const Person& member : hospital.people) {
        if (!member.isStaff() || hospital.staff(member.id).helps_from != room.id) continue;
        return isWilling(hospital, member) &&
               (member.spot == Spot::inside || member.doing == Doing::to_exit ||
                isOnWayToWork(hospital, member));
    }
    return false;
}

}  // namespace

Id ownRoom(const Hospital& hospital, const Person& member) {
    const Room* const own = hospital.rooms.find(hospital.staff(member.id).helps_from);
    return own && own->memberIds.empty() ? own->id : member.room;
}

void shareWork(Hospital& hospital) {
    callStaffToWaitingPatients(hospital);
    sendHelpersBack(hospital);
    relieveStandIns(hospital);
}

std::vector<Vacancy> vacancies(const Hospital& hospital) {
    std::vector<const Room*> rooms;
    for (const Room& room : hospital.rooms) {
        if (room.isAvailable() && room.profession && room.memberIds.empty() &&
            !getOnWayNum(hospital, room.id, false) && !isLeftByHelper(hospital, room))
            rooms.push_back(&room);
    }
    if (rooms.empty()) return {};
    // As those who are free are called.
    std::ranges::stable_sort(rooms, std::greater(),
                             [](const Room* room) { return room->patients_in_line.size(); });
    std::vector<const Person*> spare;
    for (const Person& member : hospital.people) {
        if (member.isStaff() && hasNoWork(hospital, member)) spare.push_back(&member);
    }
    // Whoever comes first.
    std::ranges::stable_sort(spare, {}, [](const Person* member) {
        return member->doing == Doing::resting ? member->until : Step();
    });
    std::vector<Vacancy> vacancies;
    for (const Room* const room : rooms) {
        const auto find = [&](bool on_strike) {
            return std::ranges::find_if(spare, [&](const Person* member) {
                return mayWorkIn(hospital, *member, *room) &&
                       hospital.staff(member->id).wants_raise == on_strike;
            });
        };
        if (const auto comes = find(false); comes != spare.end()) {
            const Person& member = **comes;
            if (restsWhileTheyWait(hospital, member, *room))
                vacancies.push_back(
                    {.room = room->id,
                     .comes_back = true,
                     .rests = member.doing == Doing::resting ? member.until - hospital.now : 0});
            spare.erase(comes);
        } else {
            const auto striker = find(true);
            vacancies.push_back(
                {.room = room->id, .on_strike = striker == spare.end() ? Id() : (*striker)->id});
        }
    }
    return vacancies;
}

bool anyoneHasTimeFor(const Hospital& hospital, const Room& room) {
    for (const Person& member : hospital.people) {
        if (!mayWorkIn(hospital, member, room) || !isWilling(hospital, member)) continue;
        const Room* const post = member.doing == Doing::at_post ? hospital.rooms.find(member.room) : nullptr;
        if (isIdle(member) || (post && isQuiet(hospital, *post) && !isOnGuard(hospital, member))) return true;
    }
    return false;
}

}  // namespace hospital
