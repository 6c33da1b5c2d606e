#pragma once

#include <string>

#include "app/staff/roster_member.h"
#include "engine/node.h"

// The window that asks, as the server knows it.
enum class SkillOf { member_on_map = 1, staff_window = 2 };

// What a skill does, and a way to forget it. What it gives back stands over everything until it is removed.
engine::Node& showSkill(engine::Node& parent, const std::string& member_id, const MemberSkillRecord& skill,
                        SkillOf asks);
