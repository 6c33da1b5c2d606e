/*
 * Estimates how much experience an average cure brings, now or after one imagined change.
 * diseasesThatCome gives the mix of diseases, waysToCure turns it into a weight per room type, and
 * learnedFromCure sums the best room's lesson for each type by these weights. The change is only
 * consulted while reading levels and stars; the hospital itself stays untouched. Regulars is the
 * one lasting state: it is fed by worked and moved, and tells whose stars count in a room.
 */
#include "hospital/experience.h"

#include <algorithm>

#include "data/care_rules.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "data/staff_rules.h"

namespace hospital {

namespace {

// So many steps others have to do until somebody no longer counts as the one who works there.
constexpr int longest_lead = 20;

// Whoever comes next is as good as most.
int usualStar(const Hospital& hospital, int profession) {
    // The average rounded to the nearest star: 3 and 4 make (7 + 1) / 2 = 4, while 2, 2 and 3 make
    // (7 + 1) / 3 = 2. It is at least 1, also where the profession has nobody.
    int stars = 0, colleagues = 0;
    for (const Person& person : hospital.people) {
        if (!person.isStaff() || static_cast<int>(person.kind) != profession) continue;
        stars += hospital.staff(person.id).star;
        ++colleagues;
    }
    return colleagues ? std::max(1, (stars + colleagues / 2) / colleagues) : 1;
}

// A move is treated as a swap. If A belongs to room 1 and B to room 2, then A working in room 2
// gives A there and B in room 1; other rooms keep their regular.
Id whoWorksIn(const Hospital& hospital, const Regulars& regulars, const Room& room, const Change& change) {
    const Id regular = regulars.in(hospital, room);
    const auto* const moved = std::get_if<WorksIn>(&change);
    if (!moved) return regular;
    if (moved->room == room.id) return moved->member;
    const Room* const other = regular == moved->member ? hospital.rooms.find(moved->room) : nullptr;
    return other ? regulars.in(hospital, *other) : regular;
}

int starIn(const Hospital& hospital, const Regulars& regulars, const Room& room, const Change& change) {
    // Comes first because a newcomer has no staff record to look up; the stars are all that is
    // known.
    const auto* const newcomer = std::get_if<SomebodyNew>(&change);
    if (newcomer && newcomer->room == room.id) return newcomer->star;
    const Id member = whoWorksIn(hospital, regulars, room, change);
    if (!member) return usualStar(hospital, room.profession);
    const auto* const other = std::get_if<WithStars>(&change);
    return other && other->member == member ? other->star : hospital.staff(member).star;
}

}  // namespace

std::map<int, double> diseasesThatCome(int hospital_level) {
    std::map<int, double> diseases;
    const std::vector<OpenPatient> open = initPatient(hospital_level);
    constexpr int rolls = 100;
    for (int roll = 1; roll <= rolls; ++roll) {
        // Each of the 100 rolls weighs a hundredth, split evenly among the kinds it brings: two
        // kinds get 0.005 each. A roll without kinds adds nothing, so the sum may stay below 1.
        const std::vector<int> kinds = arrivingKinds(hospital_level, open, roll);
        for (const int kind : kinds)
            diseases[PatientRow::get(kind)->disease] += 1.0 / rolls / static_cast<double>(kinds.size());
    }
    return diseases;
}

WaysToCure waysToCure(const std::map<int, double>& diseases) {
    WaysToCure ways;
    double cured = 0;
    for (const auto& [disease, number] : diseases) {
        cured += number;
        // Everybody passes the desk once. If two steps of a disease lead to the same room type, it
        // counts twice there, so a part can exceed 1.
        ways[desk_room] += number;
        for (int step = 1; step <= treatment_step; ++step) ways[getTargetRoom(disease, step)] += number;
    }
    // Dividing by the total lets the input be counts as well as shares: 3 of one disease and 1 of
    // another weigh 0.75 and 0.25. Without any, the parts are 0.
    for (auto& [type, part] : ways) part = cured > 0 ? part / cured : 0;
    return ways;
}

double learnedFromCure(const Hospital& hospital, const WaysToCure& ways, const Regulars& regulars,
                       const Change& change, const std::set<Id>& being_upgraded) {
    const auto* const upgraded = std::get_if<Upgraded>(&change);
    const auto* const other = std::get_if<AtLevel>(&change);
    const auto* const closed = std::get_if<Closed>(&change);
    std::map<int, double> best;
    for (const Room& room : hospital.rooms) {
        // Skipping types that no cure passes also means that ways.at below finds every type in
        // best.
        if (!ways.contains(room.type) || (closed && closed->room == room.id)) continue;
        int level = other && other->room == room.id ? other->level : room.level;
        // Can be 2: a room already being upgraded, asked about a further upgrade, is valued two
        // levels up. Where there is no next level it stays at the one reached.
        const int upgrades = being_upgraded.contains(room.id) + (upgraded && upgraded->room == room.id);
        for (int done = 0; done < upgrades; ++done) {
            if (const auto* const reached = roomUpgrade(room.type, level, hospital.conditions.level))
                level = reached->level();
        }
        double& lesson = best[room.type];
        lesson = std::max(
            lesson, visitExperience(room.type, level) *
                        learnedWith(starIn(hospital, regulars, room, change), hospital.conditions.level));
    }
    double learned = 0;
    for (const auto& [type, lesson] : best) learned += ways.at(type) * lesson;
    return learned;
}

// A running vote: the regular's own steps add to its lead up to the limit, others' steps take from
// it, and whoever brings it to 0 takes over with a lead of 1. From 20 that is the twentieth step
// of others. A new room starts at 0, so its first worker gets it at once.
void Regulars::worked(Id member, Id room) {
    Regular& regular = by_room_[room];
    if (regular.who == member) {
        regular.lead = std::min(regular.lead + 1, longest_lead);
    } else if (--regular.lead <= 0) {
        regular = {member, 1};
    }
}

// The old entries have to go before the new one is written, or it would be erased with them. The
// full lead keeps a few steps by others from undoing the player's choice.
void Regulars::moved(Id member, Id room) {
    std::erase_if(by_room_, [&](const auto& one) { return one.second.who == member; });
    by_room_[room] = {member, longest_lead};
}

void Regulars::standIn(const Hospital& hospital) {
    for (const Room& room : hospital.rooms) {
        if (hospital.people.find(in(hospital, room))) continue;
        for (const Person& person : hospital.people) {
            if (!person.isStaff() || static_cast<int>(person.kind) != room.profession) continue;
            by_room_[room.id] = {person.id, 1};
            break;
        }
    }
}

Id Regulars::in(const Hospital& hospital, const Room& room) const {
    // Whoever belongs there comes back after each rest.
    if (hospital.people.find(room.linked)) return room.linked;
    // An entry whose member is gone is passed over, not removed; the first member now in the room
    // serves instead, and failing that an empty Id.
    const auto regular = by_room_.find(room.id);
    if (regular != by_room_.end() && hospital.people.find(regular->second.who)) return regular->second.who;
    return room.memberIds.empty() ? Id() : room.memberIds.front();
}

}  // namespace hospital
