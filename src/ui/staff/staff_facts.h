// What the windows about staff have in common: how somebody looks, is called and is doing, and a raise.
#pragma once

#include <array>
#include <string>
#include <utility>

#include "app/staff/roster_member.h"
#include "engine/sprite.h"
#include "engine/widgets/panel.h"

namespace engine {
class Button;
}

std::string portraitOf(const EmployeeRow& kind);
// Whoever wears the best gear of its own may have a new look.
std::string portraitOf(const RosterMember& member);
// From head to foot.
std::string fullPortraitOf(const EmployeeRow& kind);
std::string fullPortraitOf(const RosterMember& member);
// The name in its colour.
void showName(engine::Label& label, const RosterMember& member);

// 1250 hundredths of a percent are "12.5%".
std::string percent(int hundredths);

// "star" and "experience", a bar, in a window; and "progress", the fraction, where there is one.
void showStar(engine::Panel& window, const RosterMember& member);

// The attributes that a window may show, and what it calls them: each a "value", with what is added to it
// "from_hospital" and "from_equipment".
constexpr std::array<std::pair<const char*, StaffAttribute>, 5> staff_figures = {
    {{"cure", StaffAttribute::cure},
     {"speed", StaffAttribute::work_speed},
     {"charm", StaffAttribute::charm},
     {"most_energy", StaffAttribute::energy},
     {"most_morale", StaffAttribute::morale}}};
// Fills those that there are; and the figure "lesson", what a cure brings by the stars of the member.
void showFigures(engine::Panel& window, const RosterMember& member);
// Of somebody who could be hired.
void showFigures(engine::Panel& card, const EmployeeRow& candidate);

// What somebody learns from so much in a book or in the cabinet: a booster or an event may make more of it.
long long lessonWorth(long long experience);

// Of an officer there is only one.
bool worksHere(const EmployeeRow& officer);

// What a raise costs now; and asks the server for one. Who can't afford it is told.
int raisePrice();
// It cheers up, and makes nobody better: so it can wait until somebody's morale is low.
void showRaise(engine::Button& button, const RosterMember& member);
void raise(const std::string& member_id);
