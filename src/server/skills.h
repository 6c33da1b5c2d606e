// What staff has learned: how to do its work in one type of room better. And the course that it takes now.
#pragma once

#include <cstdint>
#include <optional>

#include "data/staff.h"
#include "data/studies.h"
#include "framework/value.h"
#include "server/player.h"

namespace server {

// Specialists bring a skill with them.
void bringSkill(const Player& player, std::int64_t member, const EmployeeRow& kind);
// False when the member doesn't have it, or is learning it just now.
bool forgetSkill(const Player& player, std::int64_t member, int room_type);
// All skills of a member, by their room types, as they travel; or one of them.
Value skillsOf(const Player& player, std::int64_t member);
void tellSkill(const Player& player, std::int64_t member, int room_type);

std::optional<SkillProgress> skillOf(const Player& player, std::int64_t member, int room_type);
std::size_t countSkills(const Player& player, std::int64_t member);

struct Course {
    int room_type;      // whose trade is learned
    std::int64_t room;  // the study room
    std::int64_t begun;
    int seconds;
    int speed;

    int passed(std::int64_t now) const;
};
// Everybody learns one thing at a time.
std::optional<Course> courseOf(const Player& player, std::int64_t member);
// Only those who are not done by then, if a time is named.
std::size_t countStudents(const Player& player, std::int64_t room, std::int64_t by = 0);
// Those who were done on that day, and still wait for the player to see it.
std::int64_t countGraduates(const Player& player, std::int64_t day);
void beginCourse(const Player& player, std::int64_t member, const Course& course);
// The member knows this much now, and its course is over.
void endCourse(const Player& player, std::int64_t member, const Course& course, const SkillProgress& learned);

}  // namespace server
