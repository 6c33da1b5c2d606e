/*
 * Works out what is shown of a staff member, such as name, picture and limits, from its own
 * record, the roster and the tables. It is computed at each call, so a change of star or gear
 * counts at once. The limits start from abilities, and what is worn comes in through equipment,
 * which asks Belongings piece by piece.
 */
#include "app/staff/roster_member.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <utility>

#include "app/display.h"
#include "app/records/visited_player.h"
#include "app/staff/staff_roster.h"
#include "data/characters.h"
#include "data/lang.h"
#include "data/unions.h"
#include "data/utils.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "net/interfaces.h"
#include "net/interfaces/belongings.h"

namespace {

// What the level of their union adds to every cure, in percent.
int unionBonus() {
    const auto* const level = UnionLevelRow::get(unionLevelOnShow());
    return level ? level->perks[5] : 0;
}

}  // namespace

int MemberSkillRecord::Course::left() const {
    // Held at 0 while still in 64 bits, so that a course whose end has passed gives 0 and not a
    // negative number.
    return static_cast<int>(
        std::max<std::int64_t>(ends - static_cast<std::int64_t>(engine::clock().date()), 0));
}

int RosterMember::image() const {
    // The look for top gear has ten times the usual number, 120 for 12, and is taken only if
    // LookRow has it.
    const int best = 10 * kind->image_id;
    return gear_level >= top_gear_level && LookRow::get(best) ? best : kind->image_id;
}

std::string RosterMember::name() const {
    if (!rename.empty()) return getShortName(rename, 10, 10);
    constexpr std::array numerals = {"", " II", " III", " IV", " V", " VI", " VII", " VIII", " IX", " X"};
    auto& staff = StaffRoster::getInstance();
    // Shorter ids come first, then the text decides, so that "9" stands before "10", and of these
    // two namesakes "10" becomes II. Without an id, everybody of the kind counts.
    const auto came_before = [&](const auto& one) {
        const std::string& other = one.first;
        return one.second.kind == kind &&
               (id.empty() || std::pair(other.size(), other) < std::pair(id.size(), id));
    };
    // Without an id, those in getRecruited are taken off again: three of a kind, one of them
    // recruited, leave 2, which reads III.
    const auto namesakes = std::ranges::count_if(staff.getMembers(), came_before) -
                           (id.empty() ? std::ranges::count(staff.getRecruited(), kind->id) : 0);
    const auto last = static_cast<std::ptrdiff_t>(numerals.size()) - 1;
    return std::string(getlang(kind->name)) +
           numerals[static_cast<std::size_t>(std::clamp<std::ptrdiff_t>(namesakes, 0, last))];
}

StaffMember RosterMember::abilities() const {
    return {*kind, star, gear_level, !statue_id.empty(), unionBonus()};
}

int RosterMember::getMaxHp() const {
    return maxEnergy(abilities(), getEquipBufferByMember(StaffAttribute::energy));
}

int RosterMember::getMaxMorale() const {
    return maxMorale(abilities(), getEquipBufferByMember(StaffAttribute::morale));
}

int RosterMember::getCureRate() const {
    return cureAbility(abilities()).total();
}

int RosterMember::getMood() const {
    return kind->mood + getEquipBufferByMember(StaffAttribute::charm);
}

int RosterMember::getEquipBufferByMember(StaffAttribute attribute) const {
    return equipment(attribute, &interfaces::Belongings::getGearBonus);
}

std::string RosterMember::getEquipBufferDes(StaffAttribute attribute) const {
    const int sum = equipment(attribute, &interfaces::Belongings::getGearAttribute);
    if (sum == 0) return "";
    return "+" + (attribute == StaffAttribute::work_speed ? asPercent(sum) : std::to_string(sum));
}

// The member pointer chooses which of the two values is added up. Without the service the sum is
// 0.
int RosterMember::equipment(StaffAttribute attribute, EquipmentValue value) const {
    auto* const items = Services::get<interfaces::Belongings>();
    int sum = 0;
    for (const std::string& piece : equip) {
        if (piece.empty()) continue;
        if (items) sum += (items->*value)(piece, static_cast<int>(attribute));
    }
    return sum;
}

std::optional<int> RosterMember::getMemberSkill(int room_type) const {
    const auto found = skill_data.find(room_type);
    if (found == skill_data.end()) return std::nullopt;
    // 0 means that the room type is in the data but has no level; no value means that it isn't
    // there.
    return found->second.level.value_or(0);
}
