// The staff of a hospital.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/staff_rules.h"
#include "framework/value.h"
#include "server/player.h"

namespace server {

struct Member {
    std::int64_t id;
    int kind;  // of EmployeeRow
    int star;
    std::int64_t experience;
    int energy;
    int morale;
    std::int64_t salary;
    std::int64_t room;  // 0 for none
    int x, y;           // where on the map the player has put it down
    std::string name;   // that the player has given
    int colour;         // of the name, 0 for none
    int gear_level;     // of the gear that only this kind can wear
    // When the member was hired, or came from sleep or studies: nobody has worked before that.
    std::int64_t free_since;
    // Of a skill that isn't always there: how far it is charged, and until when its mark shows.
    int skill_charge;
    std::int64_t skill_until;
};

inline const EmployeeRow& kindOf(const Member& member) {
    return *EmployeeRow::get(member.kind);
}
// What follows from all that a member is and wears.
StaffMember abilities(const Player& player, const Member& member);
int equipment(const Player& player, const Member& member, StaffAttribute attribute);

std::vector<Member> staffOf(const Player& player);
// A member of this player's own staff, or nobody, whatever id a request names.
std::optional<Member> findMember(const Player& player, const Value& id);

int staffSize(const Player& player);
bool employs(const Player& player, int kind);

// More experience, which lifts the member's star. The player is told.
StarProgress teach(const Player& player, const Member& member, std::int64_t experience);
// In place of what the member knew before.
void learnAnew(const Player& player, const Member& member, const StarProgress& progress);

// So much energy and morale come back, within what the member can have.
void recover(const Player& player, const Member& member, int points);
// Whoever was left in a rest room has rested for so many seconds.
void restFor(const Player& player, std::int64_t seconds);
// Everybody has all the energy and morale that they can have.
void refreshAll(const Player& player);

// Out of bed, or out of the study room.
void setFree(const Player& player, const Member& member);

// Somebody new: hired, won or received. The player is told.
void addMember(const Player& player, const EmployeeRow& kind, int star = 0);

}  // namespace server
