#include "data/staff_rules.h"

#include <algorithm>
#include <cmath>

#include "data/items.h"

namespace {

constexpr int books_from = 60011;
constexpr int gear_without_new_look = 632764;
// Kinds of staff, by their ids.
constexpr int first_officer = 40000, first_guest = 50000;

// Kinds whose stars count for more: half as much again, and a little more in full gear.
bool isStarPupil(const EmployeeRow& kind) {
    return kind.special() == StaffSkill::odd_cases || kind.special() == StaffSkill::sharp_eye;
}

int gearLevel(const StaffMember& member) {
    return std::clamp(member.gear_level, 0, top_gear_level);
}

// What the member's gear adds to an attribute, in the attribute's own unit per level.
int fromGear(const StaffMember& member, StaffAttribute attribute) {
    const ExclusiveGearRow* gear = ExclusiveGearRow::get(member.kind.id);
    if (!gear) return 0;
    const int code = static_cast<int>(attribute);
    if (gear->ex1_type == code) return gear->ex1_num * gearLevel(member);
    if (gear->ex2_type == code) return gear->ex2_num * gearLevel(member);
    return 0;
}

int fromStars(const StaffMember& member) {
    const int rate = starRow(member.star).star_rate;
    if (!isStarPupil(member.kind)) return rate;
    return rate * (gearLevel(member) == top_gear_level ? 16 : 15) / 10;
}

}  // namespace

const StarRow& starRow(int star) {
    return *StarRow::get(std::clamp(star, 1, top_star));
}

CureAbility cureAbility(const StaffMember& member) {
    const int own = member.kind.care_rate + fromStars(member);
    return {own, member.has_statue ? own / 5 : 0, own * member.union_bonus / 100,
            own * fromGear(member, StaffAttribute::cure) / 100};
}

WorkSpeed workSpeed(const StaffMember& member) {
    const int own = member.kind.speed_rate + starRow(member.star).work_speed_rate;
    return {own, (member.has_statue ? own / 5 : 0) + fromGear(member, StaffAttribute::work_speed) * 100};
}

int maxEnergy(const StaffMember& member, int from_equipment) {
    return member.kind.hp + from_equipment + starRow(member.star).energy +
           fromGear(member, StaffAttribute::energy);
}

int maxMorale(const StaffMember& member, int from_equipment) {
    return 100 + from_equipment + starRow(member.star).mood;
}

StarProgress withExperience(StarProgress progress, long long gained) {
    progress.star = std::clamp(progress.star, 1, top_star);
    progress.exp += gained;
    while (progress.star < top_star && progress.exp >= starRow(progress.star).exp) {
        progress.exp -= starRow(progress.star).exp;
        ++progress.star;
    }
    if (progress.star >= top_star) progress.exp = 0;
    return progress;
}

int bookExperience(int book, int hospital_level) {
    const int band = (std::clamp(hospital_level, 1, 200) + 9) / 10;
    const ExperienceBookRow* worth = ExperienceBookRow::get(999 + band);
    const int size = book - books_from;
    return worth && size >= 0 && size < 5 ? worth->exp[size] : 0;
}

long long restExperience(long long seconds, int hospital_level) {
    const DormitoryRow* rest = DormitoryRow::get(std::clamp(hospital_level, 1, 200));
    return rest ? seconds / 60 * rest->exp : 0;
}

// They learn fastest in the years in which a hospital makes its name.
double usualStars(int hospital_level) {
    return std::clamp(std::min(0.55 * hospital_level - 8, 0.35 * hospital_level), 1.0, double{top_star});
}

// Beginners' staff are beginners too, and nobody minds. In a hospital with a name, the first stars make the
// greatest difference. Each one after that counts for a quarter more than the one before: it is worth as much
// to grown staff as to young ones. But patients come for the hospital, too: whoever is far ahead of what it
// is known for adds a tenth with each star, and colleagues add more for the same books.
double learnedWith(int star, int hospital_level) {
    constexpr int grown_up_from_level = 10, well_known_from_level = 20, famous_from_level = 50;
    constexpr int skilled = 5, ahead = 3;
    if (hospital_level < grown_up_from_level) return 1;
    if (hospital_level < well_known_from_level) return 0.6 + 0.2 * star;
    const int first_stars = std::min(star, skilled);
    const double known_for = usualStars(hospital_level) + ahead;
    const double expected_stars = std::clamp<double>(star, skilled, known_for) - skilled,
                 stars_ahead = std::max(0.0, star - known_for);
    // What was news once is expected of a famous hospital, and more so with each level. That is about what
    // better rooms and staff bring meanwhile: levels need no larger numbers.
    const double expected = std::pow(1.12, std::max(0, hospital_level - famous_from_level));
    return 0.1 * first_stars * (first_stars + 1) * std::pow(1.25, expected_stars) *
           std::pow(1.1, stars_ahead) / expected;
}

Price hiringPrice(const EmployeeRow& kind, int officer_rate) {
    return kind.type1 ? priceIn(gem_item, kind.gem, officer_rate) : Price{kind.salary, 0};
}

bool looksForWork(const EmployeeRow& kind) {
    constexpr int of_guests = 5;
    return kind.id < first_officer || (kind.id >= first_guest && !kind.isOfficer() && kind.star == of_guests);
}

bool isInGallery(const EmployeeRow& kind) {
    constexpr int first_of_events = 45000;
    const bool by_event = kind.id == 50003 || kind.id == 50020;
    return kind.isOfficer() && (kind.id < first_of_events || kind.id >= first_guest) && !by_event;
}

int raisePrice(int hospital_level) {
    return 70 * (hospital_level - 1) + 100;
}

std::optional<int> gearPrice(const ExclusiveGearRow& gear, int level) {
    if (level < 1 || level >= top_gear_level) return std::nullopt;
    return (gear.ex_des == gear_without_new_look ? 25 : 35) + 5 * level;
}

std::optional<PolishRange> polishRange(int grade, StaffAttribute attribute) {
    const PolishRow* bands = PolishRow::get(static_cast<int>(attribute));
    if (!bands || grade < 2 || grade > 6) return std::nullopt;
    const int lowest = std::max(0, grade - 3);
    return PolishRange{bands->min[lowest], bands->max[grade - 1]};
}
