#pragma once

// What a member of staff wears, as all windows show it.

#include <functional>
#include <string>

#include "app/staff/gear_bag.h"
#include "app/staff/roster_member.h"
#include "data/staff.h"
#include "engine/sprite.h"
#include "engine/widgets/panel.h"

// Fills a "cell" in the colour of the piece's grade, an "icon", and where there is one, a "light": a frame
// with a star for each line.
void showPiece(engine::Node& cell, const GearPiece& piece);

// The picture of the gear that only this kind can wear; empty when it has none.
std::string ownGearOf(const EmployeeRow& kind);

// The cells "gear1" to "gear3", with a piece or the ghost of what belongs there, and "own_gear".
constexpr int own_gear = 4;
void showGear(engine::Panel& window, const RosterMember& member, const std::function<void(int slot)>& tapped);
