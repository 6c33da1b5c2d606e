#pragma once

// What a member of staff has learned, as all windows show it.

#include <functional>
#include <string>

#include "app/staff/roster_member.h"
#include "data/staff.h"
#include "engine/widgets/panel.h"

std::string skillPicture(int room_type);
// "Skill: X-Ray", and what a level of it does: "16% chance to cure 16% better".
std::string skillName(int room_type);
std::string skillEffect(int room_type, int level);

// Fills an "icon" and a "level".
void showSkillSign(engine::Node& sign, int room_type, int level);
// What somebody already knows when hired, on a "skill".
void showOwnSkill(engine::Node& card, const EmployeeRow& kind);

using SkillTapped = std::function<void(const MemberSkillRecord&)>;
// On the signs "skill1" to "skill4". With `tapped` they are buttons.
void showSkillSigns(engine::Panel& window, const RosterMember& member, const SkillTapped& tapped = {});
// On the cells "skill1" to "skill4", which are "known", with the way to the next level, or "unknown".
void showSkillCells(engine::Panel& window, const RosterMember& member, const SkillTapped& tapped = {});
// How far the next level is: "learned", a bar, and "progress".
void showStudy(engine::Node& cell, int room_type, int level, int experience);
