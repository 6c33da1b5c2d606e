#include "hospital/experience.h"

#include <algorithm>

#include "data/care_rules.h"
#include "data/rooms.h"

namespace hospital {

namespace {

// Of the best one who is in it, or has it as their own; 0 in an empty one.
int starsOfThoseIn(const Hospital& hospital, const Room& room) {
    int star = 0;
    const auto look = [&](Id id) {
        const Person* const person = hospital.people.find(id);
        if (person && person->isStaff()) star = std::max(star, hospital.staff(id).star);
    };
    std::ranges::for_each(room.memberIds, look);
    if (!star && hospital.conditions.links) look(room.linked);
    return star;
}

}  // namespace

Share shareOf(const Hospital& hospital, const Room& room, int level, int star) {
    const auto share = [&](int room_level, int stars) {
        return std::int64_t{visitExperience(room.type, room_level)} *
               learnedWith(stars, hospital.conditions.level);
    };
    Share found{.own = share(level, star)};
    for (const Room& other : hospital.rooms) {
        if (other.type == room.type && other.id != room.id)
            found.best_other =
                std::max(found.best_other, share(other.level, std::max(1, starsOfThoseIn(hospital, other))));
    }
    return found;
}

int starsIn(const Hospital& hospital, const Room& room) {
    if (const int star = starsOfThoseIn(hospital, room)) return star;
    int stars = 0, colleagues = 0;
    for (const Person& person : hospital.people) {
        if (!person.isStaff() || static_cast<int>(person.kind) != room.profession) continue;
        stars += hospital.staff(person.id).star;
        ++colleagues;
    }
    return colleagues ? std::max(1, stars / colleagues) : 1;
}

std::map<int, double> curedOfHundred(int hospital_level, const std::function<double(int disease)>& chance) {
    std::map<int, double> cured;
    const std::vector<OpenPatient> open = initPatient(hospital_level);
    for (int roll = 1; roll <= 100; ++roll) {
        const std::vector<int> kinds = arrivingKinds(hospital_level, open, roll);
        for (const int kind : kinds) {
            const int disease = PatientRow::get(kind)->disease;
            const double part = chance(disease) / static_cast<double>(kinds.size());
            cured[desk_room] += part;
            for (int step = 1; step <= treatment_step; ++step) cured[getTargetRoom(disease, step)] += part;
        }
    }
    return cured;
}

}  // namespace hospital
